import { enterStep } from '@platform/focus/layerFocus';
import { ignoreSecondPress } from '@platform/touch/secondPress';
import { type ReactNode, useEffect, useLayoutEffect, useRef, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { arrival, transition } from '../motion/transitions';

export const TRANSITION_ANIMATION_DURATION = 270;
export const TRANSITION_ANIMATION_EASING = 'cubic-bezier(0.455, 0.03, 0.415, 0.75)';
const SWAP_DELAY = TRANSITION_ANIMATION_DURATION + 100;

export interface TransitionerProps {
  /** The index of the child to show. */
  readonly view: number;
  readonly children: readonly ReactNode[];
}

/** Slides from one of its children to another. Only the child that shows, and one that is leaving, are mounted. */
export function Transitioner({ view, children }: TransitionerProps) {
  const [shown, setShown] = useState(view);
  useEffect(() => {
    const swap = setTimeout(() => setShown(view), SWAP_DELAY);
    return () => clearTimeout(swap);
  }, [view]);

  // A slow double press ends after the slide.
  useLayoutEffect(ignoreSecondPress, [view]);

  const [entering, leaving] = view > shown ? [styles.fromRight, styles.toLeft] : [styles.fromLeft, styles.toRight];
  const isMoving = view !== shown;
  const current = useRef<View>(null);
  useEffect(() => {
    if (isMoving) enterStep(current.current);
  }, [isMoving, view]);
  return (
    <View style={[styles.area, isMoving && styles.untouchable]}>
      {(isMoving ? [shown, view] : [view]).map((index) => (
        <View
          key={index}
          ref={index === view ? current : undefined}
          inert={index !== view}
          style={[styles.page, isMoving && (index === view ? entering : leaving)]}
        >
          {children[index]}
        </View>
      ))}
    </View>
  );
}

const LEFT = { transform: 'translateX(-100%)' };
const RIGHT = { transform: 'translateX(100%)' };

const styles = StyleSheet.create({
  area: { flex: 1, overflow: 'hidden' },
  // The second press of a double press would land on the page that slides in.
  untouchable: { pointerEvents: 'none' },
  page: {
    ...StyleSheet.absoluteFill,
    ...transition('transform', TRANSITION_ANIMATION_DURATION, TRANSITION_ANIMATION_EASING),
  },
  toLeft: LEFT,
  toRight: RIGHT,
  fromLeft: arrival(LEFT, TRANSITION_ANIMATION_DURATION, TRANSITION_ANIMATION_EASING),
  fromRight: arrival(RIGHT, TRANSITION_ANIMATION_DURATION, TRANSITION_ANIMATION_EASING),
});

import { transition } from '@app/components/motion/transitions';
import { keepsColors, lightFigure } from '@app/components/theme/colors';
import { clamp } from '@app/core/tools/numbers';
import { followPointer } from '@platform/touch/followPointer';
import { createContext, type ReactNode, useContext, useEffect, useEffectEvent, useRef, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { type TimeRange, useChart } from './Chart';

export interface CursorProps {
  /** In milliseconds. */
  readonly currentTime: number;
  readonly onCurrentTimeChange?: (time: number, isDragging: boolean) => void;
  readonly onDragStart?: () => void;
  readonly isDraggable?: boolean;
  /** Reports the time during a drag, and not only at its end. */
  readonly isContinuousDrag?: boolean;
  /** The cursor shows only while it is in use, and then follows a mouse without a press. */
  readonly autoHide?: boolean;
  readonly strokeColor?: string;
  /** What a screen reader calls the chart, and what it says of the place under the cursor. */
  readonly accessibilityLabel?: string;
  readonly valueText?: string;
  readonly testID?: string;
  /** These stand in an area whose right edge is the cursor's line. Presses pass through them. */
  readonly children?: ReactNode;
  /** These stand in an area that is fixed to the chart. */
  readonly independentChildren?: ReactNode;
}

const SECOND = 1000;
/** A finger covers what it points at, so the cursor stays this long after it lifts. */
const LINGER = 2000;
const KEY_STEPS = [1, 5, 10, 15, 30, 60].map((seconds) => seconds * SECOND);
/** An arrow key crosses a chart in about this many presses. With Shift it moves by one second. */
const PRESSES_ACROSS = 120;

const CursorPositionContext = createContext(0);

/** For the children of a cursor: its distance from the chart's left edge. */
export const useCursorPosition = (): number => useContext(CursorPositionContext);

/** A line at one time of a chart, which a finger, a mouse or the arrow keys can move. */
export function Cursor(props: CursorProps) {
  const { currentTime, onCurrentTimeChange, isDraggable = false, isContinuousDrag, autoHide = false } = props;
  const { time, width, xScale, normalizeY } = useChart();
  const surface = useRef<View>(null);
  const [draggedTime, setDraggedTime] = useState<number | null>(null);
  const [use, setUse] = useState<'none' | 'active' | 'lingering'>('none');
  const within = (wanted: number) => clamp(Math.round(wanted / SECOND) * SECOND, time.from, time.to);

  const hover = useEffectEvent((x: number | null) => {
    if (!autoHide) return;
    setUse(x === null ? 'none' : 'active');
    if (x !== null) onCurrentTimeChange?.(within(xScale.invert(x)), false);
  });
  const drag = useEffectEvent((x: number, isStart: boolean) => {
    if (isStart) props.onDragStart?.();
    const dragged = within(xScale.invert(x));
    setUse('active');
    setDraggedTime(dragged);
    if (isContinuousDrag) onCurrentTimeChange?.(dragged, true);
  });
  const release = useEffectEvent((x: number | null, isMouse: boolean) => {
    setDraggedTime(null);
    if (!isMouse) setUse('lingering');
    onCurrentTimeChange?.(x === null ? currentTime : within(xScale.invert(x)), false);
  });

  useEffect(() => {
    if (!isDraggable) return undefined;
    return followPointer(surface.current, {
      onHover: (x) => hover(x),
      onPress: (x) => drag(x, true),
      onDrag: (x) => drag(x, false),
      onRelease: (x, isMouse) => release(x, isMouse),
    });
  }, [isDraggable]);

  useEffect(() => {
    if (use !== 'lingering') return undefined;
    const timer = setTimeout(() => setUse('none'), LINGER);
    return () => clearTimeout(timer);
  }, [use]);

  const moveByKey = (event: KeyboardEvent) => {
    const wanted = timeAfterKey(event, currentTime, time);
    if (wanted === undefined) return;
    event.preventDefault();
    setUse('active');
    props.onDragStart?.();
    onCurrentTimeChange?.(within(wanted), false);
  };

  const shownTime = clamp(draggedTime ?? currentTime, time.from, time.to);
  const x = xScale(shownTime);
  const isHidden = autoHide && use === 'none';
  const slider = isDraggable && {
    role: 'slider' as const,
    tabIndex: 0 as const,
    'aria-label': props.accessibilityLabel,
    'aria-valuemin': time.from / SECOND,
    'aria-valuemax': time.to / SECOND,
    'aria-valuenow': shownTime / SECOND,
    'aria-valuetext': props.valueText,
    onKeyDown: moveByKey,
    onBlur: () => setUse('none'),
  };
  const line = { height: normalizeY(0), backgroundColor: props.strokeColor ?? lightFigure };
  return (
    <CursorPositionContext value={x}>
      <View ref={surface} {...slider} testID={props.testID} style={styles.surface} />
      <View aria-hidden={autoHide} style={[styles.overlay, fade, isHidden && styles.hidden]}>
        <View inert style={[styles.overlay, styles.moving, { transform: [{ translateX: x - width }] }]}>
          <View style={[styles.line, line]} />
          {props.children}
        </View>
        {props.independentChildren}
      </View>
    </CursorPositionContext>
  );
}

function timeAfterKey({ key, shiftKey }: KeyboardEvent, current: number, { from, to }: TimeRange): number | undefined {
  const step = shiftKey ? SECOND : (KEY_STEPS.findLast((each) => each <= (to - from) / PRESSES_ACROSS) ?? SECOND);
  // Keys move between whole steps, so that they land on the round times at which intervals begin.
  const later = (Math.floor(current / step) + 1) * step;
  const earlier = (Math.ceil(current / step) - 1) * step;
  const targets: Record<string, number> = {
    ArrowRight: later,
    ArrowUp: later,
    ArrowLeft: earlier,
    ArrowDown: earlier,
    PageUp: later + 9 * step,
    PageDown: earlier - 9 * step,
    Home: from,
    End: to,
  };
  return targets[key];
}

const fade = transition('opacity, visibility', 150);

const styles = StyleSheet.create({
  // The chart would cut off a focus ring that lay outside of it.
  surface: { ...StyleSheet.absoluteFill, outlineOffset: -2 },
  overlay: { ...StyleSheet.absoluteFill, pointerEvents: 'box-none' },
  moving: { willChange: 'transform' },
  hidden: { opacity: 0, visibility: 'hidden' },
  line: { ...keepsColors, position: 'absolute', right: -1, width: 2 },
});

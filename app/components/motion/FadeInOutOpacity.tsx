import { type ReactNode, useEffect, useEffectEvent, useState } from 'react';
import { Animated, type StyleProp, type ViewStyle } from 'react-native';

export interface FadeInOutOpacityProps {
  /** The opacity before any condition holds. */
  readonly initialValue?: number;
  /** Turning true fades to fully visible. */
  readonly animateConditionIn?: boolean;
  /** Turning true fades out, `endDelay` milliseconds later. */
  readonly animateConditionOut?: boolean;
  readonly endDelay?: number;
  /** Turning true fades to `startToValue`, then to `endToValue`. */
  readonly animateConditionInAndOut?: boolean;
  readonly startToValue?: number;
  readonly endToValue?: number;
  readonly fadeType?: 'fast' | 'slow';
  readonly style?: StyleProp<ViewStyle>;
  readonly children?: ReactNode;
}

const durations = { fast: 300, slow: 600 };

export function FadeInOutOpacity(props: FadeInOutOpacityProps) {
  const { initialValue = 0, startToValue = 1, endToValue = 0, endDelay = 0, fadeType = 'slow' } = props;
  const { animateConditionIn, animateConditionOut, animateConditionInAndOut, style, children } = props;
  const [opacity] = useState(() => new Animated.Value(initialValue));

  const fade = (toValue: number, delay = 0) =>
    Animated.timing(opacity, { toValue, delay, duration: durations[fadeType], useNativeDriver: false });

  // Each fade starts when its condition turns true, and keeps the values of that moment.
  const fadeIn = useEffectEvent(() => fade(1).start());
  const fadeOut = useEffectEvent(() => fade(0, endDelay).start());
  const fadeInAndOut = useEffectEvent(() => Animated.sequence([fade(startToValue), fade(endToValue)]).start());
  useEffect(() => {
    if (animateConditionIn) fadeIn();
  }, [animateConditionIn]);
  useEffect(() => {
    if (animateConditionOut) fadeOut();
  }, [animateConditionOut]);
  useEffect(() => {
    if (animateConditionInAndOut) fadeInAndOut();
  }, [animateConditionInAndOut]);
  useEffect(() => () => opacity.stopAnimation(), [opacity]);

  return <Animated.View style={[style, { opacity }]}>{children}</Animated.View>;
}

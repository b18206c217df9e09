/*
 * Draws a faint full ring with a solid quarter arc on it, and turns both together without end.
 */
import { type StyleProp, StyleSheet, View, type ViewStyle } from 'react-native';
import { Drawing } from '../icons/Drawing';
import { colors } from '../theme/colors';

export interface SpinnerProps {
  readonly size?: number;
  /** The ring. */
  readonly backgroundColor?: 'light' | 'dark';
  /** The arc. */
  readonly foregroundColor?: 'red' | 'white';
  readonly style?: StyleProp<ViewStyle>;
}

/**
 * The outer circle runs clockwise and the inner one counterclockwise, which leaves the middle
 * unfilled. The band is 12 - 9.333 = 2.667 units thick.
 */
const RING = 'M12 0a12 12 0 1 1 0 24a12 12 0 0 1 0-24zM12 2.667a9.333 9.333 0 1 0 0 18.666a9.333 9.333 0 0 0 0-18.666z';
/**
 * The top left quarter of the same band, from (0, 12) to (12, 0) and back along the inner circle.
 */
const ARC = 'M0 12A12 12 0 0 1 12 0V2.667A9.333 9.333 0 0 0 2.667 12z';

/** Turned by the browser's compositor, so it keeps turning while the page is busy. */
export default function Spinner({
  size = 24,
  backgroundColor = 'light',
  foregroundColor = 'red',
  style,
}: SpinnerProps) {
  const ring = backgroundColor === 'dark' ? colors.black : colors.white;
  const arc = foregroundColor === 'white' ? colors.white : colors.red2;
  const shapes = `<path d="${RING}" fill="${ring}" fill-opacity="0.1"/><path d="${ARC}" fill="${arc}"/>`;
  return (
    <View aria-hidden style={[{ width: size, height: size }, styles.turning, style]}>
      <Drawing width={24} height={24} shapes={shapes} />
    </View>
  );
}

/**
 * The end at 360 degrees looks the same as the start at 0, so the repeats join without a jump. The
 * easing applies to each turn, so the speed swells and drops once every 650 ms.
 */
const styles = StyleSheet.create({
  turning: {
    animationKeyframes: { from: { transform: 'rotate(0deg)' }, to: { transform: 'rotate(360deg)' } },
    animationDuration: '650ms',
    animationTimingFunction: 'cubic-bezier(0.65, 0, 0.35, 1)',
    animationIterationCount: 'infinite',
  },
});

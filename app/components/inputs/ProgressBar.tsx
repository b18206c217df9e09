/*
 * Draws a fraction as a filled part of a rounded track and announces it to a screen reader as a
 * whole percentage. A value of 0.256 gives a fill 25.6% wide and an announced 26.
 */
import { tStr } from '@app/core/translation/tStr';
import { StyleSheet, View } from 'react-native';
import { easeOut, transition } from '../motion/transitions';
import { colors, keepsColors } from '../theme/colors';
import { useSubscribeToLanguageChanges } from '../translation/useSubscribeToLanguageChanges';

export interface ProgressBarProps {
  /** From 0 to 1. */
  readonly percentComplete: number;
  readonly height?: number;
  readonly accessibilityLabel?: string;
}

export function ProgressBar({ percentComplete, height = 4, accessibilityLabel }: ProgressBarProps) {
  useSubscribeToLanguageChanges();
  // The condition is negated as a whole because NaN fails both comparisons; testing for `< 0 || >
  // 1` would let it through. Both ends, 0 and 1, are allowed.
  if (!(percentComplete >= 0 && percentComplete <= 1)) {
    throw new Error('`percentComplete` must be a decimal between 0 and 1!');
  }
  // Track and fill share this shape. Equal minimum and maximum pin the height, and half of it as
  // the radius rounds the ends fully.
  const shape = { minHeight: height, maxHeight: height, borderRadius: height / 2 };
  return (
    <View
      role="progressbar"
      aria-label={accessibilityLabel ?? tStr({ id: 'Progress' })}
      aria-valuemin={0}
      aria-valuemax={100}
      aria-valuenow={Math.round(percentComplete * 100)}
      style={[styles.track, shape]}
    >
      <View testID="progressBarFill" style={[styles.fill, shape, { width: `${percentComplete * 100}%` }]} />
    </View>
  );
}

const styles = StyleSheet.create({
  // The bar takes the rest of its row, or the whole width of its column.
  track: { ...keepsColors, width: '100%', flexShrink: 1, backgroundColor: colors.grey6, overflow: 'hidden' },
  fill: { backgroundColor: colors.green1, ...transition('width', 400, easeOut) },
});

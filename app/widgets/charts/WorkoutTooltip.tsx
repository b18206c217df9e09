/*
 * Draws the box of readings beside the line of a cursor, with a row of label, dots and value for
 * each. The box is laid out in the cursor's moving area, whose right edge is the line, so it
 * follows the line by itself. It takes the line's position from the cursor's context and the width
 * from the chart, and only works out how far to shift to the right.
 */
import { transition } from '@app/components/motion/transitions';
import { BodyText } from '@app/components/text/BodyText';
import { colors } from '@app/components/theme/colors';
import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { useChart } from './Chart';
import { useCursorPosition } from './Cursor';

export const WORKOUT_TOOLTIP_WIDTH = 156;
const GAP = 4;

/** The readings under a cursor. The box stands on the side of the line that has room, and never leaves the chart. */
export function WorkoutTooltip({ children }: { readonly children?: ReactNode }) {
  const { width } = useChart();
  const x = useCursorPosition();
  // The left side needs room for the box and some margin, here 172, and must also be the wider
  // side. On a chart 400 wide with the line at 300, the box stands unshifted from 140 to 296.
  const isLeftOfLine = x > WORKOUT_TOOLTIP_WIDTH + 4 * GAP && x > width - x;
  // A shift of 168 puts the box 8 to the right of the line. Near the right edge the shift is cut
  // to the room that remains: with a width of 300 and the line at 160 it is 140, and the box ends
  // at 296, over the line.
  const shift = isLeftOfLine ? 0 : Math.min(WORKOUT_TOOLTIP_WIDTH + 3 * GAP, width - x);
  return (
    <View testID="workoutTooltip" style={[styles.box, slide, { transform: [{ translateX: shift }] }]}>
      {children}
    </View>
  );
}

export function WorkoutTooltipItem({ label = '', value = '' }: { readonly label?: string; readonly value?: string }) {
  const text = { level: 'micro', color: 'grey4', numberOfLines: 1, allowFontScaling: false } as const;
  return (
    <View style={styles.row}>
      <BodyText {...text} text={label} weight="semibold" style={styles.text} />
      <View style={styles.dots} />
      <BodyText {...text} text={value} style={[styles.text, styles.value]} />
    </View>
  );
}

const slide = transition('transform', 120, 'cubic-bezier(0.4, 0, 0.2, 1)');

const styles = StyleSheet.create({
  box: {
    position: 'absolute',
    top: 8,
    right: GAP,
    width: WORKOUT_TOOLTIP_WIDTH,
    paddingHorizontal: 12,
    paddingVertical: 8,
    borderRadius: 2,
    backgroundColor: colors.white,
  },
  row: { flexDirection: 'row', alignItems: 'flex-end' },
  text: { lineHeight: 16, fontVariant: ['tabular-nums'] },
  value: { flexShrink: 0 },
  dots: { flex: 1, margin: GAP, borderBottomWidth: 1, borderStyle: 'dotted', borderColor: colors.grey7 },
});

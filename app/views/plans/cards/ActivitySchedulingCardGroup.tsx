/*
 * Lays out one weekday as a row, with its label at the left and its cards stacked beside it. It
 * holds no drag state: the parent says when a card is over the row, and the background and the
 * label's colour follow.
 */
import { MIN_TOUCH_SIDE } from '@app/components/buttons/TouchTarget';
import { BodyText } from '@app/components/text/BodyText';
import { colors } from '@app/components/theme/colors';
import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';

export interface ActivitySchedulingCardGroupProps {
  /** The weekday in two letters. */
  readonly label: string;
  readonly isHoveredOver: boolean;
  readonly children: ReactNode;
}

/** The row of one weekday. An empty one is still high enough to drop a card on. */
export function ActivitySchedulingCardGroup({ label, isHoveredOver, children }: ActivitySchedulingCardGroupProps) {
  // The label is hidden from screen readers, so an element around the row has to give the day's
  // name.
  return (
    <View style={[styles.row, isHoveredOver && styles.hovered]}>
      <BodyText
        aria-hidden
        level="micro"
        weight="semibold"
        color={isHoveredOver ? 'grey1' : 'grey12'}
        text={label}
        style={styles.label}
      />
      <View style={styles.cards}>{children}</View>
    </View>
  );
}

const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'center', padding: 8, borderTopWidth: 1, borderColor: colors.grey5 },
  hovered: { backgroundColor: colors.grey7 },
  label: { minWidth: 28 },
  cards: { flex: 1, minHeight: MIN_TOUCH_SIDE, gap: 4 },
});

/*
 * Lays out one day of the calendar as a row of fixed height, with a narrow date column and the
 * cards given as children filling the rest. The caller decides the height, whether the date can be
 * pressed and how it is announced. A day colour is handed to the wrapper in any case, and if it
 * counts as a warning it also gets a button under the date that opens its explanation.
 */
import { TouchableOpacityScrollable } from '@app/components/buttons/TouchableOpacityScrollable';
import { LAYOUT_MAX_WIDTH } from '@app/components/layout/MaxWidthLayout';
import { BodyText } from '@app/components/text/BodyText';
import { colors } from '@app/components/theme/colors';
import { MAX_TEXT_SCALING_FACTOR_SMALL } from '@app/components/theme/layoutConstants';
import { useDateFormatter } from '@app/components/translation/useDateFormatter';
import type { DateTime } from '@app/core/dates/DateTime';
import { DAY_OF_MONTH_NUMBER, DAY_OF_WEEK_SHORT } from '@app/core/dates/days';
import type { DayColor } from '@app/core/enumerations';
import { isTablet } from '@platform/device/startFlags';
import type { ReactNode } from 'react';
import { StyleSheet, View, type ViewProps } from 'react-native';
import { DlIcon, DlWrapper, isWarningColor } from '../day-colors/dayColorMarks';
import { dayColorTitle, useDaylampBottomSheet } from '../day-colors/DaylampBottomSheet';
import { ITEM_SPACING } from './cardHeights';

export interface DayFrameProps {
  readonly date: DateTime;
  readonly isToday: boolean;
  readonly color: DayColor | undefined;
  /**
   * Nothing here measures the cards, so the height must already include the ITEM_SPACING of
   * padding above them.
   */
  readonly height: number;
  /** With `onPress`, the date is a button. */
  readonly dateProps: Pick<ViewProps, 'role' | 'accessibilityLabel' | 'accessibilityHint' | 'testID'> & {
    /**
     * The role is not derived from this: a caller that passes a handler also sets the role. The
     * role "heading" gets level 2.
     */
    readonly onPress?: () => void;
  };
  readonly testID?: string;
  readonly children: ReactNode;
}

/** One day: its date and colour at the left, and its cards beside them. */
export function DayFrame({ date, isToday, color, height, dateProps, testID, children }: DayFrameProps) {
  const { withLocale } = useDateFormatter();
  // Called on every render, although few days may show the button, because a hook must not depend
  // on a condition.
  const explainColor = useDaylampBottomSheet();
  // Without a handler the date is a plain View and takes no touches. The name needs its capital,
  // or JSX would read it as a built-in element.
  const DateCell = dateProps.onPress ? TouchableOpacityScrollable : View;
  return (
    <View testID={testID} style={[styles.day, { height }]}>
      <DlWrapper dlColor={color} />
      <View style={styles.columns}>
        <View style={styles.dateColumn}>
          <DateCell
            {...dateProps}
            aria-level={dateProps.role === 'heading' ? 2 : undefined}
            aria-current={isToday ? 'date' : undefined}
            style={[styles.date, isToday && styles.today]}
          >
            <BodyText
              {...dateText}
              text={`${withLocale(date, DAY_OF_WEEK_SHORT)} `}
              color={isToday ? 'red2' : 'grey10'}
              style={styles.weekday}
            />
            <BodyText
              {...dateText}
              text={withLocale(date, DAY_OF_MONTH_NUMBER)}
              color={isToday ? 'white' : 'grey12'}
              style={styles.number}
            />
          </DateCell>
          {isWarningColor(color) && (
            <TouchableOpacityScrollable
              accessibilityRole="button"
              accessibilityLabel={dayColorTitle(color)}
              onPress={() => explainColor({ daylampColor: color })}
              style={styles.colorIcon}
            >
              <DlIcon dlColor={color} />
            </TouchableOpacityScrollable>
          )}
        </View>
        <View style={styles.cards}>{children}</View>
      </View>
    </View>
  );
}

/**
 * The date cell has a fixed height of 44, and the two lines take 14 + 22 = 36 of it on a phone and
 * 14 + 26 = 40 on a tablet. Hence the single line each and the cap on text scaling. `as const`
 * keeps "semibold" a literal type.
 */
const dateText = {
  weight: 'semibold',
  numberOfLines: 1,
  maxFontSizeMultiplier: MAX_TEXT_SCALING_FACTOR_SMALL,
} as const;

/**
 * Today's border of 4 and padding of 12 add up to the usual padding of 16, so the date stays in
 * line with the other days. Change them together. `today` must also follow `date` in the style
 * array to override its padding. The negative outline offsets draw the outline inside the cell.
 */
const styles = StyleSheet.create({
  day: { alignItems: 'center' },
  columns: {
    width: '100%',
    maxWidth: LAYOUT_MAX_WIDTH,
    flexDirection: 'row',
    paddingTop: ITEM_SPACING,
    paddingRight: 16,
  },
  dateColumn: { width: isTablet ? 76 : 58 },
  date: { height: 44, justifyContent: 'center', paddingLeft: 16, outlineOffset: -2 },
  today: { paddingLeft: 12, borderLeftWidth: 4, borderLeftColor: colors.red },
  weekday: { fontSize: 12, lineHeight: 14 },
  number: { fontSize: isTablet ? 24 : 18, lineHeight: isTablet ? 26 : 22 },
  colorIcon: { height: 44, paddingTop: 8, paddingLeft: 16, outlineOffset: -2 },
  cards: { flex: 1 },
});

/*
 * Lets the rider pick a month from a grid that shows one year at a time. The arrows change only
 * the year on display, which is local state, and nothing is reported until a month is pressed.
 * Months outside the range from minDate to maxDate are disabled, and the arrows stop at the years
 * of those two dates.
 */
import Button from '@app/components/buttons/Button';
import { Divider } from '@app/components/feedback/Divider';
import { BodyText } from '@app/components/text/BodyText';
import { colors } from '@app/components/theme/colors';
import { useDateFormatter } from '@app/components/translation/useDateFormatter';
import type { DateTime } from '@app/core/dates/DateTime';
import { tStr } from '@app/core/translation/tStr';
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';

/**
 * Both sides of a month's button. The box is 4 * 52 = 208 wide, so twelve months wrap into three
 * rows of four.
 */
const CELL = 52;
/**
 * Side of the small square that is turned by 45 degrees to form the box's tip. It sits half its
 * size above the box, at -6, and the box's top margin of 6 leaves room for it.
 */
const POINTER = 12;

export interface MonthPickerProps {
  /**
   * Sets the year shown at first. A later change moves the highlight but not the displayed year.
   */
  readonly selectedYear: number;
  /** Months count from 0. */
  readonly selectedMonth: number;
  /**
   * Both limits are inclusive and count as whole months, since their day is ignored.
   */
  readonly minDate: DateTime;
  readonly maxDate: DateTime;
  /**
   * Gets the month counted from 0 and the year on display, which may differ from selectedYear.
   */
  readonly onMonthSelect: (month: number, year: number) => void;
}

/**
 * Puts months on one scale so that they compare across years: December 2023 is 12 * 2023 + 11 =
 * 24287, and January 2024 is 24288.
 */
const monthNumber = (year: number, month: number) => 12 * year + month;

export function MonthPicker({ selectedYear, selectedMonth, minDate, maxDate, onMonthSelect }: MonthPickerProps) {
  const dates = useDateFormatter();
  const [year, setYear] = useState(selectedYear);
  // With a minDate in March 2023, the lower limit is 24278. February 2023 gives 24277 and is
  // disabled, while March itself is allowed.
  const isInRange = (month: number) =>
    monthNumber(minDate.year(), minDate.month()) <= monthNumber(year, month) &&
    monthNumber(year, month) <= monthNumber(maxDate.year(), maxDate.month());

  return (
    <View style={styles.box}>
      <View style={styles.pointer} />
      <View style={styles.head}>
        <Button
          {...yearButton}
          icon="arrow-left"
          accessibilityLabel={tStr('Previous year')}
          isDisabled={year <= minDate.year()}
          onPress={() => setYear(year - 1)}
        />
        <BodyText text={String(year)} weight="semibold" color="white" aria-live="polite" />
        <Button
          {...yearButton}
          icon="arrow-right"
          accessibilityLabel={tStr('Next year')}
          isDisabled={year >= maxDate.year()}
          onPress={() => setYear(year + 1)}
        />
      </View>
      <Divider color="grey5" />
      <View style={styles.months}>
        {dates
          .localeData()
          .monthsShort()
          .map((name, month) => {
            // The year has to match too, or the same month would be highlighted in every year the
            // rider turns to.
            const isSelected = month === selectedMonth && year === selectedYear;
            return (
              <Button
                key={month}
                type={isSelected ? 'primary' : 'basic'}
                size="auto"
                accessibilityLabel={`${name} ${year}`}
                aria-current={isSelected}
                isDisabled={!isInRange(month)}
                onPress={() => onMonthSelect(month, year)}
                style={styles.month}
              >
                <BodyText
                  text={name}
                  level="small"
                  color={isSelected ? 'white' : 'grey12'}
                  weight={isSelected ? 'semibold' : undefined}
                  allowFontScaling={false}
                />
              </Button>
            );
          })}
      </View>
    </View>
  );
}

/**
 * The constant assertion keeps the literal types that the button's props need. Defining it below
 * the component works because it is read only when rendering, after the module has loaded.
 */
const yearButton = { type: 'basic', size: 'medium', isSquare: true } as const;

const styles = StyleSheet.create({
  box: {
    width: 4 * CELL,
    marginTop: POINTER / 2,
    borderRadius: 2,
    backgroundColor: colors.grey4,
    boxShadow: '0 4px 16px rgba(0, 0, 0, 0.7)',
  },
  pointer: {
    position: 'absolute',
    top: -POINTER / 2,
    left: 20,
    width: POINTER,
    height: POINTER,
    backgroundColor: colors.grey4,
    transform: [{ rotate: '45deg' }],
  },
  head: { flexDirection: 'row', alignItems: 'center', justifyContent: 'space-between', padding: 4 },
  months: { flexDirection: 'row', flexWrap: 'wrap' },
  month: { width: CELL, height: CELL },
});

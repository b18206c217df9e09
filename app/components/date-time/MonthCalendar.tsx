/*
 * Shows one month as a grid of days and reports the day that is pressed. Dates are reduced to day
 * ids, and selection, today and the limits are all decided by comparing these strings, so the time
 * of day plays no part. The month on view is the only state; the arrows replace it, and the grid,
 * the heading and the day that takes focus are worked out from it on each render.
 */
import type { DateTime } from '@app/core/dates/DateTime';
import { dayIdOf, parseDay, type StoredDay, toStoredDay, todayOf } from '@app/core/dates/StoredDay';
import { tStr } from '@app/core/translation/tStr';
import { focusChoice, moveBetweenChoices } from '@platform/focus/choices';
import moment from 'moment';
import { useLayoutEffect, useRef, useState } from 'react';
import { StyleSheet, TouchableOpacity, View } from 'react-native';
import { MIN_TOUCH_SIDE } from '../buttons/TouchTarget';
import { Icon } from '../icons/Icon';
import { BodyText } from '../text/BodyText';
import { CapsLabel } from '../text/CapsLabel';
import { Heading } from '../text/Heading';
import { colors } from '../theme/colors';
import { useDateFormatter } from '../translation/useDateFormatter';

export interface MonthCalendarProps {
  readonly title?: string;
  readonly selectedDate?: DateTime | null;
  /**
   * Only its month matters, and only when the calendar mounts.
   */
  readonly firstVisible: DateTime;
  readonly minDate?: DateTime | null;
  readonly maxDate?: DateTime | null;
  readonly onPick: (day: StoredDay) => void;
}

const DAYS_IN_WEEK = 7;
const COLUMN = `${100 / DAYS_IN_WEEK}%` as const;

/** Names the day that a date shows. Such names sort as the days do. */
const dayId = (date: DateTime) => dayIdOf(toStoredDay(date));

/** The weeks that the month touches, each from Monday. */
function daysOf(month: DateTime): DateTime[] {
  // Moment changes dates in place, hence the clones. `month` has to be the first of its month, or
  // the earlier weeks would be missing.
  const first = month.clone().startOf('isoWeek');
  // The difference is cut to whole days, so one is added for the last day. A month of 30 days that
  // begins on a Wednesday has 2 days before it and 3 after it: the difference is 34 and the count
  // 35, five full weeks.
  const count = month.clone().endOf('month').endOf('isoWeek').diff(first, 'days') + 1;
  return Array.from({ length: count }, (_, index) => first.clone().add(index, 'days'));
}

/** One month to pick a day from. */
export function MonthCalendar({ title, selectedDate, firstVisible, minDate, maxDate, onPick }: MonthCalendarProps) {
  const { withLocale, localeData } = useDateFormatter();
  // Going through the day id keeps the day that the date shows and drops its time. The initialiser
  // runs once, so a later `firstVisible` doesn't turn the page.
  const [month, setMonth] = useState(() => moment(dayId(firstVisible)).startOf('month'));
  const grid = useRef<View>(null);
  // Runs on mount alone, so that turning the month doesn't pull focus away from the arrow.
  useLayoutEffect(() => focusChoice(grid.current), []);

  const selected = selectedDate ? dayId(selectedDate) : null;
  const today = dayIdOf(todayOf());
  const first = minDate ? dayId(minDate) : '';
  const last = maxDate ? dayId(maxDate) : '9999';
  // Moment lists Sunday first. The header row below moves it to the end, to match weeks that start
  // on Monday.
  const weekdays = localeData().weekdaysMin();
  const days = daysOf(month);
  // Skips the days of neighbouring months that fill up the grid, as they are drawn empty.
  const isShown = (id: string | null) => days.some((day) => day.isSame(month, 'month') && dayId(day) === id);
  // The one day that can be reached by tabbing: the selected day if this month has it, else today,
  // else the first. With 5 May selected and today 12 June, June gives the 12th and July the 1st.
  const entry = [selected, today].find(isShown) ?? dayId(month);

  // The clone gives React a new object. Adding to `month` itself would keep the same reference,
  // and the change of state would be ignored.
  const turn = (months: number, icon: 'arrow-left' | 'arrow-right', label: string) => (
    <TouchableOpacity
      accessibilityRole="button"
      accessibilityLabel={label}
      onPress={() => setMonth(month.clone().add(months, 'month'))}
      style={styles.turn}
    >
      <Icon name={icon} size={16} />
    </TouchableOpacity>
  );
  return (
    <View style={styles.calendar}>
      <View style={styles.header}>
        {turn(-1, 'arrow-left', tStr('Previous month'))}
        <Heading level="7" text={withLocale(month, 'MMMM YYYY')} aria-live="polite" />
        {turn(1, 'arrow-right', tStr('Next month'))}
      </View>
      <View aria-hidden style={styles.week}>
        {[...weekdays.slice(1), weekdays[0]!].map((name) => (
          <CapsLabel
            key={name}
            level="small"
            color="grey9"
            text={name}
            allowFontScaling={false}
            style={styles.weekday}
          />
        ))}
      </View>
      <View ref={grid} role="radiogroup" aria-label={title} onKeyDown={moveByDays} style={styles.days}>
        {days.map((day) => {
          const id = dayId(day);
          // An empty cell holds the place, so that the first of the month falls under its weekday.
          if (!day.isSame(month, 'month')) return <View key={id} style={styles.cell} />;
          const isSelected = id === selected;
          // Both limits are inclusive: the days of `minDate` and `maxDate` can themselves be
          // picked.
          const isOutside = id < first || id > last;
          return (
            <TouchableOpacity
              key={id}
              role="radio"
              aria-checked={isSelected}
              aria-current={id === today ? 'date' : undefined}
              accessibilityLabel={withLocale(day, 'LL')}
              testID={`day-${id}`}
              focusable={id === entry}
              disabled={isOutside}
              onPress={() => onPick(parseDay(id))}
              style={styles.cell}
            >
              <View
                style={[
                  styles.day,
                  id === today && styles.today,
                  isSelected && styles.selected,
                  isOutside && styles.dimmed,
                ]}
              >
                <BodyText
                  level="small"
                  color={isSelected ? 'white' : 'grey12'}
                  allowFontScaling={false}
                  text={String(day.date())}
                />
              </View>
            </TouchableOpacity>
          );
        })}
      </View>
    </View>
  );
}

/** Up and down lead to the same day of another week. */
const moveByDays = (event: unknown) => moveBetweenChoices(event, DAYS_IN_WEEK);

/**
 * Seven columns of 44 make 308, and as percentages they shrink together on a narrower screen.
 * `selected` has to follow `today` in the style list of a day, because its zero border removes the
 * ring when today is chosen.
 */
const styles = StyleSheet.create({
  // The smallest phones are a little too narrow for seven full touch targets.
  calendar: { alignSelf: 'center', width: DAYS_IN_WEEK * MIN_TOUCH_SIDE, maxWidth: '100%', paddingBottom: 8 },
  header: { height: 52, flexDirection: 'row', alignItems: 'center', justifyContent: 'space-between' },
  turn: { width: MIN_TOUCH_SIDE, height: MIN_TOUCH_SIDE, alignItems: 'center', justifyContent: 'center' },
  week: { flexDirection: 'row', height: 20, alignItems: 'center' },
  weekday: { width: COLUMN, textAlign: 'center' },
  days: { flexDirection: 'row', flexWrap: 'wrap' },
  cell: {
    width: COLUMN,
    height: MIN_TOUCH_SIDE,
    alignItems: 'center',
    justifyContent: 'center',
    outlineOffset: -2,
  },
  day: { width: 40, height: 40, borderRadius: 20, alignItems: 'center', justifyContent: 'center' },
  today: { borderWidth: 1, borderColor: colors.grey9 },
  selected: { backgroundColor: colors.red, borderWidth: 0 },
  dimmed: { opacity: 0.4 },
});

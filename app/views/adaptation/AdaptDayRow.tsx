/*
 * Turns the days of an adaptation into rows for a long list, and draws one such row. Each row
 * carries its height before it is drawn, so the list can place rows it has not rendered. That
 * height and the one given to DayFrame both come from dayHeight and have to stay in step, or
 * positions in the list would drift from what is on screen.
 */
import { useDateFormatter } from '@app/components/translation/useDateFormatter';
import { useContainer } from '@app/core/container/useContainer';
import { DAY_OF_WEEK_LONG } from '@app/core/dates/days';
import { sumBy } from '@app/core/tools/numbers';
import { tStr } from '@app/core/translation/tStr';
import { type AdaptDay, isAdaptedDay } from '@app/domain/plans/adaptation/adaptPairs';
import { PlanAdaptationViewModel } from '@app/domain/plans/adaptation/PlanAdaptationViewModel';
import { EMPTY_DAY_HEIGHT, ITEM_SPACING, WEEK_HEADER_HEIGHT } from '@app/widgets/calendar-cards/cardHeights';
import { DayFrame } from '@app/widgets/calendar-cards/DayFrame';
import { EmptyDayCard } from '@app/widgets/calendar-cards/plainCards';
import { observer } from 'mobx-react-lite';
import { View } from 'react-native';
import { AdaptActivityCard, pairHeight } from './AdaptActivityCard';
import { AdaptWeekHeader } from './AdaptWeekHeader';

/** An empty day leaves room for the sign of its colour below its date. */
const EMPTY_HEIGHT = EMPTY_DAY_HEIGHT + 2 * ITEM_SPACING;

export interface AdaptRow {
  readonly key: string;
  readonly height: number;
  readonly day: AdaptDay;
  readonly startsWeek: boolean;
  /** Counts the adapted days from 1. It is 0 for any other day. */
  readonly adaptationNumber: number;
  /**
   * The same in every row: the number of adapted days in the whole list.
   */
  readonly adaptationTotal: number;
}

/**
 * The number comes from the day's place among the adapted days, found by identity. A day that is
 * not among them gives -1 + 1 = 0. If the second and the third of three days are adapted, the rows
 * get 0, 1 and 2, each with a total of 2.
 */
export function toRows(days: readonly AdaptDay[]): AdaptRow[] {
  const adapted = days.filter(isAdaptedDay);
  return days.map((day, index) => {
    // The first row gets a header even in midweek. A list that begins on a Wednesday has one there
    // and the next on Monday.
    const startsWeek = index === 0 || day.date.isoWeekday() === 1;
    const height = dayHeight(day) + (startsWeek ? WEEK_HEADER_HEIGHT : 0);
    const counts = { adaptationNumber: adapted.indexOf(day) + 1, adaptationTotal: adapted.length };
    return { key: day.id, height, day, startsWeek, ...counts };
  });
}

/**
 * A sum of 0, as for a day without items, falls back to EMPTY_HEIGHT.
 */
function dayHeight({ items }: AdaptDay): number {
  return ITEM_SPACING + (sumBy(items, pairHeight) || EMPTY_HEIGHT);
}

export const AdaptDayRow = observer(function AdaptDayRow({ row }: { readonly row: AdaptRow }) {
  const viewModel = useContainer(PlanAdaptationViewModel);
  const { withLocale } = useDateFormatter();
  const { day, adaptationNumber, adaptationTotal } = row;
  // The row's number and total are spoken with the date, but only on adapted days, as 0 counts as
  // false below.
  const spokenDate = withLocale(day.date, `${DAY_OF_WEEK_LONG} MMMM Do`);
  const count = tStr({
    id: 'Adaptation {adaptationNumber} of {adaptationTotal}',
    values: { adaptationNumber, adaptationTotal },
  });
  return (
    <>
      {row.startsWeek && <AdaptWeekHeader date={day.date} />}
      <DayFrame
        date={day.date}
        isToday={day.date.isSame(viewModel.today)}
        color={viewModel.dayColorOf(day.date)}
        height={dayHeight(day)}
        dateProps={{ role: 'heading', accessibilityLabel: adaptationNumber ? `${spokenDate}. ${count}.` : spokenDate }}
      >
        {day.items.map((pair) => (
          <AdaptActivityCard key={pair.fromActivity.id} pair={pair} />
        ))}
        {day.items.length === 0 && (
          <View aria-hidden>
            <EmptyDayCard />
          </View>
        )}
      </DayFrame>
    </>
  );
});

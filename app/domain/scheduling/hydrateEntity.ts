import type { DateTime, Duration } from '@app/core/dates/DateTime';
import { positionsLeft } from '@app/core/dates/recurrence';
import { type StoredDay, toStoredDay } from '@app/core/dates/StoredDay';
import { RecurType } from '@app/core/enumerations';
import { sameValues } from '@app/core/tools/sameValues';
import { runInAction } from 'mobx';
import type { PlannedActivity } from '../calendar/PlannedActivity';
import { mapWorkoutToSerialize, type SerializedWorkout } from '../workouts/Workout';
import { CalendarRecurrence } from './CalendarRecurrence';
import { getNormalizedActivityData, type RecurrenceFields } from './recurrenceFields';
import { mapActivityToSerialize } from './recurrenceTemplate';
import { UpdateSelection } from './UpdateSelection';

/** When an activity takes place, as every scheduling form says it. */
export interface Schedule {
  /** Only the day that it shows counts. */
  readonly date: DateTime;
  readonly timeOfDay?: Duration | null;
  readonly recurrence: RecurrenceFields;
}

/**
 * Gives the activity its day, its time and, where it is to repeat, a new series with the id. `before` is the series that
 * the new one follows.
 */
export async function hydrateEntity(
  activity: PlannedActivity,
  schedule: Schedule,
  selection: UpdateSelection,
  seriesId: string,
  before = activity.calendarRecurrence,
): Promise<void> {
  const repeats = willRepeat(activity, schedule, selection);
  const workout = repeats ? await activity.loadWorkout() : null;
  const template = workout && (await mapWorkoutToSerialize(workout));
  runInAction(() => {
    activity.date = toStoredDay(schedule.date);
    activity.timeOfDay = schedule.timeOfDay ?? null;
    const series = repeats ? seriesFrom(activity, schedule, seriesId, template, before) : null;
    activity.calendarRecurrence = series;
    activity.recurrenceId = series?.id ?? null;
    activity.recurrenceIndex = series ? 0 : null;
  });
}

export function willRepeat({ isRecurring }: PlannedActivity, { recurrence }: Schedule, selection: UpdateSelection) {
  const isThisOnly = isRecurring && selection === UpdateSelection.ThisOnly;
  return !isThisOnly && recurrence.recurType !== RecurType.NoRepeat;
}

const STEPS = new Map<RecurType | undefined, 'days' | 'weeks' | 'months'>([
  [RecurType.Daily, 'days'],
  [RecurType.Weekly, 'weeks'],
  [RecurType.Monthly, 'months'],
]);

/** The schedule of a series that the rider may have moved from a day. `known` is its rule until now. */
export function withMovedRule(schedule: Schedule, from: StoredDay, known: RecurrenceFields): Schedule {
  const { date, recurrence } = withMovedEnd(schedule, from, known);
  const isAsBefore = sameValues(recurrence.recurCustomWeekdays, known.recurCustomWeekdays);
  const moved = isAsBefore && repeatsOnlyOn(from, known) && { recurCustomWeekdays: [date.isoWeekday()] };
  return { ...schedule, recurrence: { ...recurrence, ...moved } };
}

/** A single chosen weekday moves with the series, as in any weekly one. Several stay as the rider has chosen them. */
function repeatsOnlyOn(day: StoredDay, { recurCustomWeekdays: weekdays = [] }: RecurrenceFields): boolean {
  return weekdays.length === 1 && weekdays[0] === day.isoWeekday();
}

/**
 * The end of a series moves with its days, unless the rider has changed the rule as well. An earlier part, which ends on
 * the eve of the next, would otherwise gain a day. A move by whole steps, such as a week, leaves the rhythm and the end.
 */
function withMovedEnd(schedule: Schedule, from: StoredDay, known: RecurrenceFields): Schedule {
  const { recurType, recurCustomType, recurCustomEveryCount = 1, recurEndDate } = known;
  const isCustom = recurType === RecurType.Custom;
  const hasChosenDays = isCustom && recurCustomType === RecurType.Weekly && !repeatsOnlyOn(from, known);
  const step = STEPS.get(isCustom ? recurCustomType : recurType);
  if (!recurEndDate || !step || hasChosenDays || !sameValues(schedule.recurrence, known)) return schedule;
  const to = toStoredDay(schedule.date);
  const steps = to.diff(from, step);
  const sameRhythm = from.clone().add(steps - (steps % recurCustomEveryCount), step);
  const lastDay = recurEndDate.clone().add(to.diff(sameRhythm, 'days'), 'days');
  return { ...schedule, recurrence: { ...known, recurEndDate: lastDay } };
}

/**
 * A copy of the occurrence's series that lacks it, and with `ThisAndFuture` all that follow it. The occurrence must still
 * stand on its own day.
 */
export function seriesWithout(
  { calendarRecurrence, recurrenceIndex: index, date }: PlannedActivity,
  selection: UpdateSelection,
  series = calendarRecurrence,
): CalendarRecurrence {
  if (!series || index === null) throw new Error('Planned activity is not a recurrent activity');
  return selection === UpdateSelection.ThisOnly ? series.excluding(index) : series.endingBefore(date);
}

function seriesFrom(
  activity: PlannedActivity,
  { recurrence, date }: Schedule,
  id: string,
  workout: SerializedWorkout | null,
  old: CalendarRecurrence | null,
): CalendarRecurrence {
  const { memberId } = activity;
  const rule = getNormalizedActivityData(recurrence, date, activity);
  const lastDay = rule.normalizedRecurEndDate;
  const series = new CalendarRecurrence({
    id,
    memberId,
    creatorId: memberId,
    modifierId: old && memberId,
    dataTemplate: mapActivityToSerialize(activity, workout),
    startDate: activity.date,
    // An activity that is moved beyond the end of its series would otherwise vanish.
    endDate: lastDay?.isBefore(activity.date) ? activity.date : lastDay,
    occurrences: rule.normalizedOccurrences,
    recurEvery: rule.recurCustomEveryCount,
    recurType: rule.normalizedRecurType,
    weekDays: rule.normalizedWeekdays,
  });
  if (old) {
    const first = activity.recurrenceIndex ?? 0;
    // Another device may have made a single activity of the first occurrence, which no rhythm brings back.
    const own = old.excludedIndices.includes(first) ? [0] : [];
    series.excludedIndices = [...new Set([...own, ...positionsLeft(old.toJS(), series, first)])];
  }
  return series;
}

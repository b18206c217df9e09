/*
 * Turns a plan preview and the rider's events into the data of the plan overview. Events are first
 * flattened into one activity per stage, then each block picks its weeks, and each week picks the
 * events that fall into it and adds up stress and time. The totals of the plan are sums over the
 * finished blocks, so an event outside the plan's weeks counts nowhere. Dates are compared as
 * stored days, which both events and weekdays must be.
 */
import { type Duration, durationOf } from '@app/core/dates/DateTime';
import { dayIdOf, toStoredDay } from '@app/core/dates/StoredDay';
import { ActivityType, OpenType, PlanItemType } from '@app/core/enumerations';
import { sumBy } from '@app/core/tools/numbers';
import { estimateTss } from '@app/core/training/trainingStress';
import { durationAsTime, formatClock } from '@app/core/units/clockTexts';
import { ActivityDifficultyRating, convertDayOfWeekToDifficultyType } from '@app/domain/plans/ActivityDifficultyRating';
import { type BlueprintInput, findChange } from '@app/domain/plans/custom/BlueprintInput';
import {
  getBlockDates,
  getPhaseText,
  getPhaseType,
  getPlanBlocks,
  mondayOf,
  type PlanBlock,
  sortWeeks,
} from '@app/domain/plans/custom/planBlocks';
import {
  DAY_NAMES,
  type PreviewItem,
  type PlanPreview,
  type PreviewWeek,
  type PreviewWorkout,
} from '@app/domain/plans/custom/PlanPreview';
import { isTriathlon, type PlanEvent } from '@app/domain/scheduling/PlanEvent';
import { estimateDurationFromSwimDistance } from '@app/domain/training-stress/estimates';
import moment from 'moment';
import type { OverviewActivity, OverviewBlock, OverviewData, OverviewEvent, OverviewWeek } from './OverviewData';

/** A plan that was previewed or fetched. */
export interface OverviewSource extends Omit<PlanPreview, 'PlanOptions'> {
  readonly Input: Pick<BlueprintInput, 'name' | 'startDate' | 'defaultVolume' | 'volumeChanges'>;
}

export function convertPlanPreviewToOverviewBlocks(
  plan: OverviewSource,
  planEvents: readonly PlanEvent[],
): OverviewData {
  // Done once for the whole plan, because every week filters this same list.
  const events = planEvents.flatMap(toEventActivities);
  const blocks = getPlanBlocks(plan).map((block) => toBlock(block, events, plan));
  // The weeks are sorted before the last one is taken, so their order in the plan does not matter.
  // A plan without weeks begins and ends at its start date.
  const [start, lastWeek] = [plan.Input.startDate, sortWeeks(plan.Weeks).at(-1)];
  return {
    planName: plan.Input.name,
    description: plan.Description ?? '',
    totalWeeks: sumBy(blocks, ({ numWeeks }) => numWeeks),
    totalWorkouts: sumBy(blocks, ({ numWorkouts }) => numWorkouts),
    totalEvents: sumBy(blocks, ({ numEvents }) => numEvents),
    dates: getBlockDates(start, lastWeek ? mondayOf(lastWeek) : start),
    blocks,
  };
}

/**
 * Title, phase and id come from the first week, so a block needs at least one. The number of weeks
 * is the length of the block's dates, which can differ from the number of its week records; the
 * chart layout relies on that difference. The recovery title is only for a block of a single week:
 * a longer one that opens with a recovery week keeps its name. The volume is the one in force on
 * the first day.
 */
function toBlock(block: PlanBlock, events: readonly OverviewEvent[], { Input }: OverviewSource): OverviewBlock {
  const { dates } = block;
  const [first] = block.weeks;
  const weeks = block.weeks.map((week) => toWeek(week, events));
  // Several stages of one race in this block share an eventID and count as one event, while every
  // planned activity counts as a workout.
  const activities = weeks.flatMap(({ weekdays }) => weekdays.flatMap((day) => day.activities));
  return {
    id: `${dayIdOf(dates.from)}-${first.PlanId}`,
    phaseType: getPhaseType(first),
    phaseTitle: block.title,
    planTitle: first.IsRecoveryWeek && dates.length === 1 ? getPhaseText('recovery') : block.planName,
    volumeType: findChange(Input.volumeChanges, dates.from)?.change ?? Input.defaultVolume,
    numEvents: new Set(activities.flatMap((each) => (each.type === 'event' ? each.eventID : []))).size,
    numWeeks: dates.length,
    numWorkouts: activities.filter(({ type }) => type !== 'event').length,
    dates,
    weeks,
  };
}

function toWeek(week: PreviewWeek, allEvents: readonly OverviewEvent[]): OverviewWeek {
  const weekOf = mondayOf(week);
  const workouts = DAY_NAMES.flatMap((day) => week.Week[day].map(({ Workout }) => Workout));
  // An ISO week runs from Monday to Sunday in every language. An event without a date belongs to
  // no week.
  const events = allEvents.filter(({ date }) => date?.isSame(weekOf, 'isoWeek'));
  const days = DAY_NAMES.map((day, index) => {
    // The clone is needed because add changes a moment in place, and weekOf is used again for the
    // other days and in the result.
    const date = weekOf.clone().add(index, 'days');
    const planned = week.Week[day].map((item) => toActivity(item, week));
    // Without a unit, isSame compares the exact instant, so an event that kept its time of day
    // would match no day. Events follow the planned workouts of their day.
    return { id: dayIdOf(date), date, activities: [...planned, ...events.filter((each) => each.date?.isSame(date))] };
  });
  // Uses the planned stress for runs too, whereas toActivity shows an estimate for them, so the
  // two can differ.
  const workoutTss = sumBy(workouts, ({ TSS }) => TSS ?? 0);
  const eventTss = sumBy(events, ({ tss }) => tss);
  const durations = [...workouts.map(durationOfWorkout), ...events.map(({ duration }) => duration)];
  return {
    name: week.Week.Name,
    workoutTss,
    eventTss,
    totalTss: workoutTss + eventTss,
    duration: durationOf(sumBy(durations, (duration) => duration.asMilliseconds())),
    weekdays: days.filter(({ activities }) => activities.length > 0),
    weekOf,
  };
}

function toActivity(item: PreviewItem, week: PreviewWeek): OverviewActivity {
  const { ActivityType: type, Id, Name, TSS, Kj, IntensityRating } = item.Workout;
  // A ride carries only its workout id and what is needed to rate it; the other sports bring their
  // own name, time and stress.
  if (type === ActivityType.Cycling) {
    return { type, workoutId: Id, openType: item.OpenType, originalDayRating: ratingOf(item, week) };
  }
  const duration = durationOfWorkout(item.Workout);
  const tss = type === ActivityType.Running ? estimateTss(IntensityRating, duration) : (TSS ?? 0);
  return { type, name: Name, durationFormatted: formatClock(duration.asMilliseconds(), 'hh:mm:ss'), tss, kj: Kj };
}

function ratingOf(item: PreviewItem, { IsMasters, IsPolarized, IsRecoveryWeek }: PreviewWeek) {
  const weekday = item.PlanSettingDay?.DayOfWeek ?? null;
  // The comparison is with null, so a weekday of 0 still counts as a day.
  if (item.Type === PlanItemType.Opener || weekday === null) return ActivityDifficultyRating.None;
  const isOpenRide = item.OpenType !== OpenType.None;
  return convertDayOfWeekToDifficultyType(weekday, IsMasters, IsPolarized, isOpenRide, IsRecoveryWeek, item.IsHard);
}

/**
 * Planned lengths are minutes for rides and seconds for the other sports: 3600 for a run is one
 * hour. A swim with a length of null or 0 gets its time from the distance instead, and no distance
 * counts as 0.
 */
function durationOfWorkout({ ActivityType: type, Duration: length, Distance }: PreviewWorkout): Duration {
  if (type === ActivityType.Swimming && !length) return estimateDurationFromSwimDistance(Distance ?? 0);
  return moment.duration(length, type === ActivityType.Cycling ? 'minutes' : 'seconds');
}

function toEventActivities(event: PlanEvent): OverviewEvent[] {
  // An event without stages is its own single part, so both kinds take the same path.
  const parts = event.stages.length > 0 ? event.stages : [event];
  return parts.map(({ date: own, duration = durationOf(0), tss = 0 }) => {
    // The parts of a triathlon all go on the date of the event, and a part's own date is only the
    // fallback. For other events it is the other way round, which spreads a stage race over its
    // days.
    const date = isTriathlon(event.type) ? (event.date ?? own) : (own ?? event.date);
    return {
      type: 'event',
      eventID: event.id,
      name: event.name,
      racePriority: event.race,
      date: date && toStoredDay(date),
      duration,
      durationFormatted: duration.asSeconds() > 0 ? durationAsTime(duration) : '',
      tss,
    };
  });
}

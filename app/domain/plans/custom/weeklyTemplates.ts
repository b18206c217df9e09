// Condenses the weeks of a preview into weekly templates.

import { type StoredDay, todayOf } from '@app/core/dates/StoredDay';
import { ActivityType, type CustomPlanVolume, OpenType, PlanItemType, type WeekDay } from '@app/core/enumerations';
import { isTestId, RAMP_TEST_ID } from '@app/core/training/workoutIds';
import moment from 'moment';
import {
  convertDayOfWeekToDifficultyType,
  convertIntensityFactorToDifficulty,
  convertIntensityRatingToDifficulty,
} from '../ActivityDifficultyRating';
import { findChange, isTriPlan, type TrainingDaySetting } from './BlueprintInput';
import { getPlanBlocks, mondayOf, type PlanBlock, sortWeeks } from './planBlocks';
import { DAY_NAMES, type PlanPreview, type PreviewedPlan, type PreviewItem, type PreviewWeek } from './PlanPreview';
import {
  createSchedulingActivity,
  createSchedulingBlock,
  createSchedulingBlockWeekdays,
  type SchedulingActivity,
  type SchedulingBlock,
} from './SchedulingBlock';

interface TemplateKind {
  /** The template stands for the whole plan, and is rated by its first week. */
  readonly isDefaultBlock: boolean;
  readonly isTriPlan: boolean;
  readonly isMasters: boolean;
  readonly isPolarized: boolean;
}

/** The one template that the wizard offers for all weeks of a plan. */
export function convertPlanPreviewToDefaultSchedulingBlock(
  preview: Pick<PlanPreview, 'Weeks'>,
  plan: Pick<TemplateKind, 'isTriPlan' | 'isMasters'>,
): SchedulingBlock {
  const weeks = sortWeeks(preview.Weeks);
  const kind = { ...plan, isDefaultBlock: true, isPolarized: false };
  return createSchedulingBlock({
    weekdays: createSchedulingBlockWeekdays((weekday) => getSchedulingActivitiesForWeekday(weekday, weeks, kind)),
  });
}

/** A template for every block, with what the rider has chosen for it. */
export function convertFetchedPlanToSchedulingBlocks(
  plan: PreviewedPlan,
  defaultVolume: CustomPlanVolume = plan.Input.defaultVolume,
): SchedulingBlock[] {
  return getPlanBlocks(plan).map((block) => {
    const { weeks, dates, title } = block;
    const planId = weeks[Math.floor(weeks.length / 2)]!.PlanId;
    return createSchedulingBlock({
      planId,
      planOptions: plan.PlanOptions[planId] ?? [],
      dates,
      title,
      volume: findChange(plan.Input.volumeChanges, dates.from)?.change ?? defaultVolume,
      weekdays: createSchedulingBlockWeekdays((weekday) => scheduledActivities(plan, block, weekday)),
      numWeeks: weeks.length,
    });
  });
}

/** The weeks show where an activity is now. Only the input knows from which day it came. */
function scheduledActivities(plan: PreviewedPlan, { weeks, dates }: PlanBlock, weekday: WeekDay): SchedulingActivity[] {
  const { trainingDayChanges, defaultTrainingDays } = plan.Input;
  const { IsMasters: isMasters, IsPolarized: isPolarized } = weeks[0];
  const kind = { isDefaultBlock: false, isTriPlan: isTriPlan(plan), isMasters, isPolarized };
  const settings = (findChange(trainingDayChanges, dates.from)?.change ?? defaultTrainingDays)?.[weekday] ?? [];
  const withSetting = (activity: SchedulingActivity, { day, preferredDuration, openType }: TrainingDaySetting) => ({
    ...activity,
    originalWeekday: day,
    preferredDuration,
    openType,
  });
  return getSchedulingActivitiesForWeekday(weekday, weeks, kind).flatMap((activity) => {
    // Settings are in the order in which the rider dropped them, so they are matched by their sport.
    const alike = settings.filter(({ activityType }) => activityType === activity.type);
    if (alike.length < 2) return alike[0] ? withSetting(activity, alike[0]) : activity;
    // Two rides on one day stay separate. If they were merged, the next edit would move the second one to its old day.
    return alike.map((setting) => {
      const own = getSchedulingActivitiesForWeekday(weekday, weeks, kind, setting.day);
      const found = own.find(({ type }) => type === activity.type);
      return withSetting(found ?? { ...activity, id: crypto.randomUUID() }, setting);
    });
  });
}

/** At most a swim, a ride and a run, in this order. With `origin`, only what the catalogue has on that day counts. */
function getSchedulingActivitiesForWeekday(
  weekday: WeekDay,
  weeks: readonly PreviewWeek[],
  kind: TemplateKind,
  origin?: WeekDay,
): SchedulingActivity[] {
  const counts = ({ PlanSettingDay }: PreviewItem) => origin === undefined || PlanSettingDay?.DayOfWeek === origin;
  const itemsByWeek = weeks.map((week) => ({ week, items: week.Week[DAY_NAMES[weekday]].filter(counts) }));
  const planned = itemsByWeek.flatMap(({ week, items }) =>
    items.filter(belongsToTemplate).map((item) => ({ ...item, week, date: mondayOf(week).add(weekday, 'days') })),
  );
  const activityOf = (type: ActivityType, describe: (alike: Alike) => Partial<SchedulingActivity>) => {
    const [first, ...rest] = planned.filter(({ Workout }) => Workout.ActivityType === type);
    return first ? [createSchedulingActivity({ type, originalWeekday: weekday, ...describe([first, ...rest]) })] : [];
  };
  const openType = itemsByWeek[0]?.items[0]?.OpenType ?? OpenType.None;
  return [
    ...activityOf(ActivityType.Swimming, (swims) => ({
      distance: rangeOf(swims, 'Distance'),
      difficulty: rate(swims),
    })),
    ...activityOf(ActivityType.Cycling, (rides) => ({ ...describeRides(rides, weekday, kind), openType })),
    ...activityOf(ActivityType.Running, (runs) => ({ duration: lengthOf(runs, 'seconds'), difficulty: rate(runs) })),
  ];
}

interface Planned extends PreviewItem {
  readonly week: PreviewWeek;
  readonly date: StoredDay;
}

type Alike = readonly [Planned, ...Planned[]];

/** Openers and the long FTP tests are exceptions to the week. A ramp test takes the place of a ride. */
function belongsToTemplate({ Type, Workout: { Id, ActivityType: sport } }: PreviewItem): boolean {
  if (sport !== ActivityType.Cycling) return true;
  return Type === PlanItemType.PlanWorkout && (Id === RAMP_TEST_ID || !isTestId(Id));
}

function describeRides(rides: Alike, weekday: WeekDay, kind: TemplateKind): Partial<SchedulingActivity> {
  const rated = kind.isDefaultBlock ? [rides[0]] : rides;
  const day = rides[0].PlanSettingDay?.DayOfWeek ?? weekday;
  // A race makes its own week easier, so one ride does not tell. A beginner's later plans are harder.
  const isHard = rides.some(({ IsHard = true, week }) => IsHard && week.PlanId === rides[0].week.PlanId);
  return {
    duration: lengthOf(rides, 'minutes'),
    difficulty: kind.isTriPlan
      ? convertIntensityFactorToDifficulty(rangeOf(rated, 'IntensityFactor').max)
      : convertDayOfWeekToDifficultyType(day, kind.isMasters, kind.isPolarized, false, false, isHard),
    // The first ride may be a test, which is always ridden inside.
    isOutside: (rides[1] ?? rides[0]).Workout.IsOutside,
  };
}

/**
 * Riders choose another length by this one. So it is that of the weeks still to come, and neither a test nor a recovery
 * week counts beside others.
 */
function lengthOf(alike: Alike, unit: 'minutes' | 'seconds'): SchedulingActivity['duration'] {
  const today = todayOf();
  const tests = [
    ({ date }: Planned) => !date.isBefore(today),
    ({ Workout }: Planned) => !isTestId(Workout.Id),
    ({ week }: Planned) => !week.IsRecoveryWeek,
  ];
  const typical = tests.reduce<readonly Planned[]>((left, isTypical) => {
    const found = left.filter(isTypical);
    return found.length > 0 ? found : left;
  }, alike);
  const { min, max } = rangeOf(typical, 'Duration');
  return { min: moment.duration(min, unit), max: moment.duration(max, unit) };
}

const rate = (activities: Alike) => convertIntensityRatingToDifficulty(rangeOf(activities, 'IntensityRating').max);

function rangeOf(
  activities: readonly PreviewItem[],
  figure: 'Duration' | 'Distance' | 'IntensityFactor' | 'IntensityRating',
) {
  const values = activities.map(({ Workout }) => Workout[figure] ?? 0);
  return { min: Math.min(...values), max: Math.max(...values) };
}

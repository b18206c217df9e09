// Condenses the weeks of a preview into weekly templates.

import { ActivityType, type CustomPlanVolume, OpenType, PlanItemType, type WeekDay } from '@app/core/enumerations';
import { isTestId, RAMP_TEST_ID } from '@app/core/training/workoutIds';
import moment from 'moment';
import {
  convertDayOfWeekToDifficultyType,
  convertIntensityFactorToDifficulty,
  convertIntensityRatingToDifficulty,
} from '../ActivityDifficultyRating';
import { findChange, isTriPlan, type TrainingDaySetting } from './BlueprintInput';
import { getPlanBlocks, type PlanBlock, sortWeeks } from './planBlocks';
import {
  DAY_NAMES,
  type PlanPreview,
  type PreviewedPlan,
  type PreviewItem,
  type PreviewWeek,
  type PreviewWorkout,
} from './PlanPreview';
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
  const { trainingDayChanges, defaultTrainingDays, useMastersPlan } = plan.Input;
  const { IsMasters: isMasters, IsPolarized: isPolarized } = weeks[0];
  const kind = { isDefaultBlock: false, isTriPlan: isTriPlan(plan), isMasters, isPolarized };
  const settings = (findChange(trainingDayChanges, dates.from)?.change ?? defaultTrainingDays)?.[weekday] ?? [];
  const withSetting = (activity: SchedulingActivity, { day, preferredDuration, openType }: TrainingDaySetting) => ({
    ...activity,
    originalWeekday: day,
    preferredDuration,
    openType,
    difficulty: kind.isTriPlan
      ? activity.difficulty
      : convertDayOfWeekToDifficultyType(day, useMastersPlan, isPolarized),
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
  const itemsByWeek = weeks.map(({ Week }) => Week[DAY_NAMES[weekday]].filter(counts));
  const workouts = itemsByWeek.flatMap((items) => items.filter(belongsToTemplate).map(({ Workout }) => Workout));
  const activityOf = (type: ActivityType, describe: (alike: Workouts) => Partial<SchedulingActivity>) => {
    const [first, ...rest] = workouts.filter((workout) => workout.ActivityType === type);
    return first ? [createSchedulingActivity({ type, originalWeekday: weekday, ...describe([first, ...rest]) })] : [];
  };
  const openType = itemsByWeek[0]?.[0]?.OpenType ?? OpenType.None;
  return [
    ...activityOf(ActivityType.Swimming, (swims) => ({
      distance: rangeOf(swims, 'Distance'),
      difficulty: rate(swims),
    })),
    ...activityOf(ActivityType.Cycling, (rides) => ({ ...describeRides(rides, weekday, kind), openType })),
    ...activityOf(ActivityType.Running, (runs) => ({
      duration: moment.duration(runs[0].Duration, 'seconds'),
      difficulty: rate(runs),
    })),
  ];
}

type Workouts = readonly [PreviewWorkout, ...PreviewWorkout[]];

/** Openers and the long FTP tests are exceptions to the week. A ramp test takes the place of a ride. */
function belongsToTemplate({ Type, Workout: { Id, ActivityType: sport } }: PreviewItem): boolean {
  if (sport !== ActivityType.Cycling) return true;
  return Type === PlanItemType.PlanWorkout && (Id === RAMP_TEST_ID || !isTestId(Id));
}

function describeRides(rides: Workouts, weekday: WeekDay, kind: TemplateKind): Partial<SchedulingActivity> {
  const minutes = rangeOf(rides, 'Duration');
  const intensity = rangeOf(kind.isDefaultBlock ? [rides[0]] : rides, 'IntensityFactor').max;
  return {
    duration: moment.duration(rides[0].Duration, 'minutes'),
    minDuration: moment.duration(minutes.min, 'minutes'),
    maxDuration: moment.duration(minutes.max, 'minutes'),
    difficulty: kind.isTriPlan
      ? convertIntensityFactorToDifficulty(intensity)
      : convertDayOfWeekToDifficultyType(weekday, kind.isMasters, kind.isPolarized),
    // The first ride may be a test, which is always ridden inside.
    isOutside: (rides[1] ?? rides[0]).IsOutside,
  };
}

const rate = (workouts: Workouts) => convertIntensityRatingToDifficulty(rangeOf(workouts, 'IntensityRating').max);

function rangeOf(workouts: Workouts, figure: 'Duration' | 'Distance' | 'IntensityFactor' | 'IntensityRating') {
  const values = workouts.map((workout) => workout[figure] ?? 0);
  return { min: Math.min(...values), max: Math.max(...values) };
}

// The weekly template of consecutive plan weeks, as the rider rearranges it. No reducer changes a record in place.

import type { Duration } from '@app/core/dates/DateTime';
import { type StoredDay, todayOf } from '@app/core/dates/StoredDay';
import { ActivityType, CustomPlanVolume, OpenType, WeekDay } from '@app/core/enumerations';
import { ActivityDifficultyRating } from '../ActivityDifficultyRating';
import type { TrainingDays } from './BlueprintInput';
import type { BlockDates } from './planBlocks';
import type { PlanOption } from './PlanPreview';

/** A `WeekDay` is an index into this list. */
export const WEEKDAY_KEYS = ['monday', 'tuesday', 'wednesday', 'thursday', 'friday', 'saturday', 'sunday'] as const;
export type WeekdayKey = (typeof WEEKDAY_KEYS)[number];

export interface DurationRange {
  readonly min: Duration;
  readonly max: Duration;
}

export interface SchedulingActivity {
  /**
   * Must be unique within the block, because moves and lookups take the first match from Monday
   * on.
   */
  readonly id: string;
  readonly type: ActivityType;
  /** The shortest and the longest ride or run over the weeks of the block. */
  readonly duration?: DurationRange;
  /** In minutes. */
  readonly preferredDuration: number | null;
  /** The shortest and the longest swim over the weeks of the block. */
  readonly distance?: { readonly min: number; readonly max: number };
  readonly difficulty: ActivityDifficultyRating;
  /** The day on which the catalogue has the activity. */
  readonly originalWeekday: WeekDay;
  readonly isOutside?: boolean;
  readonly openType: OpenType;
}

/**
 * Has a list for every weekday, empty on a free day, so readers index it without a check.
 */
export type SchedulingWeekdays = Readonly<Record<WeekdayKey, readonly SchedulingActivity[]>>;

export interface SchedulingBlock {
  readonly id: string;
  /** The catalogue plan that fills the block, or -1. */
  readonly planId: number;
  readonly planOptions: readonly PlanOption[];
  readonly dates: BlockDates;
  readonly title: string;
  readonly volume: CustomPlanVolume;
  readonly weekdays: SchedulingWeekdays;
  /**
   * The reducer raises this with each change to the weekdays and does not lower it when an
   * activity is moved back. Only `set-scheduling-block` can bring in a block where it is false.
   */
  readonly hasChangedActivities: boolean;
  readonly numWeeks?: number;
}

/** Changes the list of one weekday. */
export type SchedulingActivitiesAction =
  | { readonly type: 'set-scheduling-activities'; readonly schedulingActivities: readonly SchedulingActivity[] }
  | { readonly type: 'add-scheduling-activity'; readonly schedulingActivity: SchedulingActivity }
  | { readonly type: 'delete-scheduling-activity'; readonly schedulingActivityId: string }
  | {
      readonly type: 'update-scheduling-activity';
      readonly schedulingActivityId: string;
      /**
       * Merged over the activity, so fields that are left out keep their values.
       */
      readonly props: Partial<SchedulingActivity>;
    };

/** The rider moves activities, and deletes none. */
export type SchedulingBlockAction =
  | { readonly type: 'set-scheduling-block'; readonly schedulingBlock: SchedulingBlock }
  | { readonly type: 'move-scheduling-activity'; readonly schedulingActivityId: string; readonly to: WeekdayKey }
  | (Exclude<SchedulingActivitiesAction, { readonly type: 'delete-scheduling-activity' }> & {
      /**
       * The weekday is added to each remaining variant of the union, so checking `type` still
       * narrows the action.
       */
      readonly weekday: WeekdayKey;
    });

/** A day holds no more when activities are added. Moved ones may exceed this. */
const MOST_ADDED = 3;

/**
 * The given fields are spread last and win over the defaults, even where one is explicitly
 * undefined. Without an `id` among them, each call makes a new one.
 */
export function createSchedulingActivity(fields: Partial<SchedulingActivity> = {}): SchedulingActivity {
  return {
    id: crypto.randomUUID(),
    type: ActivityType.Cycling,
    preferredDuration: null,
    difficulty: ActivityDifficultyRating.Easy,
    originalWeekday: WeekDay.Monday,
    openType: OpenType.None,
    ...fields,
  };
}

/**
 * Asks the callback once for each weekday, in order from Monday. Without a callback, all seven
 * lists are empty.
 */
export function createSchedulingBlockWeekdays(
  activitiesOn: (weekday: WeekDay) => readonly SchedulingActivity[] = () => [],
): SchedulingWeekdays {
  return {
    monday: activitiesOn(WeekDay.Monday),
    tuesday: activitiesOn(WeekDay.Tuesday),
    wednesday: activitiesOn(WeekDay.Wednesday),
    thursday: activitiesOn(WeekDay.Thursday),
    friday: activitiesOn(WeekDay.Friday),
    saturday: activitiesOn(WeekDay.Saturday),
    sunday: activitiesOn(WeekDay.Sunday),
  };
}

/**
 * The defaults describe an empty block from today to the same day next week, filled by no
 * catalogue plan. Given fields replace whole values: a passed `dates` must be complete, as it is
 * not merged with the default.
 */
export function createSchedulingBlock(fields: Partial<SchedulingBlock> = {}): SchedulingBlock {
  const nextWeek = todayOf().add(1, 'week');
  return {
    id: crypto.randomUUID(),
    planId: -1,
    planOptions: [],
    dates: { from: todayOf(), to: nextWeek, displayedToDate: nextWeek, length: 1 },
    title: '',
    volume: CustomPlanVolume.Low,
    weekdays: createSchedulingBlockWeekdays(),
    hasChangedActivities: false,
    ...fields,
  };
}

/**
 * Returns the very same block when a move or an addition is turned down, so a caller can tell by
 * reference that nothing happened. Otherwise the result is a new block that shares the untouched
 * weekday lists with the old one.
 */
export function schedulingBlockReducer(block: SchedulingBlock, action: SchedulingBlockAction): SchedulingBlock {
  // Taken over as it is, together with its own `hasChangedActivities`, so this must not go through
  // `withDays`.
  if (action.type === 'set-scheduling-block') return action.schedulingBlock;
  const { weekdays } = block;
  const withDays = (days: Partial<SchedulingWeekdays>) => ({
    ...block,
    weekdays: { ...weekdays, ...days },
    hasChangedActivities: true,
  });
  if (action.type === 'move-scheduling-activity') {
    const { schedulingActivityId, to } = action;
    const from = getSchedulingActivityWeekday(block, schedulingActivityId);
    const schedulingActivity = getSchedulingActivityById(block, schedulingActivityId);
    // An unknown id changes nothing. The same day has to stop here too: both keys below would be
    // equal, the second would win, and as it appends to the old list, a Monday of [A] would become
    // [A, A].
    if (!from || !schedulingActivity || from === to) return block;
    // Both lists are built from the old weekdays and replaced together, so the activity is never
    // missing or doubled in between. It lands at the end of the new day with its `id` and
    // `originalWeekday` unchanged.
    return withDays({
      [from]: schedulingActivitiesReducer(weekdays[from], { type: 'delete-scheduling-activity', schedulingActivityId }),
      [to]: schedulingActivitiesReducer(weekdays[to], { type: 'add-scheduling-activity', schedulingActivity }),
    });
  }
  const planned = weekdays[action.weekday];
  // Handing back the old block keeps a refused addition from marking the activities as changed.
  if (action.type === 'add-scheduling-activity' && planned.length === MOST_ADDED) return block;
  return withDays({ [action.weekday]: schedulingActivitiesReducer(planned, action) });
}

/**
 * Works on one day's list and knows no limit; the limit on additions is kept by
 * `schedulingBlockReducer`. Deletion is offered here because a move is made of a deletion and an
 * addition.
 */
export function schedulingActivitiesReducer(
  activities: readonly SchedulingActivity[],
  action: SchedulingActivitiesAction,
): readonly SchedulingActivity[] {
  if (action.type === 'set-scheduling-activities') return action.schedulingActivities;
  if (action.type === 'add-scheduling-activity') return [...activities, action.schedulingActivity];
  // The two actions still possible here both carry an id, which is why the others must return
  // first.
  const isMeant = ({ id }: SchedulingActivity) => id === action.schedulingActivityId;
  if (action.type === 'delete-scheduling-activity') return activities.filter((each) => !isMeant(each));
  // Keeps the activity's place in the day. An id that matches nothing gives a copy with the same
  // activities.
  return activities.map((each) => (isMeant(each) ? { ...each, ...action.props } : each));
}

export function getSchedulingActivityWeekday({ weekdays }: SchedulingBlock, id: string): WeekdayKey | undefined {
  // Gives the day on which the activity stands now, which after a move differs from its
  // `originalWeekday`.
  return WEEKDAY_KEYS.find((key) => weekdays[key].some((activity) => activity.id === id));
}

const activitiesOf = ({ weekdays }: SchedulingBlock) => WEEKDAY_KEYS.flatMap((key) => weekdays[key]);

export function getSchedulingActivitiesCount(block: SchedulingBlock): number {
  return activitiesOf(block).length;
}

export function getSchedulingActivityById(block: SchedulingBlock, id: string): SchedulingActivity | undefined {
  return activitiesOf(block).find((activity) => activity.id === id);
}

/** The block that begins on the stored day, or that holds it before the Monday of its last week. */
export function findBlockAt(blocks: readonly SchedulingBlock[], day: StoredDay): SchedulingBlock | undefined {
  // `isBetween` leaves out both ends, so the first day needs its own comparison. A block from
  // 01-06 to 01-27 is found for 01-06 up to 01-26, but not for 01-27.
  return blocks.find(({ dates: { from, to } }) => from.isSame(day) || day.isBetween(from, to));
}

/** The template as a plan's input holds it. */
export function toTrainingDays({ weekdays }: Pick<SchedulingBlock, 'weekdays'>): TrainingDays {
  // The position in the outer list tells where the rider put an activity, and `day` where the
  // catalogue has it. A Tuesday ride moved to Thursday sits in list 3 with `day` still Tuesday.
  // Free days give empty lists, as dropping them would shift the later days.
  return WEEKDAY_KEYS.map((key) =>
    weekdays[key].map(({ originalWeekday, type, isOutside = false, preferredDuration, openType }) => ({
      day: originalWeekday,
      activityType: type,
      useOutsideAlternatives: isOutside,
      timeOfDay: null,
      preferredDuration,
      openType,
    })),
  );
}

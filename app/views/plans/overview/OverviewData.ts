// A plan cut into blocks, weeks and days, with their totals. All dates are stored days.

import type { Duration } from '@app/core/dates/DateTime';
import type { StoredDay } from '@app/core/dates/StoredDay';
import type { ActivityType, CustomPlanVolume, OpenType, RacePriority } from '@app/core/enumerations';
import type { ActivityDifficultyRating } from '@app/domain/plans/ActivityDifficultyRating';
import type { BlockDates, PhaseType } from '@app/domain/plans/custom/planBlocks';

export interface OverviewData {
  readonly planName: string;
  /**
   * Empty when there is nothing to show. The overviews compare it with '' and then leave the line
   * out.
   */
  readonly description: string;
  readonly totalWeeks: number;
  readonly totalWorkouts: number;
  readonly totalEvents: number;
  /**
   * The overviews print `from` and `displayedToDate` as the plan's range.
   */
  readonly dates: BlockDates;
  readonly blocks: readonly OverviewBlock[];
}

export interface OverviewBlock {
  /**
   * Keys the block in the timeline, so it must be unique within the plan.
   */
  readonly id: string;
  readonly phaseType: PhaseType;
  readonly phaseTitle: string;
  readonly planTitle: string;
  readonly volumeType: CustomPlanVolume;
  readonly numEvents: number;
  readonly numWeeks: number;
  readonly numWorkouts: number;
  readonly dates: BlockDates;
  readonly weeks: readonly OverviewWeek[];
}

export interface OverviewWeek {
  readonly name: string;
  readonly workoutTss: number;
  readonly eventTss: number;
  /**
   * May have a fraction, as the week's header does the rounding.
   */
  readonly totalTss: number;
  readonly duration: Duration;
  /** Days without an activity are left out. */
  readonly weekdays: readonly OverviewDay[];
  /**
   * Its `valueOf()` keys the week, so two weeks of a block must not share it.
   */
  readonly weekOf: StoredDay;
}

export interface OverviewDay {
  /**
   * Must be unique within its week, where it serves as the key.
   */
  readonly id: string;
  readonly date: StoredDay;
  readonly activities: readonly OverviewActivity[];
}

/**
 * Told apart by `type`, which is either an `ActivityType` or the text 'event'.
 */
export type OverviewActivity = OverviewRide | OverviewOtherWorkout | OverviewEvent;

/**
 * Has no name or figures, because the card loads the workout by its id.
 */
export interface OverviewRide {
  readonly type: ActivityType.Cycling;
  readonly workoutId: number;
  readonly openType: OpenType;
  readonly originalDayRating: ActivityDifficultyRating;
}

export interface OverviewOtherWorkout {
  /**
   * Leaving cycling out is what lets a test for it single out `OverviewRide`.
   */
  readonly type: Exclude<ActivityType, ActivityType.Cycling>;
  readonly name: string;
  readonly durationFormatted: string;
  readonly tss: number;
  readonly kj: number | null;
}

/** A single event, or one stage or leg of an event. */
export interface OverviewEvent {
  readonly type: 'event';
  readonly eventID: string;
  readonly name: string;
  readonly racePriority: RacePriority;
  readonly date: StoredDay | undefined;
  readonly duration: Duration;
  readonly durationFormatted: string;
  readonly tss: number;
}

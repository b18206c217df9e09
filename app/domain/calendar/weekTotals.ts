/*
 * Turns a week's entries into four totals. Each entry first becomes a share, and the shares are
 * then added up field by field. A ride brings its matched planned activity with it, while an
 * activity has to find its own among the week's planned ones.
 */
import { type Duration, durationOf } from '@app/core/dates/DateTime';
import { ActivityType } from '@app/core/enumerations';
import { roundDecimal } from '@app/core/tools/numbers';
import type { Activity } from '@app/data/entities/Activity';
import type { WorkoutRecord } from '../rides/WorkoutRecord';
import { estimateDurationFromSwimDistance } from '../training-stress/estimates';
import type { PlannedActivity } from './PlannedActivity';

export interface WeekEntries {
  /** Includes those that a ride or activity has completed. */
  readonly plannedActivities: readonly PlannedActivity[];
  readonly workoutRecords: readonly WorkoutRecord[];
  readonly activities: readonly Activity[];
}

export interface WeekTotals {
  readonly actualTss: number;
  readonly plannedTss: number;
  readonly actualHours: Duration;
  readonly plannedHours: Duration;
}

/** What one entry adds to each total. */
type Share = { readonly [Total in keyof WeekTotals]?: WeekTotals[Total] | null };

/** Sums of binary fractions have rounding errors in their last decimals. */
const DECIMALS_KEPT = 6;

/** A planned activity that is matched with a ride or activity counts in the week in which that one took place. */
export function sumWeek({ plannedActivities, workoutRecords, activities }: WeekEntries): WeekTotals {
  // Planned activities with a `workoutRecordId` are skipped here, since their ride or activity
  // adds the planned figures. A ride of 80 matched with a plan of 70, plus an open plan of 50,
  // gives 80 actual and 120 planned.
  const shares = [
    ...workoutRecords.map(shareOfRide),
    ...activities.map((activity) => shareOfActivity(activity, plannedActivities)),
    ...plannedActivities.filter(({ workoutRecordId }) => !workoutRecordId).map(shareOfUnmatched),
  ];
  // `Number` turns a duration into its milliseconds, so one reducer serves both stress and time.
  // Absent and null fields add 0, and an empty week gives zeros.
  const sum = (total: keyof WeekTotals) => shares.reduce((so, share) => so + Number(share[total] ?? 0), 0);
  return {
    actualTss: roundDecimal(sum('actualTss'), DECIMALS_KEPT),
    plannedTss: roundDecimal(sum('plannedTss'), DECIMALS_KEPT),
    actualHours: durationOf(sum('actualHours')),
    plannedHours: durationOf(sum('plannedHours')),
  };
}

function shareOfRide({ tss, displayDuration, matchedActivity: planned }: WorkoutRecord): Share {
  return {
    actualTss: tss,
    plannedTss: planned?.estimatedTss,
    actualHours: displayDuration,
    plannedHours: planned?.duration,
  };
}

function shareOfActivity(activity: Activity, plannedActivities: readonly PlannedActivity[]): Share {
  const planned = plannedActivities.find(({ workoutRecordId }) => workoutRecordId === activity.id);
  // `||` rather than `??`, so a stress of 0 also falls back to the estimate: an activity at 0
  // matched with a plan of 40 counts 40 as actual and as planned.
  return {
    actualTss: activity.tss || planned?.estimatedTss,
    plannedTss: planned?.estimatedTss,
    actualHours: activity.displayDuration,
    plannedHours: planned?.duration,
  };
}

function shareOfUnmatched(planned: PlannedActivity): Share {
  // A swim without a duration gets its planned time from its distance; with no distance either,
  // the estimate is made for 0.
  const isSwimByDistance = planned.type === ActivityType.Swimming && planned.duration.asSeconds() === 0;
  return {
    plannedTss: planned.estimatedTss,
    plannedHours: isSwimByDistance ? estimateDurationFromSwimDistance(planned.distance ?? 0) : planned.duration,
    ...(planned.isManualComplete && {
      actualTss: planned.actualTss ?? planned.tss,
      actualHours: planned.displayDuration,
    }),
  };
}

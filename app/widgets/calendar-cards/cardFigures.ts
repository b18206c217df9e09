/*
 * Turns rides and activities into the groups of figures that a calendar card shows. The exported
 * functions pick the values that suit their kind of item and pass them through `groupsOf`, which
 * formats them in one way for all kinds. Running takes the groups of a general activity and puts
 * its distance among them. Missing values travel as null or undefined until `groupsOf` settles
 * what stands for them.
 */
import type { Duration } from '@app/core/dates/DateTime';
import { ActivityType, StressEstimateType } from '@app/core/enumerations';
import { tStr } from '@app/core/translation/tStr';
import { writeNumber } from '@app/core/translation/writeNumber';
import { formatClock } from '@app/core/units/clockTexts';
import { kilometersToMiles, roundUnits } from '@app/core/units/conversions';
import type { Activity } from '@app/data/entities/Activity';
import type { PlannedActivity } from '@app/domain/calendar/PlannedActivity';
import type { WorkoutRecord } from '@app/domain/rides/WorkoutRecord';
import { calculateKj } from '@app/domain/training-stress/estimates';
import { type DataGroupItem, getWorkoutCardDataGroups } from '../workout-card/dataGroups';

interface Figures {
  readonly displayDuration: Duration;
  readonly tss: number | null;
  readonly intensityFactor?: number | null;
  readonly kj?: number | null;
}

/**
 * An intensity factor of 0 is treated like a missing one and becomes null. Energy differs: a
 * missing value becomes 0, and others are rounded, so 512.6 gives 513.
 */
function groupsOf({ displayDuration, tss, intensityFactor, kj }: Figures): DataGroupItem[] {
  return getWorkoutCardDataGroups({
    durationFormatted: formatClock(displayDuration.asMilliseconds(), 'hh:mm:ss'),
    tss,
    intensityFactorFormatted: intensityFactor ? writeNumber(intensityFactor, 2) : null,
    kj: Math.round(kj ?? 0),
  });
}

export function getPlannedActivityDataGroups(activity: PlannedActivity, ftp: number): DataGroupItem[] {
  const { displayDuration, tss, lazyPartialWorkout: workout } = activity;
  // Other sports get duration and TSS alone, even when a workout is attached.
  if (activity.type !== ActivityType.Cycling) return groupsOf({ displayDuration, tss });
  // With `||`, a recorded 0 kJ also falls through to the estimate from the workout and the FTP.
  // Without a workout the result is undefined, which `groupsOf` turns into 0.
  const kj = activity.workoutRecord?.kj || (workout && calculateKj(workout.averageFtpPercent, ftp));
  return groupsOf({ displayDuration, tss, intensityFactor: activity.intensityFactor, kj });
}

/**
 * A ride has the fields of `Figures` under the same names, so it needs no mapping. Renaming one of
 * them there breaks this assignment or, for an optional one, may silently drop a figure.
 */
export const getWorkoutRecordDataGroups: (ride: WorkoutRecord) => DataGroupItem[] = groupsOf;

export function getActivityDataGroups(activity: Activity): DataGroupItem[] {
  return groupsOf({ displayDuration: activity.displayDuration, tss: getDisplayTss(activity) });
}

/** A run's distance follows its duration. */
export function getRunningActivityDataGroups(run: Activity, isMetric: boolean): DataGroupItem[] {
  const kilometres = run.distance ?? 0;
  // The rounded length decides whether there is a distance. A missing distance, or one so short
  // that it rounds to 0, gives null instead of "0 km".
  const length = roundUnits(isMetric ? kilometres : kilometersToMiles(kilometres), 2);
  const written = tStr({ id: '{0,number}', values: { 0: length } });
  const distance = length ? `${written} ${isMetric ? tStr('km') : tStr('miles')}` : null;
  // Index 1 puts the distance after the first group, which has to be the duration. `toSpliced`
  // returns a new array and leaves the one from `getActivityDataGroups` as it was.
  return getActivityDataGroups(run).toSpliced(1, 0, ...getWorkoutCardDataGroups({ distance }));
}

export function getDisplayTss(activity: Activity): number | null {
  // For this estimate type the activity's own TSS is final, even when it is null. For the others
  // the order is estimate, then matched plan, then null. Because of `??` an estimate of 0 counts:
  // with 50 planned, the card still shows 0.
  if (activity.stressEstimateType === StressEstimateType.Uir) return activity.tss;
  return activity.stressEstimateValue ?? activity.matchedPlannedActivity?.tss ?? null;
}

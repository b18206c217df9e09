// Works out what a rider's FTP is from the rides. The README states the rules.

import {
  ProgressionId,
  SurveyOptionKind as Answer,
  WorkoutRecordMlClassificationType as Outcome,
} from '@app/core/enumerations';
import { mapify } from '@app/core/tools/collections';
import { clamp } from '@app/core/tools/numbers';
import type { Detection, ProjectedLevel } from '@app/core/training/ftpDetection';
import { addDays, todayOf } from '../calendar/days';
import { BREAK_DAYS, returnFromBreak } from '../calendar/riddenWorkouts';
import { recordedWorkouts } from '../levels/doneWorkouts';
import { FAILURES, hasFailed, hasPassed, isAboveRider, type RideResult } from '../levels/Ledger';
import { ledgerOf, levelsOf, progressionsOf } from '../levels/updateLevels';
import { isLongBreak } from '../plans/dayRules';
import { timeOffSince } from '../plans/planEvents';
import type { ServiceRequest } from '../server/Resource';
import type { Owner } from '../store/Store';
import type { Activity } from '../tables/Activity';
import { ftpHistory } from '../tables/measurements';
import { recordingsOf, wattsOf } from '../tables/Recording';
import { memberOf, recentRides } from './availability';

const { SweetSpot, Threshold } = ProgressionId;

/** So long a ride counts. */
export const WEEKS = 6;
const EFFORT_SECONDS = 20 * 60;
const SHARE_OF_EFFORT = 0.95;
const MOST_DOWN = 0.97;
const MOST_UP = 1.1;
const DAYS_AFTER_BREAK = 14;

/** For each answer, the level of the Threshold workout after which a rider with the right FTP gives it. */
const LEVELS_AT_FTP: Partial<Record<Answer, number>> = {
  [Answer.Easy]: 2,
  [Answer.Moderate]: 4,
  [Answer.None]: 7,
  [Answer.Hard]: 7,
  [Answer.VeryHard]: 10,
  [Answer.AllOut]: 12,
  [Answer.Intensity]: 12,
};
/** By zone: how many levels easier a workout is than one of Threshold with the same level. */
const EASIER_BY: Partial<Record<ProgressionId, number>> = {
  [ProgressionId.Endurance]: 2,
  [ProgressionId.Tempo]: 2,
  [ProgressionId.SweetSpot]: 2,
  [ProgressionId.VO2Max]: -2,
  [ProgressionId.Anaerobic]: -2,
  [ProgressionId.Sprint]: -2,
};
/** A ride that shows the FTP to be this many percent too high is enough to lower it. */
const CLEARLY_TOO_HIGH = -5;
/** How far above the rider's level a workout that was not planned may lie to be within reach. */
const MOST_ABOVE = 1;

/** The rider's answer. Without one, the power tells whether the workout was too much. */
export function effortOf({ outcome, answer, wasTooHard }: RideResult): Answer {
  if (answer !== Answer.None || !wasTooHard) return answer;
  if (FAILURES.includes(outcome)) return Answer.Intensity;
  return outcome === Outcome.Struggle ? Answer.AllOut : answer;
}

/** By how many percent a ride shows the FTP to be too low, or too high if negative. */
export function errorShownBy(result: RideResult): number {
  const { workout } = result;
  const expected = LEVELS_AT_FTP[effortOf(result)];
  return expected === undefined ? 0 : workout.level - (EASIER_BY[workout.zone] ?? 0) - expected;
}

/**
 * The answers of a rider who was at the limit. After an endurance ride only the last one counts, because its length
 * alone can lead to the others.
 */
const AT_THE_LIMIT = [Answer.VeryHard, Answer.AllOut, Answer.Intensity];

export function showsLowerFtp(result: RideResult): boolean {
  const telling = result.workout.zone === ProgressionId.Endurance ? [Answer.Intensity] : AT_THE_LIMIT;
  return telling.includes(effortOf(result)) && errorShownBy(result) <= CLEARLY_TOO_HIGH;
}

/**
 * A workout far above the rider's level fails at any FTP, so it shows nothing. `level` is the rider's in the workout's
 * zone before the ride.
 */
export const isWithinReach = (workoutLevel: number, level: number, wasPlanned: boolean): boolean =>
  wasPlanned || !isAboveRider(workoutLevel, level + MOST_ABOVE);

/** Returns 0 for a rider with neither an FTP nor rides that show one. */
export function estimateFtp(request: ServiceRequest): number {
  const { Ftp: present } = memberOf(request);
  const since = present > 0 ? (ftpHistory(request).at(-1)?.updated ?? '') : '';
  const rides = recentRides(request, WEEKS)
    .filter((ride) => ride.averagePower && !ride.excludeFromKestrel && ride.dateTime > since)
    .toSorted((a, b) => a.dateTime.localeCompare(b.dateTime));
  const ftps = mapify(rides, ({ id }) => id);
  const workouts = recordedWorkouts(request, rides);
  const sustained = workouts.filter(({ workout }) => workout.zone === SweetSpot || workout.zone === Threshold);
  const best = Math.max(
    0,
    ...rides.map((ride) => SHARE_OF_EFFORT * bestEffort(request, ride)),
    ...sustained
      .filter((ride) => hasPassed(ride) && ride.answer !== Answer.AllOut)
      .map((ride) => ftps.get(ride.workoutRecordId)!.ftp * (1 + errorShownBy(ride) / 100)),
  );
  if (present <= 0) return Math.round(best);
  const latest = mapify(workouts, ({ workout }) => workout.zone);
  const mayRise = ![...latest.values()].some(hasFailed) && !isBackFromBreak(request);
  const levelBefore = (id: string) => progressionsOf(request).get(id)?.levelBeforeActivity ?? 1;
  const mayFall = workouts
    .filter(showsLowerFtp)
    .some((ride) => isWithinReach(ride.workout.level, levelBefore(ride.workoutRecordId), !!ride.plannedActivityId));
  return Math.round(clamp(best, mayFall ? present * MOST_DOWN : present, mayRise ? present * MOST_UP : present));
}

export function isBackFromBreak(request: ServiceRequest): boolean {
  const today = todayOf(request);
  const firstDay = addDays(today, -DAYS_AFTER_BREAK);
  const hasReturned = (returnFromBreak(request, BREAK_DAYS) ?? '') >= firstDay;
  return (
    hasReturned || timeOffSince(request, firstDay).some((timeOff) => timeOff.startDate <= today && isLongBreak(timeOff))
  );
}

/** `known` are levels that are newer than the stored ones. */
export function toDetection(request: ServiceRequest, ftp: number, known: readonly ProjectedLevel[] = []): Detection {
  const from = memberOf(request).Ftp;
  const ledger = ledgerOf(request);
  const now = new Date().toISOString();
  const projectedLevels = levelsOf(request)
    .all()
    .map(({ id: zone, rungmark }) => {
      const level = known.find(({ id }) => id === zone)?.value ?? rungmark;
      return { id: zone, value: ledger.atFtp({ zone, level, from, to: ftp }, now) };
    });
  return { ftp, projectedLevels };
}

/** The highest mean power over the length of the effort. */
function bestEffort(owner: Owner, { id }: Activity): number {
  const watts = (recordingsOf(owner).get(id)?.seconds ?? []).map(wattsOf);
  let [sum, best] = [0, 0];
  for (const [second, power] of watts.entries()) {
    sum += power - (watts[second - EFFORT_SECONDS] ?? 0);
    if (second + 1 >= EFFORT_SECONDS) best = Math.max(best, sum);
  }
  return best / EFFORT_SECONDS;
}

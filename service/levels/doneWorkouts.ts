// What a rider has done, for all rules of training that ask how hard workouts went.

import { SurveyOptionKind, WorkoutRecordMlClassificationType as Outcome } from '@app/core/enumerations';
import { mapify } from '@app/core/tools/collections';
import moment from 'moment-timezone';
import { zoneOf } from '../accounts/timeZones';
import { surveyOptions } from '../catalogue/surveyOptions';
import { workoutCatalogue } from '../catalogue/workouts';
import { DAY } from '../server/input';
import type { Owner } from '../store/Store';
import { activitiesOf, type Activity, isRide } from '../tables/Activity';
import {
  countedWorkoutId,
  isOnlyMarked,
  markedAtOf,
  plannedActivitiesOf,
  plannedWorkoutId,
  type PlannedActivity,
} from '../tables/PlannedActivity';
import { classificationsOf, validResponseOf } from '../tables/Survey';
import type { ScoredRide } from './Ledger';

export const ridesInOrder = (owner: Owner) =>
  activitiesOf(owner)
    .all()
    .filter(isRide)
    .toSorted((a, b) => a.dateTime.localeCompare(b.dateTime));

type RecordedRide = ScoredRide & { readonly workoutRecordId: string };

/** How each recorded ride of a rated workout went, the earliest first. */
export function recordedWorkouts(owner: Owner, rides = ridesInOrder(owner)): RecordedRide[] {
  const planned = mapify(plannedActivitiesOf(owner).all(), ({ workoutRecordId }) => workoutRecordId);
  return rides.flatMap((ride) => toScoredRide(owner, ride, planned.get(ride.id)) ?? []);
}

/**
 * The same with the workouts that the rider has only marked as done. Each counts as passed, like a matched outside ride,
 * but not before its day, nor beside a recorded ride of the same zone.
 */
export function doneWorkouts(owner: Owner, rides = ridesInOrder(owner)): ScoredRide[] {
  const recorded: readonly ScoredRide[] = recordedWorkouts(owner, rides);
  const marked = plannedActivitiesOf(owner)
    .all()
    .flatMap((planned): ScoredRide[] => {
      const workout = ratedWorkout(plannedWorkoutId(planned));
      if (!workout || !isOnlyMarked(planned)) return [];
      const start = moment.tz(planned.date.slice(0, 10), zoneOf(owner)).toISOString();
      if (Date.parse(start) > Date.now()) return [];
      const end = new Date(Date.parse(start) + DAY - 1000).toISOString();
      // When it was marked, but on its own day. What is marked later counts at the end of the day: after a new FTP, for
      // which it may have been chosen.
      const date = [start, markedAtOf(owner).get(planned.id) ?? end, end].toSorted()[1]!;
      const isOfDay = (ride: ScoredRide) => ride.date >= start && ride.date <= end;
      if (recorded.some((ride) => ride.workout.zone === workout.zone && isOfDay(ride))) return [];
      const result = { outcome: Outcome.OutsideRideAssociated, answer: SurveyOptionKind.None, keepScore: true };
      return [{ date, workoutRecordId: null, plannedActivityId: planned.id, workout, ...result }];
    });
  return [...recorded, ...marked].toSorted((a, b) => a.date.localeCompare(b.date));
}

/** Null for a test, and for a ride without targets. */
export function ratedWorkout(id: number | null): ScoredRide['workout'] | null {
  const { progressionId: zone, rungmark: level, type = 0 } = workoutCatalogue().workouts.get(id ?? 0) ?? {};
  return zone && level ? { zone, level, type } : null;
}

/** Null for tests, and for rides without a workout or without power. A matched outside ride counts as passed. */
function toScoredRide(owner: Owner, ride: Activity, planned: PlannedActivity | undefined): RecordedRide | null {
  const workout = ratedWorkout(countedWorkoutId(ride, planned));
  if (!workout || !(ride.outsideInfo || ride.averagePower)) return null;
  const verdict = classificationsOf(owner).get(ride.id);
  const response = validResponseOf(owner, ride.id);
  return {
    date: ride.dateTime,
    workoutRecordId: ride.id,
    plannedActivityId: planned?.id ?? null,
    workout,
    outcome: ride.outsideInfo ? Outcome.OutsideRideAssociated : (verdict?.type ?? Outcome.NotStarted),
    answer: (response && surveyOptions.get(response.surveyOptionId)?.kind) ?? SurveyOptionKind.None,
    wasTooHard: verdict?.wasTooHard,
    keepScore: !ride.excludeFromProgressionHistory,
  };
}

import { ProgressionId } from '@app/core/enumerations';
import { catalogue } from './catalogue';
import { CATALOGUE_UPDATED, packageWorkout, type PackagedWorkout } from './packagedWorkout';

/** The training zones, the easiest first. */
export const ZONE_NAMES = new Map([
  [ProgressionId.Endurance, 'Endurance'],
  [ProgressionId.Tempo, 'Tempo'],
  [ProgressionId.SweetSpot, 'Sweet Spot'],
  [ProgressionId.Threshold, 'Threshold'],
  [ProgressionId.VO2Max, 'VO2 Max'],
  [ProgressionId.Anaerobic, 'Anaerobic'],
  [ProgressionId.Sprint, 'Sprint'],
]);

/** The kinds of structure by which riders look for workouts, in the order of their ids from 1. New ones go to the end. */
export const profiles = [
  'Steady',
  'Long Intervals',
  'Short Intervals',
  'Over-Unders',
  'Progressive',
  'Ladder',
  'Pyramid',
  'Descending',
  'Density',
  'Microbursts',
  'Bursts',
  'Hard Starts',
  'Climbing',
  'Cadence Drills',
  'Strength',
  'Waves',
  'Sprints',
  'Endurance Sprints',
  'Race Simulation',
  'Long Rides',
  'Recovery',
  'Openers',
  'Tests',
  'First Rides',
];

export function packageCatalogue(): PackagedWorkout[] {
  return catalogue.flatMap((workout) => {
    const profileId = profiles.indexOf(workout.profile) + 1;
    if (profileId === 0) throw new Error(`${workout.name}: no profile is called ${workout.profile}`);
    return packageWorkout(workout, profileId);
  });
}

/** One row for each zone that a workout trains. */
export function ridegradesOf(workouts: readonly PackagedWorkout[], firstId: number) {
  const grades = workouts.flatMap(({ row, levels }) =>
    [...levels].map(([progressionId, value]) => ({
      workoutId: row.id,
      progressionId,
      value,
      isPrimary: progressionId === row.progressionId,
      updated: CATALOGUE_UPDATED,
    })),
  );
  return grades.map((grade, index) => ({ id: firstId + index, ...grade }));
}

import { catalogue } from './catalogue';
import { packageWorkout, type PackagedWorkout } from './packagedWorkout';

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

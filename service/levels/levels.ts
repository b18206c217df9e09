/*
 * Serves a rider's levels with their history, lets them decay on request, and grades workouts and
 * rides by zone. Both grades end in difficultyOf, which needs percentages of FTP and a level for
 * each zone: a workout supplies its targets, a ride its recorded watts. Grades are worked out at
 * each request and not stored, while a decay request replays the levels through updateLevels.
 */
import { ProgressionId } from '@app/core/enumerations';
import { levelsOf as rate, percentInZone } from '../../assets/workouts/rateCourse';
import { type CatalogueWorkout, targetsOfWorkout, workoutCatalogue } from '../catalogue/workouts';
import { DAY, integerText, textId } from '../server/input';
import { found, NO_CONTENT, type Resource } from '../server/Resource';
import { type Setting, settingsOf } from '../settings/settings';
import type { Owner } from '../store/Store';
import { storeRow, type Unstamped } from '../synchronisation/rows';
import { synchronised } from '../synchronisation/synchronised';
import { activitiesOf, type Activity } from '../tables/Activity';
import { plannedActivitiesOf, plannedWorkoutId } from '../tables/PlannedActivity';
import { recordingsOf, wattsOf } from '../tables/Recording';
import { levelHistoryOf, levelsOf, progressionsOf, updateLevels } from './updateLevels';

/**
 * How hard some seconds are in each zone that they work in; they are percentages of FTP. The primary zone is the one
 * that was meant to be trained, or else the one with the highest level.
 */
function difficultyOf(percents: readonly number[], levels: ReadonlyMap<ProgressionId, number>, meant?: number | null) {
  const hardest = [...levels].toSorted(([, a], [, b]) => b - a);
  // A meant zone wins even if the seconds never reached it; describe then reports level 1 for it.
  // With no levels at all, Endurance stands in.
  const primary = meant ?? hardest[0]?.[0] ?? ProgressionId.Endurance;
  const describe = (zone: ProgressionId) => ({
    zone,
    level: levels.get(zone) ?? 1,
    zonePercentage: percentInZone(percents, zone),
    isPrimary: zone === primary,
  });
  return {
    primary: describe(primary),
    secondary: hardest.flatMap(([zone]) => (zone === primary ? [] : describe(zone))),
  };
}

/** Null for a workout without targets. */
function workoutDifficulty(workout: CatalogueWorkout) {
  const targets = targetsOfWorkout(workout);
  const grades = workoutCatalogue()
    .ridegrades.all()
    .filter(({ workoutId }) => workoutId === workout.id);
  // Grades from the catalogue take precedence, and only a workout without them is rated by its
  // targets.
  const levels = grades.length
    ? new Map(grades.map(({ progressionId, value }) => [progressionId, value]))
    : rate(targets);
  return levels.size > 0
    ? difficultyOf(targets, levels, grades.find(({ isPrimary }) => isPrimary)?.progressionId)
    : null;
}

/** The setting that holds when the levels last decayed. */
export const LAST_DECAY = 'lastProgressionDecay';

/** The levels are not adjusted in any way, so the raw ones are the same. */
const withRaw = ({ primary, secondary }: ReturnType<typeof difficultyOf>) => ({
  primary,
  primaryRaw: primary,
  secondary,
  secondaryRaw: secondary,
});

/**
 * Without a known workout, prescribed is null and the performance takes its own hardest zone as
 * primary.
 */
export function rideLevels(owner: Owner, ride: Activity) {
  const planned = plannedActivitiesOf(owner)
    .all()
    .find(({ workoutRecordId }) => workoutRecordId === ride.id);
  // What the ride itself names comes before the workout of the plan that it is linked to.
  const workout = workoutCatalogue().workouts.get(ride.workoutId ?? plannedWorkoutId(planned) ?? 0);
  const ftp = ride.ftp > 0 ? ride.ftp : ride.originalFtp;
  const seconds = recordingsOf(owner).get(ride.id)?.seconds ?? [];
  // The FTP stored with the ride is used, so a later change of the rider's FTP does not alter the
  // grade. With an FTP of 250, 200 watts become 80.
  const percents = seconds.map((second) => (100 * wattsOf(second)) / ftp);
  const prescribed = workout && workoutDifficulty(workout);
  return {
    prescribed: prescribed ? withRaw(prescribed) : null,
    performance: withRaw(difficultyOf(percents, rate(percents), workout?.progressionId)),
  };
}

export const levelResources: readonly Resource[] = [
  synchronised('v1/cyclingrungmarks', levelsOf),
  synchronised('v1/cyclingrungmarks/history', levelHistoryOf),
  synchronised('v1/activityprogressions', progressionsOf),
  {
    path: 'v1/cyclingrungmarks/decay',
    post: (request) => {
      const now = new Date().toISOString();
      const last = settingsOf(request).get(LAST_DECAY)?.value;
      // Devices ask at each return of the rider, and levels decay by the fortnight.
      if (typeof last === 'string' && Date.parse(now) - Date.parse(last) < DAY) return NO_CONTENT;
      // The levels come before the setting. If working them out fails, no time is stored, and the
      // next request tries again instead of waiting a day.
      updateLevels(request, now);
      // Stores the same moment up to which the levels have decayed, from which the pause of a day
      // is measured.
      storeRow<Unstamped<Setting>>(settingsOf(request), { id: LAST_DECAY, value: now });
      return NO_CONTENT;
    },
  },
  {
    path: 'v1/ridegrade/workout-difficulty',
    get: ({ query }) => {
      const workout = workoutCatalogue().workouts.get(integerText(query.get('workoutId'), 'workoutId'));
      return { body: workoutDifficulty(found(workout, 'workout')) };
    },
  },
  {
    path: 'v1/ridegrade/ride-difficulty',
    get: (request) => {
      const ride = activitiesOf(request).get(textId(request.query.get('workoutRecordId'), 'workoutRecordId'));
      return { body: rideLevels(request, found(ride, 'ride')) };
    },
  },
];

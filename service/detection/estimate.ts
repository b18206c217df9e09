import { ProgressionId } from '@app/core/enumerations';
import { clamp } from '@app/core/tools/numbers';
import type { Detection, ProjectedLevel } from '@app/core/training/ftpDetection';
import type { Activity } from '../activities/Activity';
import { recordingsOf } from '../activities/Recording';
import { workoutCatalogue } from '../catalogue/workouts';
import { FAILURES, levelAfterFtpChange, PASSES } from '../levels/Ledger';
import { levelsOf } from '../levels/updateLevels';
import type { ServiceRequest } from '../server/Resource';
import type { Owner } from '../store/Store';
import { classificationsOf } from '../surveys/Survey';
import { memberOf, recentRides } from './availability';

const WEEKS = 6;
const EFFORT_SECONDS = 20 * 60;
const SHARE_OF_EFFORT = 0.95;
/** A rider whose FTP is right just passes a sustained workout of this level. */
const LEVEL_AT_FTP = 4;
const SUSTAINED_ZONES = [ProgressionId.SweetSpot, ProgressionId.Threshold];
const MOST_DOWN = 0.97;
const MOST_UP = 1.1;

/**
 * The FTP is the highest of these, over the last six weeks: 95 % of the best 20 minutes; and for each passed Sweet Spot
 * or Threshold workout, the ride's FTP plus one percent for each level above 4. It stays within −3 % and +10 % of the
 * present FTP, and falls only if such a workout was failed. It is 0 for a rider with neither an FTP nor such rides.
 */
export function estimateFtp(request: ServiceRequest): number {
  const rides = recentRides(request, WEEKS).filter((ride) => ride.averagePower && !ride.excludeFromKestrel);
  const sustained = rides.flatMap((ride) => sustainedWorkout(request, ride) ?? []);
  const best = Math.max(
    0,
    ...rides.map((ride) => SHARE_OF_EFFORT * bestEffort(request, ride)),
    ...sustained
      .filter(({ outcome }) => PASSES.includes(outcome))
      .map(({ ftp, level }) => ftp * (1 + (level - LEVEL_AT_FTP) / 100)),
  );
  const present = memberOf(request).Ftp;
  if (present <= 0) return Math.round(best);
  const mayFall = sustained.some(({ outcome }) => FAILURES.includes(outcome));
  return Math.round(clamp(best, mayFall ? present * MOST_DOWN : present, present * MOST_UP));
}

/** `known` are levels that are newer than the stored ones. */
export function toDetection(request: ServiceRequest, ftp: number, known: readonly ProjectedLevel[] = []): Detection {
  const present = memberOf(request).Ftp;
  const projectedLevels = levelsOf(request)
    .all()
    .map(({ id, rungmark }) => {
      const level = known.find((each) => each.id === id)?.value ?? rungmark;
      return { id, value: levelAfterFtpChange(level, present, ftp) };
    });
  return { ftp, projectedLevels };
}

function sustainedWorkout(owner: Owner, { id, workoutId, ftp }: Activity) {
  const workout = workoutCatalogue().workouts.get(workoutId ?? 0);
  const outcome = classificationsOf(owner).get(id)?.type;
  if (!workout?.rungmark || !SUSTAINED_ZONES.some((zone) => zone === workout.progressionId)) return null;
  return outcome === undefined ? null : { ftp, level: workout.rungmark, outcome };
}

/** The highest mean power over the length of the effort. A second without a reading counts as no power. */
function bestEffort(owner: Owner, { id }: Activity): number {
  const watts = (recordingsOf(owner).get(id)?.seconds ?? []).map(([, power]) => power ?? 0);
  let [sum, best] = [0, 0];
  for (const [second, power] of watts.entries()) {
    sum += power - (watts[second - EFFORT_SECONDS] ?? 0);
    if (second + 1 >= EFFORT_SECONDS) best = Math.max(best, sum);
  }
  return best / EFFORT_SECONDS;
}

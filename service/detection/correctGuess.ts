// Corrects an FTP that the rider has guessed. The README states the rules.

import { ProgressionId, SurveyOptionKind as Answer } from '@app/core/enumerations';
import type { RideResult } from '../levels/Ledger';
import { ridesInOrder, scoredRides } from '../levels/updateLevels';
import { DAY } from '../server/input';
import type { ServiceRequest } from '../server/Resource';
import { settingsOf } from '../settings/settings';
import type { Activity } from '../tables/Activity';
import { ftpHistory, isFtpGuess } from '../tables/measurements';
import { LAST_ANSWER } from './availability';
import { showsLowerFtp } from './estimate';

// So many hard workouts in a row show that a guess is wrong, but not by how much.
const EASY = { workouts: 4, step: 0.15 };
const TOO_HARD = { workouts: 2, step: -0.12 };

export interface LatestRide extends RideResult {
  readonly workoutId: number | null;
}

/** The hard workouts since the FTP was last changed, or kept by the rider. The latest may not have arrived yet. */
function hardWorkouts(request: ServiceRequest, since: string, latest: LatestRide | null): readonly RideResult[] {
  const isLatest = ({ workoutId, dateTime }: Activity) =>
    workoutId === latest?.workoutId && Date.parse(dateTime) > Date.now() - DAY / 2;
  const arrived = ridesInOrder(request).filter(
    (ride) => ride.dateTime > since && !ride.excludeFromKestrel && !isLatest(ride),
  );
  const workouts = [...scoredRides(request, arrived), ...(latest ? [latest] : [])];
  return workouts.filter(({ workout }) => workout.zone !== ProgressionId.Endurance);
}

/** The FTP to try in place of a guess, or null. */
export function correctGuess(request: ServiceRequest, latest: LatestRide | null = null): number | null {
  const [present, former] = ftpHistory(request).slice(-2).toReversed();
  if (!present || !isFtpGuess(request)) return null;
  const answered = settingsOf(request).get(LAST_ANSWER)?.updated ?? '';
  const hard = hardWorkouts(request, answered > present.updated ? answered : present.updated, latest);
  const areLast = (count: number, shows: (ride: RideResult) => boolean) =>
    hard.length >= count && hard.slice(-count).every(shows);
  const move = (step: number) => Math.round(present.value * (1 + step));
  if (areLast(EASY.workouts, ({ answer }) => answer === Answer.Easy)) return move(EASY.step);
  // Some riders find everything easy, and need no second proof that a step up was wrong.
  const hasRisen = !!former && former.value < present.value;
  return areLast(hasRisen ? 1 : TOO_HARD.workouts, showsLowerFtp) ? move(TOO_HARD.step) : null;
}

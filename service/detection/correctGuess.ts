// Corrects an FTP that the rider has guessed. The README states the rules.

import { ProgressionId, SurveyOptionKind as Answer } from '@app/core/enumerations';
import { recordedWorkouts, ridesInOrder } from '../levels/doneWorkouts';
import type { RideResult } from '../levels/Ledger';
import { DAY } from '../server/input';
import type { ServiceRequest } from '../server/Resource';
import { settingsOf } from '../settings/settings';
import type { Activity } from '../tables/Activity';
import { ftpHistory, isFtpGuess } from '../tables/measurements';
import { LAST_ANSWER } from './availability';
import { showsLowerFtp } from './estimate';

/** So many hard workouts in a row show that a guess is wrong, but not by how much. */
const CORRECTIONS = [
  { workouts: 4, shows: ({ answer }: RideResult) => answer === Answer.Easy, step: 0.2 },
  { workouts: 2, shows: showsLowerFtp, step: -0.13 },
];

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
  const workouts = [...recordedWorkouts(request, arrived), ...(latest ? [latest] : [])];
  return workouts.filter(({ workout }) => workout.zone !== ProgressionId.Endurance);
}

/** The FTP to try in place of a guess, or null. */
export function correctGuess(request: ServiceRequest, latest: LatestRide | null = null): number | null {
  const [present, former] = ftpHistory(request).slice(-2).toReversed();
  if (!present || !isFtpGuess(request)) return null;
  const answered = settingsOf(request).get(LAST_ANSWER)?.updated ?? '';
  const hard = hardWorkouts(request, answered > present.updated ? answered : present.updated, latest);
  // After a step up, one workout less will do for the next, and for taking it back: some riders find everything easy.
  const saved = former && former.value < present.value ? 1 : 0;
  const found = CORRECTIONS.find(
    ({ workouts, shows }) => hard.length >= workouts - saved && hard.slice(saved - workouts).every(shows),
  );
  return found ? Math.round(present.value * (1 + found.step)) : null;
}

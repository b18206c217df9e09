// Corrects an FTP that the rider has guessed. The README states the rules.

import { ProgressionId, SurveyOptionKind as Answer } from '@app/core/enumerations';
import { mean } from '@app/core/tools/numbers';
import { recordedWorkouts, ridesInOrder } from '../levels/doneWorkouts';
import type { RideResult } from '../levels/Ledger';
import { DAY } from '../server/input';
import type { ServiceRequest } from '../server/Resource';
import type { Activity } from '../tables/Activity';
import { ftpHistory, isEntered, isFtpGuess } from '../tables/measurements';
import { lastAnswer } from './availability';
import { showsLowerFtp } from './estimate';

// So many hard workouts in a row show that a guess is wrong, but not by how much.
const EASY_WORKOUTS = 4;
const STEP_UP = 0.2;
const TOO_HARD_WORKOUTS = 2;
const STEP_DOWN = 0.13;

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
  const [present, before = present] = ftpHistory(request).slice(-2).toReversed();
  if (!present || !before || !isFtpGuess(request)) return null;
  const former = isEntered(present.source) ? present : before;
  const answered = lastAnswer(request) ?? '';
  const hard = hardWorkouts(request, answered > present.updated ? answered : present.updated, latest);
  // After a step up, one workout less will do for the next, and for taking it back: some riders find everything easy.
  const [hasRisen, hasFallen] = [present.value > former.value, present.value < former.value];
  const areLast = (workouts: number, shows: (ride: RideResult) => boolean) => {
    const needed = hasRisen ? workouts - 1 : workouts;
    return hard.length >= needed && hard.slice(-needed).every(shows);
  };
  if (areLast(EASY_WORKOUTS, ({ answer }) => answer === Answer.Easy)) {
    // What was too hard is not tried again.
    return Math.round(hasFallen ? mean([present.value, former.value]) : present.value * (1 + STEP_UP));
  }
  return areLast(TOO_HARD_WORKOUTS, showsLowerFtp) ? Math.round(present.value * (1 - STEP_DOWN)) : null;
}

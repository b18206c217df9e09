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
import { errorShownBy, showsLowerFtp } from './estimate';

// So many workouts in a row show that a guess is wrong, but not by how much.
const TOO_EASY_WORKOUTS = 3;
const STEP_UP = 0.2;
const TOO_HARD_WORKOUTS = 2;
const STEP_DOWN = 0.13;

interface LatestRide extends RideResult {
  readonly workoutId: number | null;
}

/** The workouts since the FTP was last changed, or kept by the rider. The latest may not have arrived yet. */
function workoutsSince(request: ServiceRequest, since: string, latest: LatestRide | null): readonly RideResult[] {
  const isLatest = ({ workoutId, dateTime }: Activity) =>
    workoutId === latest?.workoutId && Date.parse(dateTime) > Date.now() - DAY / 2;
  const arrived = ridesInOrder(request).filter(
    (ride) => ride.dateTime > since && !ride.excludeFromKestrel && !isLatest(ride),
  );
  return [...recordedWorkouts(request, arrived), ...(latest ? [latest] : [])];
}

const EASY_ZONES = [ProgressionId.Endurance, ProgressionId.Tempo];
const isEasy = ({ answer }: RideResult) => answer === Answer.Easy;
/** Many workouts are easy for everybody whose FTP is right, and show nothing. */
const isTelling = (ride: RideResult) =>
  !isEasy(ride) || (!EASY_ZONES.includes(ride.workout.zone) && errorShownBy(ride) > 0);

/** The FTP to try in place of a guess, or null. */
export function correctGuess(request: ServiceRequest, latest: LatestRide | null = null): number | null {
  const [present, before = present] = ftpHistory(request).slice(-2).toReversed();
  if (!present || !before || !isFtpGuess(request)) return null;
  const former = isEntered(present.source) ? present : before;
  const answered = lastAnswer(request) ?? '';
  const since = answered > present.updated ? answered : present.updated;
  const hard = workoutsSince(request, since, latest).filter(({ workout }) => workout.zone !== ProgressionId.Endurance);
  // Some riders find everything easy, so one workout is enough to take a step up back.
  const tooHard = present.value > former.value ? TOO_HARD_WORKOUTS - 1 : TOO_HARD_WORKOUTS;
  let [hardInRow, easyInRow, direction] = [0, 0, 0];
  for (const ride of hard) {
    const [isTooHard, isTooEasy] = [showsLowerFtp(ride), isEasy(ride) && isTelling(ride)];
    hardInRow = isTooHard ? hardInRow + 1 : 0;
    if (isTelling(ride)) easyInRow = isTooEasy ? easyInRow + 1 : 0;
    // An offer stands until the rider has answered it, or a workout has shown the opposite.
    if (isTooHard) direction = hardInRow >= tooHard ? -1 : Math.min(direction, 0);
    if (isTooEasy) direction = easyInRow >= TOO_EASY_WORKOUTS ? 1 : Math.max(direction, 0);
  }
  if (direction === 0) return null;
  if (direction < 0) return Math.round(present.value * (1 - STEP_DOWN));
  // What was too hard is not tried again.
  const isBelow = present.value < former.value;
  return Math.round(isBelow ? mean([present.value, former.value]) : present.value * (1 + STEP_UP));
}

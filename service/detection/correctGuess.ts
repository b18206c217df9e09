// Corrects an FTP that the rider has guessed. The README states the rules.

import { ProgressionId, SurveyOptionKind as Answer } from '@app/core/enumerations';
import { recordedWorkouts, ridesInOrder } from '../levels/doneWorkouts';
import type { RideResult } from '../levels/Ledger';
import { DAY } from '../server/input';
import type { ServiceRequest } from '../server/Resource';
import type { Activity } from '../tables/Activity';
import { isFtpGuess } from '../tables/ftpGuess';
import { ftpHistory, isEntered } from '../tables/measurements';
import { lastAnswer } from './availability';
import { effortOf, errorShownBy, showsLowerFtp } from './estimate';

// So many workouts in a row show that a guess is wrong, but not by how much.
const TOO_EASY_WORKOUTS = 3;
const TOO_HARD_WORKOUTS = 2;
/** It is the same in both directions, so a step that was wrong is taken back exactly. */
const STEP = 1.15;
/** One of the first workouts after a step up is enough to take it back: some riders find everything easy. */
const WORKOUTS_ON_TRIAL = 3;

interface LatestRide extends RideResult {
  readonly workoutId: number | null;
}

/** The workouts since the FTP was last changed. The latest may not have arrived yet. */
function workoutsSince(request: ServiceRequest, since: string, latest: LatestRide | null) {
  const isLatest = ({ workoutId, dateTime }: Activity) =>
    workoutId === latest?.workoutId && Date.parse(dateTime) > Date.now() - DAY / 2;
  const arrived = ridesInOrder(request).filter(
    (ride) => ride.dateTime > since && !ride.excludeFromKestrel && !isLatest(ride),
  );
  return [...recordedWorkouts(request, arrived), ...(latest ? [{ ...latest, date: new Date().toISOString() }] : [])];
}

const { Easy, Moderate, Hard, VeryHard, AllOut, Intensity } = Answer;
/** Riders who had no time, or were ill, do not say how hard the workout was. */
const EFFORTS = [Easy, Moderate, Hard, VeryHard, AllOut, Intensity];

const isTelling = (ride: RideResult) =>
  EFFORTS.includes(effortOf(ride)) && (ride.workout.zone !== ProgressionId.Endurance || showsLowerFtp(ride));

/** Many workouts are easy for everybody whose FTP is right, and do not show this. */
const showsHigherFtp = (ride: RideResult) =>
  ride.answer === Easy && ride.workout.zone !== ProgressionId.Tempo && errorShownBy(ride) > 0;

/** The FTP to try in place of a guess, or null. */
export function correctGuess(request: ServiceRequest, latest: LatestRide | null = null): number | null {
  const [present, before] = ftpHistory(request).slice(-2).toReversed();
  if (!present || !isFtpGuess(request)) return null;
  const isStepUp = !!before && !isEntered(present.source) && present.value > before.value;
  const answered = lastAnswer(request) ?? '';
  let [tooEasyInRow, tooHardInRow, direction] = [0, 0, 0];
  for (const [position, ride] of workoutsSince(request, present.updated, latest).filter(isTelling).entries()) {
    // Workouts before the rider's latest answer count for the length of the trial only.
    if (ride.date <= answered) continue;
    const [isTooEasy, isTooHard] = [showsHigherFtp(ride), showsLowerFtp(ride)];
    if (isTooEasy) tooEasyInRow++;
    // What is easy for everybody does not end the row.
    else if (ride.answer !== Easy) tooEasyInRow = 0;
    tooHardInRow = isTooHard ? tooHardInRow + 1 : 0;
    const enoughTooHard = isStepUp && position < WORKOUTS_ON_TRIAL ? 1 : TOO_HARD_WORKOUTS;
    // An offer stands until the rider has answered it, or a workout has shown the opposite.
    if (isTooEasy) direction = tooEasyInRow >= TOO_EASY_WORKOUTS ? 1 : Math.max(direction, 0);
    if (isTooHard) direction = tooHardInRow >= enoughTooHard ? -1 : Math.min(direction, 0);
  }
  if (direction < 0 && isStepUp) return before.value;
  return direction === 0 ? null : Math.round(present.value * STEP ** direction);
}

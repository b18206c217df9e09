// Offers a ramp test when training has been easy for weeks, or after weeks without a ride. The README states the rule.

import {
  CustomPlanExperienceLevel,
  OpenType,
  ProgressionId,
  RacePriority,
  SurveyOptionKind as Answer,
} from '@app/core/enumerations';
import { isTestId, RAMP_TEST_ID } from '@app/core/training/workoutIds';
import { addDays, type Rider, todayOf } from '../../calendar/days';
import { BREAK_DAYS, LONG_BREAK_DAYS, returnFromBreak } from '../../calendar/riddenWorkouts';
import { workoutCatalogue } from '../../catalogue/workouts';
import { recordedWorkouts } from '../../levels/doneWorkouts';
import { activitiesOf } from '../../tables/Activity';
import { knownSince } from '../../tables/arrivals';
import { isFtpGuess } from '../../tables/ftpGuess';
import { ftpHistory } from '../../tables/measurements';
import { isDone, plannedActivitiesOf, planWorkout } from '../../tables/PlannedActivity';
import { workoutsAcceptedSince } from '../adaptationHistory';
import type { CustomPlan } from '../CustomPlan';
import { DAYS_BETWEEN_TESTS, isRide, mayTestOn } from '../draftPlan';
import type { Proposal } from '../layOut';
import { racesOnCalendar } from '../planEvents';
import type { PlanInput } from '../planInput';
import { isForTheRoad, type OpenSession } from './moveRides';

/** Two a week, but for one week of recovery. */
const LEAST_RIDES = 6;
/** The share by which an FTP must have changed for the rides before to show nothing. Detections find smaller steps. */
const NEW_FTP = 0.05;

interface Decisions {
  /** When news begins. */
  readonly since: string;
  /** When the rider last skipped an adaptation, or an empty text. */
  readonly skippedAt: string;
}

/** The proposal that the next hard workout becomes a test, or one that changes nothing. */
export function offerTest(
  rider: Rider,
  { input }: CustomPlan,
  open: readonly OpenSession[],
  { since, skippedAt }: Decisions,
): Proposal {
  const nothing = { saved: [], deleted: [] };
  const today = todayOf(rider);
  const isBack = isBackFromLongBreak(rider, open);
  const days = isBack ? BREAK_DAYS : DAYS_BETWEEN_TESTS;
  const [firstDay, lastDay] = [addDays(today, -days), addDays(today, days)];
  if (skippedAt >= firstDay || !(isBack || wasEasySince(rider, input, firstDay, since))) return nothing;

  const isTest = ({ workoutId }: { readonly workoutId: number | null }) => isTestId(workoutId);
  const planned = plannedActivitiesOf(rider)
    .all()
    .filter((each) => isTest(each) && each.date >= firstDay && each.date <= lastDay);
  const ridden = activitiesOf(rider)
    .all()
    .filter((each) => isTest(each) && each.dateTime >= addDays(today, -DAYS_BETWEEN_TESTS));
  // Whoever comes back still needs a test that was missed.
  const isMissed = isBack && planned.length > 0 && planned.every((each) => each.date < today && !isDone(each));
  const hasAccepted = workoutsAcceptedSince(rider, firstDay).some(isTestId);
  if (ridden.length > 0 || (!isMissed && (planned.length > 0 || hasAccepted))) return nothing;

  const next = open
    .filter(({ session, stored }) => isRide(session) && session.isHard && stored.date >= today)
    // Whoever has been training is told a day ahead.
    .filter(({ stored }) => isBack || stored.date > today)
    .toSorted((a, b) => a.stored.date.localeCompare(b.stored.date))[0];
  if (next?.session.week.kind !== 'load' || next.stored.openType !== OpenType.None) return nothing;
  const aRaces = racesOnCalendar(rider).filter(({ racePriority }) => racePriority === RacePriority.A);
  if (!mayTestOn(next.stored.date, aRaces)) return nothing;
  const test = workoutCatalogue().workouts.get(RAMP_TEST_ID)!;
  return { saved: [{ ...next.stored, ...planWorkout(test) }], deleted: [] };
}

/** Whether the FTP is that of before a long break, which has hardly ended or goes on. */
function isBackFromLongBreak(rider: Rider, open: readonly OpenSession[]): boolean {
  const today = todayOf(rider);
  const back = returnFromBreak(rider, LONG_BREAK_DAYS);
  if (!back || back < addDays(today, -DAYS_BETWEEN_TESTS)) return false;
  const during = addDays(back, -LONG_BREAK_DAYS);
  const missed = open.filter(({ stored }) => stored.date >= during && stored.date < back);
  const mayHaveRidden = missed.length > 0 && missed.every(({ stored }) => isForTheRoad(stored));
  return !mayHaveRidden && !hasNewFtpSince(rider, during);
}

function hasNewFtpSince(rider: Rider, day: string): boolean {
  const ftps = ftpHistory(rider);
  return ftps
    .slice(1)
    .some(({ value, updated }, before) => updated >= day && Math.abs(value / ftps[before]!.value - 1) >= NEW_FTP);
}

/** Whether weeks of easy workouts have shown that the FTP may be too low. */
function wasEasySince(rider: Rider, input: PlanInput, firstDay: string, since: string): boolean {
  // Nobody is asked about experience for an ad hoc plan.
  const isBeginner = input.adHocPlanId === null && input.experienceLevel === Number(CustomPlanExperienceLevel.Low);
  const isGuess = isFtpGuess(rider);
  // After a new FTP, the rides at the old one show nothing. A guess that was corrected can still be far off.
  if (input.startDate > firstDay || !(isGuess || (isBeginner && !hasNewFtpSince(rider, firstDay)))) return false;

  const hard = recordedWorkouts(rider).filter(
    ({ date, workout, keepScore }) => keepScore && date >= firstDay && workout.zone !== ProgressionId.Endurance,
  );
  // Only the rider knows how a workout felt. A guess is tested too if nobody has told.
  const telling = isGuess ? hard.filter(({ answer }) => answer !== Answer.None) : hard;
  const mild = isGuess ? [Answer.Easy, Answer.Moderate] : [Answer.Easy];
  const wereEasy = telling.every(({ answer }) => mild.includes(answer));
  const last = hard.at(-1);
  const isNews = !!last && knownSince(rider, last.workoutRecordId, last.date) > since;
  return hard.length >= LEAST_RIDES && wereEasy && isNews;
}

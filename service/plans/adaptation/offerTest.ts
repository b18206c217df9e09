// Offers a ramp test when training has been easy for weeks. The README states the rule.

import {
  CustomPlanExperienceLevel,
  OpenType,
  ProgressionId,
  RacePriority,
  SurveyOptionKind as Answer,
} from '@app/core/enumerations';
import { isTestId, RAMP_TEST_ID } from '@app/core/training/workoutIds';
import { addDays, type Rider, todayOf } from '../../calendar/days';
import { workoutCatalogue } from '../../catalogue/workouts';
import { recordedWorkouts } from '../../levels/doneWorkouts';
import { hasPassed } from '../../levels/Ledger';
import { activitiesOf } from '../../tables/Activity';
import { isFtpGuess } from '../../tables/ftpGuess';
import { ftpHistory } from '../../tables/measurements';
import { plannedActivitiesOf, planWorkout } from '../../tables/PlannedActivity';
import { workoutsAcceptedSince } from '../adaptationHistory';
import type { CustomPlan } from '../CustomPlan';
import { DAYS_BETWEEN_TESTS, isRide, mayTestOn } from '../draftPlan';
import type { Proposal } from '../layOut';
import { racesOnCalendar } from '../planEvents';
import type { OpenSession } from './moveRides';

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
  // Nobody is asked about experience for an ad hoc plan.
  const isBeginner = input.adHocPlanId === null && input.experienceLevel === Number(CustomPlanExperienceLevel.Low);
  const isGuess = isFtpGuess(rider);
  if (!isBeginner && !isGuess) return nothing;
  const today = todayOf(rider);
  const firstDay = addDays(today, -DAYS_BETWEEN_TESTS);
  // After a new FTP, the rides at the old one show nothing. A guess that was corrected can still be far off.
  const ftps = ftpHistory(rider);
  const hasNewFtp = ftps
    .slice(1)
    .some(({ value, updated }, before) => updated >= firstDay && Math.abs(value / ftps[before]!.value - 1) >= NEW_FTP);
  if (skippedAt >= firstDay || (hasNewFtp && !isGuess)) return nothing;
  const hard = recordedWorkouts(rider).filter(
    ({ date, workout, keepScore }) => keepScore && date >= firstDay && workout.zone !== ProgressionId.Endurance,
  );
  const easy = hard.filter(({ answer }) => answer === Answer.Easy);
  const wereEasy =
    easy.length >= (isGuess ? hard.length / 2 : hard.length) &&
    hard.every((ride) => hasPassed(ride) && ride.answer <= Answer.Moderate);
  if (input.startDate > firstDay || hard.length < LEAST_RIDES || !wereEasy || hard.at(-1)!.date <= since)
    return nothing;

  const lastDay = addDays(today, DAYS_BETWEEN_TESTS);
  const ridden = activitiesOf(rider).all();
  const planned = plannedActivitiesOf(rider).all();
  const lately = [
    ...ridden.filter(({ dateTime }) => dateTime >= firstDay),
    ...planned.filter(({ date }) => date >= firstDay && date <= lastDay),
  ].map(({ workoutId }) => workoutId);
  if ([...lately, ...workoutsAcceptedSince(rider, firstDay)].some(isTestId)) return nothing;

  const next = open
    .filter(({ session, stored }) => isRide(session) && session.isHard && stored.date > today)
    .toSorted((a, b) => a.stored.date.localeCompare(b.stored.date))[0];
  if (next?.session.week.kind !== 'load' || next.stored.openType !== OpenType.None) return nothing;
  const aRaces = racesOnCalendar(rider).filter(({ racePriority }) => racePriority === RacePriority.A);
  if (!mayTestOn(next.stored.date, aRaces)) return nothing;
  const test = workoutCatalogue().workouts.get(RAMP_TEST_ID)!;
  return { saved: [{ ...next.stored, ...planWorkout(test) }], deleted: [] };
}

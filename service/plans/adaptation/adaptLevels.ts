// Moves the coming workouts of a zone up or down. The README states the rules.

import {
  type ProgressionId,
  SurveyOptionKind as Answer,
  WorkoutRecordMlClassificationType as Outcome,
} from '@app/core/enumerations';
import { preciseRound } from '@app/core/tools/numbers';
import { PROGRESSION_ORDER } from '@app/core/training/levels';
import { type Rider, todayOf } from '../../calendar/days';
import { isDone, plannedActivitiesOf, type PlannedActivity } from '../../calendar/PlannedActivity';
import { workoutCatalogue } from '../../catalogue/workouts';
import { FAILURES, type ScoredRide } from '../../levels/Ledger';
import { levelsOf, scoredRides } from '../../levels/updateLevels';
import { surveyResponsesOf } from '../../surveys/Survey';
import { REASONS } from '../../surveys/surveyOptions';
import type { Unstamped } from '../../synchronisation/rows';
import { basisOf } from '../basis';
import { proposeChanges } from '../changePlan';
import type { CustomPlan } from '../CustomPlan';
import { draftPlan, isRide, type Session } from '../draftPlan';
import { idIn } from '../planRows';

const LEAST_SHIFT = 0.25;
/** The catalogue has gaps between its levels, so less or more than the shift may lead to the workout that is wanted. */
const SHARES_OF_SHIFT = [0.5, 1, 2];
const STEP_AFTER_FAILURE = -1;
/** Workouts below this level are too short to train with. */
const LEAST_AFTER_FAILURE = 1.5;
const STEP_AFTER_EASY_RIDE = 1;
/** How far from the rider's level the next workout may lie, and where it is put when it does not. */
const PRODUCTIVE = { below: 0.5, above: 1, step: 0.4 };

/** A session of a plan that is still on the calendar and not done. */
export interface OpenSession {
  readonly session: Session;
  readonly stored: PlannedActivity;
}

export function openSessionsOf(rider: Rider, plan: CustomPlan): OpenSession[] {
  return draftPlan(plan).sessions.flatMap((session) => {
    const stored = plannedActivitiesOf(rider).get(idIn(plan, session.key));
    return stored && !isDone(stored) ? { session, stored } : [];
  });
}

interface News {
  /** The instant after which rides and changes of level count. */
  readonly since: string;
  readonly missed: readonly Unstamped<PlannedActivity>[];
}

/** The plan with the levels of its basis corrected, the zones in which they were, and the workouts that change. */
export function adaptLevels(rider: Rider, plan: CustomPlan, open: readonly OpenSession[], { since, missed }: News) {
  const { workouts } = workoutCatalogue();
  const today = todayOf(rider);
  const coming = open.flatMap(({ session, stored }) => {
    const isAhead = stored.date >= today && !missed.includes(stored) && (stored.workoutId ?? stored.originalWorkoutId);
    return isAhead && isRide(session) && session.isHard && session.week.kind === 'load' ? session : [];
  });
  const isNews = ({ date, workoutRecordId }: ScoredRide) =>
    date > since || (surveyResponsesOf(rider).get(workoutRecordId)?.updated ?? '') > since;
  const rides = scoredRides(rider).filter(({ keepScore }) => keepScore);
  const present = basisOf(rider, plan.input).levels;

  const wantedIn = (zone: ProgressionId, planned: number): number => {
    const level = present[zone] ?? 1;
    const ride = rides.findLast(({ workout }) => workout.zone === zone);
    const firstMissed = missed
      .filter(({ date }) => !ride || date > ride.date)
      .map(({ workoutId }) => workouts.get(workoutId ?? 0))
      .find((workout) => workout?.progressionId === zone);
    const judged = ride && isNews(ride) ? afterRide(ride, level, planned) : undefined;
    const hasMoved = (levelsOf(rider).get(zone)?.changed ?? '') > since;
    const isOff = planned > level + PRODUCTIVE.above || planned < level - PRODUCTIVE.below;
    const wanted = judged ?? (hasMoved && isOff ? level + PRODUCTIVE.step : planned);
    return Math.min(wanted, firstMissed?.rungmark ?? Infinity);
  };

  const levels = { ...plan.basis.levels };
  const shifts = new Map<ProgressionId, number>();
  for (const zone of PROGRESSION_ORDER) {
    const next = coming.find(({ workout }) => workout.progressionId === zone);
    const planned = next?.workout.rungmark;
    const shift = planned ? wantedIn(zone, planned) - planned : 0;
    if (!planned || Math.abs(shift) < LEAST_SHIFT) continue;
    const tries = SHARES_OF_SHIFT.map((share) => {
      const level = preciseRound((levels[zone] ?? 1) + share * shift, 1);
      const { sessions } = draftPlan({ ...plan, basis: { ...plan.basis, levels: { ...levels, [zone]: level } } });
      const reached = sessions.filter(isRide).find(({ key }) => key === next.key)?.workout.rungmark ?? planned;
      return { level, miss: reached === planned ? Infinity : Math.abs(planned + shift - reached) };
    });
    levels[zone] = tries.reduce((best, each) => (each.miss < best.miss ? each : best)).level;
    shifts.set(zone, shift);
  }

  // The planner also balances each week's stress, so it may swap workouts that the news says nothing about.
  const followsShift = ({ id, workoutId }: Unstamped<PlannedActivity>) => {
    const stored = open.find((each) => each.stored.id === id)?.stored;
    const [from, to] = [workouts.get(stored?.workoutId ?? 0), workouts.get(workoutId ?? 0)];
    if (!from?.rungmark || !to?.rungmark || !to.progressionId || to.progressionId !== from.progressionId) return false;
    return (to.rungmark - from.rungmark) * (shifts.get(to.progressionId) ?? 0) > 0;
  };
  const adapted = { ...plan, basis: { ...plan.basis, levels } };
  const saved = shifts.size > 0 ? proposeChanges(rider, plan, adapted).saved.filter(followsShift) : [];
  return saved.length > 0 ? { plan: adapted, zones: [...shifts.keys()], saved } : { plan, zones: [], saved };
}

/** The level that the next workout should have after this ride. Undefined when the ride went as it was meant to. */
function afterRide({ workout, outcome, answer }: ScoredRide, level: number, planned: number): number | undefined {
  const base = Math.max(workout.level, level);
  const hasReason = REASONS.some((reason) => reason === answer);
  const wasTooMuch = hasReason ? [Answer.Intensity, Answer.Fatigue].includes(answer) : FAILURES.includes(outcome);
  if (wasTooMuch) return Math.min(planned, Math.max(LEAST_AFTER_FAILURE, base + STEP_AFTER_FAILURE));
  if (hasReason || answer === Answer.AllOut || [Outcome.Struggle, Outcome.CutShort].includes(outcome))
    return Math.min(planned, base);
  const wasEasy = answer === Answer.Easy || (outcome === Outcome.SuperPass && answer !== Answer.VeryHard);
  const wasNearLevel = workout.level >= level - PRODUCTIVE.below;
  return wasEasy && wasNearLevel ? Math.max(planned, base + STEP_AFTER_EASY_RIDE) : undefined;
}

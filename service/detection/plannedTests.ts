import { FtpEvaluationMode, ProgressionId } from '@app/core/enumerations';
import type { ReplacementProposals } from '@app/core/training/ftpDetection';
import { isTestId } from '@app/core/training/workoutIds';
import { todayOf } from '../calendar/days';
import { changePlan, joinChanges, type PlanChanges } from '../plans/changePlan';
import { currentPlans, withInput } from '../plans/CustomPlan';
import { proposeChanges } from '../plans/proposeChanges';
import type { ServiceRequest } from '../server/Resource';
import { isFtpGuess } from '../tables/ftpGuess';
import { isDone, plannedActivitiesOf, type PlannedActivity, planWorkout } from '../tables/PlannedActivity';
import { rankWorkouts } from '../workouts/rankWorkouts';

/** The tests from today on that have not been done, in the order of their days. */
function openTests(request: ServiceRequest): PlannedActivity[] {
  const today = todayOf(request);
  return plannedActivitiesOf(request)
    .all()
    .filter((activity) => isTestId(activity.workoutId) && activity.date >= today && !isDone(activity))
    .toSorted((a, b) => a.date.localeCompare(b.date));
}

/** An hour of sustained work takes the place of a test. */
const replacementOf = (request: ServiceRequest) =>
  rankWorkouts(request, [ProgressionId.SweetSpot, ProgressionId.Threshold], 60)[0]!;

/**
 * `activityId` names the test from which the rider started the detection. The others stay while the FTP is a guess,
 * because a test is the quickest way to find it.
 */
export function proposeReplacements(request: ServiceRequest, activityId: string | null): ReplacementProposals {
  const workoutId = replacementOf(request).id;
  const proposals = openTests(request).map(({ id }) => ({ activityId: id, workoutId }));
  const replacement = proposals.find((each) => each.activityId === activityId) ?? null;
  return { replacement, further: isFtpGuess(request) ? [] : proposals.filter((each) => each !== replacement) };
}

/**
 * Sets every current plan to detection or to ramp tests, so that its later drafts agree. The plan's own mode does not
 * tell what stands on the calendar, because a detection replaces tests without changing it. A test that the rider has
 * planned by hand stays.
 */
export function switchDetection(request: ServiceRequest, isAutomatic: boolean): PlanChanges {
  const tests = openTests(request);
  const replacement = planWorkout(replacementOf(request));
  const changes = currentPlans(request).map((plan) => {
    const automatic = withInput(plan, { ftpEvaluationMode: FtpEvaluationMode.Automatic });
    const testing = withInput(plan, { ftpEvaluationMode: FtpEvaluationMode.Testing });
    if (!isAutomatic)
      return changePlan(request, plan, testing, {
        changes: proposeChanges(request, automatic, testing),
      });
    const places = new Set(proposeChanges(request, testing, automatic).saved.map(({ id }) => id));
    const saved = tests.filter(({ id }) => places.has(id)).map((test) => ({ ...test, ...replacement }));
    return changePlan(request, plan, automatic, { changes: { saved, deleted: [] } });
  });
  return joinChanges(...changes);
}

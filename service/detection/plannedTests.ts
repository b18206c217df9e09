import { ProgressionId } from '@app/core/enumerations';
import type { ReplacementProposals } from '@app/core/training/ftpDetection';
import { isTestId } from '@app/core/training/workoutIds';
import { savePlannedActivity } from '../calendar/changes';
import { todayOf } from '../calendar/days';
import { planWorkout } from '../calendar/plannedActivities';
import { isDone, plannedActivitiesOf, type PlannedActivity } from '../calendar/PlannedActivity';
import { workoutCatalogue } from '../catalogue/workouts';
import type { ServiceRequest } from '../server/Resource';
import { memberTable } from '../store/Store';
import { rankWorkouts } from '../workouts/rankWorkouts';

/** By planned activity: the test that automatic detection took away, and the workout that it put there. */
const replacedTestsOf = memberTable<{ readonly id: string; readonly testId: number; readonly workoutId: number }>(
  'ReplacedTest',
);

/** The activities from today on that have not been done, in the order of their days. */
function openActivities(request: ServiceRequest): PlannedActivity[] {
  const today = todayOf(request);
  return plannedActivitiesOf(request)
    .all()
    .filter((activity) => activity.date >= today && !isDone(activity))
    .toSorted((a, b) => a.date.localeCompare(b.date));
}

const openTests = (request: ServiceRequest) => openActivities(request).filter(({ workoutId }) => isTestId(workoutId));

/** An hour of sustained work takes the place of a test. */
const replacementOf = (request: ServiceRequest) =>
  rankWorkouts(request, [ProgressionId.SweetSpot, ProgressionId.Threshold], 60)[0]!;

/** `activityId` names the test from which the rider started the detection. */
export function proposeReplacements(request: ServiceRequest, activityId: string | null): ReplacementProposals {
  const workoutId = replacementOf(request).id;
  const proposals = openTests(request).map(({ id }) => ({ activityId: id, workoutId }));
  const replacement = proposals.find((each) => each.activityId === activityId) ?? null;
  return { replacement, further: proposals.filter((each) => each !== replacement) };
}

/** A test that the rider has planned by hand stays. */
export function replaceTestsInPlans(request: ServiceRequest): PlannedActivity[] {
  const workout = replacementOf(request);
  return openTests(request)
    .filter(({ plannedActivityGroupId, customPlanId }) => plannedActivityGroupId ?? customPlanId)
    .map((test) => {
      replacedTestsOf(request).set(test.id, { id: test.id, testId: test.workoutId!, workoutId: workout.id });
      return savePlannedActivity(request, { ...test, ...planWorkout(workout) });
    });
}

/** A workout that the rider has changed or done since stays. */
export function restoreTests(request: ServiceRequest): PlannedActivity[] {
  const replaced = replacedTestsOf(request);
  const restored = openActivities(request).flatMap((activity) => {
    const entry = replaced.get(activity.id);
    const test = entry?.workoutId === activity.workoutId && workoutCatalogue().workouts.get(entry.testId);
    return test ? savePlannedActivity(request, { ...activity, ...planWorkout(test) }) : [];
  });
  for (const id of replaced.keys()) replaced.delete(id);
  return restored;
}

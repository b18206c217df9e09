// Puts a new plan on the calendar.

import { isDeepStrictEqual } from 'node:util';
import { annotationsOf } from '../calendar/annotations';
import { calendarAnswer } from '../calendar/changes';
import { type Rider, todayOf } from '../calendar/days';
import { plannedActivitiesOf } from '../tables/PlannedActivity';
import { basisOf, beginAtExperience } from './basis';
import { changePlan } from './changePlan';
import { type CustomPlan, customPlansOf, endOf, withInput } from './CustomPlan';
import { eventsOf, type PlanInput } from './planInput';

/**
 * The plan that the input makes. `known` is the one that the same input has made before, under any name: a device that
 * has lost the answer asks again.
 */
export function planToAdd(rider: Rider, input: PlanInput, id: string = crypto.randomUUID()) {
  const known = customPlansOf(rider)
    .all()
    .find((plan) =>
      isDeepStrictEqual({ ...plan.input, name: input.name, recoveryWeeks: null, riddenVolumes: null }, input),
    );
  const plan = known
    ? withInput(known, { name: input.name })
    : {
        id,
        plannedActivityGroupId: crypto.randomUUID(),
        created: todayOf(rider),
        end: endOf(input),
        input,
        basis: basisOf(rider, input),
        isInYards: !rider.accounts.members.get(rider.memberId)!.IsMetric,
      };
  return { known, plan };
}

/** The rider may have cleared the calendar since an earlier request, so what is missing returns. */
export function addPlan(rider: Rider, input: PlanInput, id?: string): CustomPlan {
  const { known, plan } = planToAdd(rider, input, id);
  changePlan(rider, known ?? null, plan, { from: input.startDate, resets: () => true });
  if (!known) beginAtExperience(rider, input);
  return plan;
}

/** All that the plan has on the calendar, with its races and the time off that it was laid around. */
export function wholePlanAnswer(rider: Rider, { id, plannedActivityGroupId, input }: CustomPlan) {
  const groups = [plannedActivityGroupId, ...eventsOf(input).flatMap(({ stageEventId }) => stageEventId ?? [])];
  const activities = plannedActivitiesOf(rider)
    .all()
    .filter(({ customPlanId }) => customPlanId === id);
  const changed = annotationsOf(rider)
    .all()
    .filter((annotation) => groups.includes(annotation.plannedActivityGroupId ?? ''))
    .map((annotation) => annotation.id);
  return calendarAnswer(rider, activities, { changed });
}

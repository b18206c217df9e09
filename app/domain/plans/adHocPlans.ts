// Plans of the catalogue that the rider has put on the calendar.

import type { DateTime } from '@app/core/dates/DateTime';
import type { StoredDay } from '@app/core/dates/StoredDay';
import type { Annotation } from '../calendar/Annotation';
import type { PlannedActivity } from '../calendar/PlannedActivity';

/**
 * Both dates come from the first and last planned activities, not from the annotation that marks
 * the start.
 */
export interface AdHocPlanInfo {
  readonly phase: string;
  readonly startDate: DateTime;
  readonly endDate: DateTime;
  readonly planType: 'adhoc';
}

/** The plan that began last, unless its last activity lies before today. */
export function findAdHocPlan(
  annotations: readonly Annotation[],
  plannedActivities: readonly PlannedActivity[],
  today: StoredDay,
): AdHocPlanInfo | null {
  // Sorted with the latest start first, so the destructuring takes the most recent one. A plan
  // starting today counts; one starting tomorrow does not.
  const [start] = annotations
    .filter((each) => each.isPlanStart && each.plannedActivityGroupId && each.date.isSameOrBefore(today, 'day'))
    .toSorted((a, b) => b.date.diff(a.date));
  if (!start) return null;
  const activities = plannedActivities
    .filter(({ plannedActivityGroupId }) => plannedActivityGroupId === start.plannedActivityGroupId)
    .toSorted((a, b) => a.date.diff(b.date));
  const [first, last] = [activities[0], activities.at(-1)];
  // A plan without activities gives null, and one whose last activity is today still runs. There
  // is no return to an earlier plan that has activities left.
  if (!first || !last || last.date.isBefore(today, 'day')) return null;
  return { phase: start.title, startDate: first.renderDate, endDate: last.renderDate, planType: 'adhoc' };
}

/**
 * Borrows the parameter list of findAdHocPlan, so the two signatures cannot drift apart.
 */
export function checkAdHocPlans(...calendar: Parameters<typeof findAdHocPlan>): { hasTrainingPlan: boolean } {
  return { hasTrainingPlan: findAdHocPlan(...calendar) !== null };
}

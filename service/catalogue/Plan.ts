import type { ActivityType } from '@app/core/enumerations';
import type { Owner } from '../store/Store';
import type { Row } from '../synchronisation/rows';

/** `week` is the `sortOrder` of one of the plan's weeks. */
interface PlanItem {
  readonly week: number;
  /** Monday is 0. */
  readonly dayOfWeek: number;
}

/** An entry of a plan that is no workout: a run, a swim, a rest. */
interface PlanActivity extends PlanItem {
  readonly activityType: ActivityType;
  readonly name: string;
  readonly description: string | null;
  readonly distance: number | null;
  /** In seconds. */
  readonly duration: number;
  /** From 1 to 10. */
  readonly intensityRating: number;
}

/** What scheduling reads of a training plan of the catalogue. */
export interface Plan extends Row {
  readonly id: number;
  readonly name: string;
  readonly weeks: readonly { readonly name: string; readonly tips: string | null; readonly sortOrder: number }[];
  /** `id` is the workout's. */
  readonly workouts: readonly (PlanItem & { readonly id: number })[];
  readonly planActivities: readonly PlanActivity[];
}

export const plansOf = ({ data }: Owner) => data.table<Plan>('Plan');

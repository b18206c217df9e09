import type { ProgressionId } from '@app/core/enumerations';
import { todayOf } from '../calendar/days';
import type { ServiceRequest } from '../server/Resource';
import { memberTable } from '../store/Store';
import type { PlanInput } from './planInput';

/** What the workouts of a plan were picked for: they rise from these levels, beginning in the week of this day. */
export interface Basis {
  readonly day: string;
  readonly levels: Readonly<Partial<Record<ProgressionId, number>>>;
}

/** A plan on a member's calendar. Its weeks are not stored, because they follow from `input` and `basis`. */
export interface CustomPlan {
  readonly id: string;
  /** The group of its workouts and annotations. Its races only carry the plan's id. */
  readonly plannedActivityGroupId: string;
  /** The member's day on which the plan was made. */
  readonly created: string;
  /** The Sunday of its last week. It begins on `input.startDate`. */
  readonly end: string;
  readonly input: PlanInput;
  readonly basis: Basis;
}

export const customPlansOf = memberTable<CustomPlan>('CustomPlan');

/** An ad hoc plan is one of the catalogue, put on the calendar as it stands. */
export const isAdHoc = ({ input }: CustomPlan) => input.adHocPlanId !== null;

/** The plans that have not ended, the earliest first. */
export function currentPlans(request: ServiceRequest): CustomPlan[] {
  const today = todayOf(request);
  return customPlansOf(request)
    .all()
    .filter(({ end }) => end >= today)
    .toSorted((a, b) => a.input.startDate.localeCompare(b.input.startDate));
}

export const overlaps = ({ input, end }: CustomPlan, from: string, to: string) => input.startDate <= to && end >= from;

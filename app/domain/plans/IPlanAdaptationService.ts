import { Token } from '@app/core/container/Token';
import type { DateTime } from '@app/core/dates/DateTime';

/** Has the web service fit a custom plan to the rider's life, and stores what changed. A failed request rejects. */
export interface IPlanAdaptationService {
  /** The id of the custom plan that runs on any of these days. */
  getOverlappingPlan(startDate: DateTime, endDate: DateTime): Promise<string | null>;
  adaptVacation(annotationId: string): Promise<unknown>;
  /** With `isUpdate` false, the time off is deleted as well. */
  revertVacation(annotationId: string, isUpdate: boolean): Promise<unknown>;
  /** For administrators. */
  testSkipPlanWeek(customPlanId: string): Promise<unknown>;
  testSkipPlanDay(customPlanId: string): Promise<unknown>;
}

/** No adaptation is offered while this is unbound. */
export const IPlanAdaptationServiceType = Token.for<IPlanAdaptationService>('PlanAdaptationService');

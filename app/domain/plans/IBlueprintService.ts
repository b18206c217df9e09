import { Token } from '@app/core/container/Token';
import type { DateTime } from '@app/core/dates/DateTime';

export interface FetchedCustomPlan {
  readonly StageEvents: readonly unknown[];
}

/** What the calendar needs of the rider's custom plans. */
export interface IBlueprintService {
  getCurrent(): Promise<readonly { readonly start: DateTime; readonly end: DateTime }[]>;
  fetchCustomPlan(customPlanId: string): Promise<FetchedCustomPlan>;
  /** Has the web service build the plan anew, and stores what changed. */
  updateCustomPlan(customPlanId: string, plan: FetchedCustomPlan): Promise<unknown>;
  /** Gives the id of the plan that took the race. */
  addRaceToCustomPlan(eventId: string): Promise<string | null>;
}

/** The rider has no custom plans while this is unbound. */
export const IBlueprintServiceType = Token.for<IBlueprintService>('BlueprintService');

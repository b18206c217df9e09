import { Token } from '@app/core/container/Token';
import type { DateTime } from '@app/core/dates/DateTime';
import type { CustomPlanDiscipline, FtpEvaluationMode } from '@app/core/enumerations';

/** What a plan was built from. Fields that are not named here are sent back unchanged. */
export interface PlanInput {
  readonly name: string | null;
  readonly ftpEvaluationMode: FtpEvaluationMode | null;
  readonly discipline: CustomPlanDiscipline;
  readonly defaultVolume: number;
  readonly startDate: DateTime;
  readonly useMastersPlan?: boolean;
}

export interface FetchedCustomPlan {
  readonly StageEvents: readonly unknown[];
  readonly Input: PlanInput;
  readonly Weeks: readonly { readonly WeekOf: string; readonly IsMasters: boolean; readonly IsRecoveryWeek: boolean }[];
}

interface PlanChange {
  readonly customPlanId: string;
  readonly plan: { readonly Input: PlanInput };
}

/**
 * Fetches and changes one custom plan; `ICustomPlans` lists them. Each update stores what the web service answers. A
 * failed request rejects.
 */
export interface IBlueprintService {
  fetchCustomPlan(customPlanId: string): Promise<FetchedCustomPlan>;
  /** The custom plan behind a catalogue plan on the calendar, or null when it cannot be fetched. */
  fetchAdHocPlan(plannedActivityGroupId: string): Promise<{ customPlanId: string; input: PlanInput } | null>;
  isTriPlan(plan: FetchedCustomPlan): boolean;
  convertPlanFieldsToSchedulingBlocks(of: {
    plan: FetchedCustomPlan;
    defaultVolume: number;
  }): readonly { readonly dates: { readonly from: DateTime; readonly to: DateTime } }[];
  updateCustomPlanName(change: { customPlanId: string; name: string }): Promise<unknown>;
  updateCustomPlanFtpEvaluationMode(change: PlanChange): Promise<unknown>;
  updateMastersPlan(change: PlanChange): Promise<unknown>;
  updateMastersTriPlan(change: PlanChange): Promise<unknown>;
  /** Has the web service build the plan anew. */
  updateCustomPlan(customPlanId: string, plan: FetchedCustomPlan): Promise<unknown>;
  /** Gives the id of the plan that took the race. */
  addRaceToCustomPlan(eventId: string): Promise<string | null>;
}

/** No plan can be edited or adapted to an event while this is unbound. */
export const IBlueprintServiceType = Token.for<IBlueprintService>('BlueprintService');

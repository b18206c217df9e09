import { inject } from '@app/core/container/inject';
import type { StoredDay } from '@app/core/dates/StoredDay';
import { ITaggedLoggerType } from '@app/core/logging/TaggedLogger';
import { EntityChangeManager } from '@app/data/changes/EntityChangeManager';
import { annotationTable, plannedActivityTable } from '@app/data/tables/calendarTables';
import { toFullEntity } from '../../calendar/annotationModel';
import type { CalendarChanges } from '../../calendar/calendarEndpoints';
import { MemberService } from '../../member/MemberService';
import { CalendarSchedulingService } from '../../scheduling/CalendarSchedulingService';
import { ISyncServiceType } from '../../sync/ISyncService';
import { type BlockChange, withBlockChange, withChangesOnBlocks } from './blockChanges';
import {
  type AdHocPlan,
  BlueprintEndpoint,
  type BlueprintEvents,
  type BlueprintRequest,
  type StartDateUpdate,
} from './BlueprintEndpoint';
import { annotationToVacation, type BlueprintInput, type IVacationAnnotation, mergeInputs } from './BlueprintInput';
import type { CustomPlan } from './CustomPlan';
import { CustomPlansService } from './CustomPlansService';
import { getPlanBlocks } from './planBlocks';
import type { BlueprintFetchResult, ExistingEvents, PreviewedPlan } from './PlanPreview';
import { findBlockAt, type SchedulingBlock } from './SchedulingBlock';
import { convertFetchedPlanToSchedulingBlocks } from './weeklyTemplates';

export interface PlanUpdate extends BlueprintEvents, Pick<BlueprintRequest, 'editPhaseDate'> {
  readonly customPlanId: string;
  readonly plan: Pick<PreviewedPlan, 'Input'>;
}

export interface PlanWithBlocks {
  readonly plan: PreviewedPlan;
  readonly blocks: readonly SchedulingBlock[];
}

/**
 * Fetches, previews and changes custom plans. A change is on this device's calendar when its promise resolves, and it
 * fails only when its request has failed. The rider is shown nothing.
 */
export class BlueprintService {
  static readonly singleton = true;

  /** The plans and groups that were fetched since the calendar last changed. Their cached answers are still valid. */
  private readonly fetched = new Set<string>();

  constructor(
    private readonly plans = inject(CustomPlansService),
    private readonly endpoint = inject(BlueprintEndpoint),
    private readonly members = inject(MemberService),
    private readonly sync = inject(ISyncServiceType),
    private readonly calendar = inject(CalendarSchedulingService),
    private readonly logger = inject(ITaggedLoggerType, 'BlueprintService'),
    changes = inject(EntityChangeManager),
  ) {
    // Events, time off and adaptations change a plan without passing through this service.
    for (const { tableName } of [plannedActivityTable, annotationTable]) {
      changes.addEntitiesSavedListener(tableName, () => this.fetched.clear());
      changes.addEntitiesDeletedListener(tableName, () => this.fetched.clear());
    }
  }

  getExistingPlans(): readonly CustomPlan[] {
    return this.plans.getCurrent();
  }

  /** Reloads the member's plans, and makes the next fetch of each plan ask the web service. */
  refresh(): Promise<void> {
    this.fetched.clear();
    return this.plans.refresh();
  }

  fetchCustomPlan(customPlanId: string): Promise<BlueprintFetchResult> {
    return this.endpoint.fetchCustomPlan(customPlanId, this.cacheOptionsFor(customPlanId));
  }

  /** For an edit: another device may have changed the plan, of which this one's calendar knows nothing yet. */
  fetchLatestPlan(customPlanId: string): Promise<BlueprintFetchResult> {
    this.fetched.delete(customPlanId);
    return this.fetchCustomPlan(customPlanId);
  }

  /**
   * The input to send for an edit: what the rider has left alone stays as another device has made it meanwhile.
   * `before` holds the input that the rider found, and the unconfirmed ones that earlier attempts have sent.
   */
  async withChangesOfOthers(
    customPlanId: string,
    input: BlueprintInput,
    before: readonly BlueprintInput[],
  ): Promise<BlueprintInput> {
    const { Input: latest } = await this.fetchLatestPlan(customPlanId);
    return mergeInputs(input, before, latest);
  }

  /** Null when the plan cannot be fetched. */
  fetchAdHocPlan(plannedActivityGroupId: string): Promise<AdHocPlan | null> {
    return this.endpoint
      .fetchAdHocPlan(plannedActivityGroupId, this.cacheOptionsFor(plannedActivityGroupId))
      .catch((failure: unknown) => {
        this.logger.log('The plan was not fetched:', String(failure));
        return null;
      });
  }

  getExistingEvents(from: StoredDay): Promise<ExistingEvents> {
    return this.endpoint.getExistingEventsAfterAndIncludingDate(from);
  }

  async getExistingVacations(from: StoredDay): Promise<IVacationAnnotation[]> {
    return (await this.endpoint.getExistingVacations(from)).map((model) => annotationToVacation(toFullEntity(model)));
  }

  /** The id is that of the edited plan, or the one that a new plan will get. */
  async previewPlan(customPlanId: string, input: BlueprintInput): Promise<PreviewedPlan> {
    const preview = await this.endpoint.previewPlan(customPlanId, input);
    return { ...preview, Input: withChangesOnBlocks(input, getPlanBlocks(preview)) };
  }

  async previewCustomPlanAndBlockWithChanges(
    edit: PlanWithBlocks & {
      readonly customPlanId: string;
      readonly changes: BlockChange;
      readonly blockStart?: StoredDay;
    },
  ): Promise<PlanWithBlocks> {
    const block = edit.blockStart && findBlockAt(edit.blocks, edit.blockStart);
    const plan = await this.previewPlan(
      edit.customPlanId,
      withBlockChange(edit.plan.Input, edit.changes, block?.dates),
    );
    return { plan, blocks: convertFetchedPlanToSchedulingBlocks(plan) };
  }

  async savePlan(plan: BlueprintRequest): Promise<void> {
    await this.apply(await this.endpoint.savePlan(plan, this.memberId));
    void this.sync.syncFull();
  }

  async updateCustomPlan(update: PlanUpdate): Promise<void> {
    await this.apply(await this.endpoint.updateCustomPlan(update.customPlanId, toRequest(update), this.memberId));
  }

  async updateMastersPlan(update: PlanUpdate): Promise<void> {
    await this.apply(await this.endpoint.updateMastersPlan(update.customPlanId, toRequest(update), this.memberId));
  }

  async updateMastersTriPlan(update: PlanUpdate): Promise<void> {
    await this.apply(await this.endpoint.updateTriPlan(update.customPlanId, toRequest(update), this.memberId));
  }

  async updateCustomPlanFtpEvaluationMode({ customPlanId, plan }: PlanUpdate): Promise<void> {
    await this.apply(await this.endpoint.updateFtpEvaluationMode(customPlanId, plan.Input));
  }

  async updateCustomPlanName({ customPlanId, name }: { customPlanId: string; name: string }): Promise<void> {
    await this.apply(await this.endpoint.updateCustomPlanName(customPlanId, name));
  }

  /** Resolves with false when the request fails. */
  updateAdHocPlan(customPlanId: string, input: BlueprintInput): Promise<boolean> {
    return this.tryToApply(this.endpoint.updateAdHocPlan(customPlanId, input));
  }

  /** Gives the id of the plan that took the race. */
  async addRaceToCustomPlan(plannedActivityId: string): Promise<string | null> {
    const answer = await this.endpoint.addRaceToCustomPlan(plannedActivityId);
    await this.apply(answer);
    return answer.CustomPlanId;
  }

  /** Resolves with false when the request fails. */
  updateCustomPlanStartDate(updates: readonly StartDateUpdate[]): Promise<boolean> {
    return this.tryToApply(this.endpoint.updateCustomPlanStartDate(updates));
  }

  /** Stores a change that the web service has made to a plan. */
  async apply(changes: CalendarChanges): Promise<void> {
    // Reloading the list waits until the device is online, so this does not wait for the list.
    this.refresh().catch((failure: unknown) => this.logger.log('The plans were not reloaded:', String(failure)));
    void this.sync.syncCustomPlanPhases();
    await this.calendar.applyChanges(changes);
  }

  private async tryToApply(request: Promise<CalendarChanges>): Promise<boolean> {
    try {
      await this.apply(await request);
      return true;
    } catch (failure) {
      this.logger.log('The plan was not changed:', String(failure));
      return false;
    }
  }

  private get memberId(): number {
    return this.members.loggedInMember.id;
  }

  private cacheOptionsFor(id: string) {
    const forceUpdate = !this.fetched.has(id);
    this.fetched.add(id);
    return { cache: true, forceUpdate };
  }
}

const toRequest = (update: PlanUpdate): BlueprintRequest => ({ ...update, input: update.plan.Input });

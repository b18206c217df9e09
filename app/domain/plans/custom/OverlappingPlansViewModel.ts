import { inject } from '@app/core/container/inject';
import { getStartOfWeek, type StoredDay } from '@app/core/dates/StoredDay';
import { logFailureOf } from '@app/core/logging/failures';
import { type ITaggedLogger, TaggedLogger } from '@app/core/logging/TaggedLogger';
import { MessageBus } from '@app/core/messages/MessageBus';
import { trackedAction } from '@app/core/messages/trackedAction';
import { CalendarSchedulingService } from '@app/domain/scheduling/CalendarSchedulingService';
import { action, computed, makeObservable, observableRef, runInAction } from 'mobx';
import { BlueprintService } from './BlueprintService';
import { type CustomPlan, isAdHocPlan } from './CustomPlan';

/** A plan on the calendar whose start the rider may move. */
export class CustomPlanPendingUpdateModel {
  readonly customPlanId: string;
  readonly plannedActivityGroupId: string | null;
  readonly name: string;
  readonly originalStart: StoredDay;
  /** A plan of the catalogue keeps its weeks, so all of it moves. Any other plan keeps its end. */
  readonly movesWhole: boolean;
  readonly originalEnd: StoredDay;
  start: StoredDay;

  constructor(plan: Pick<CustomPlan, 'id' | 'plannedActivityGroupId' | 'name' | 'start' | 'end' | 'discipline'>) {
    this.customPlanId = plan.id;
    this.plannedActivityGroupId = plan.plannedActivityGroupId;
    this.name = plan.name;
    this.start = this.originalStart = plan.start;
    this.originalEnd = plan.end;
    this.movesWhole = isAdHocPlan(plan);
    makeObservable(this, { start: observableRef, updateStart: action });
  }

  get end(): StoredDay {
    if (!this.movesWhole) return this.originalEnd;
    const weeks = getStartOfWeek(this.start).diff(getStartOfWeek(this.originalStart), 'weeks');
    return this.originalEnd.clone().add(weeks, 'weeks');
  }

  get hasChangedStartDate(): boolean {
    return !this.start.isSame(this.originalStart);
  }

  /** Only a moved start is checked, so that a plan of one week does not block the moves of the others. */
  get error(): string {
    const isTooShort = !this.movesWhole && this.hasChangedStartDate && this.end.diff(this.start, 'days') <= 7;
    return isTooShort ? 'Start Date cannot be within a week of the end date' : '';
  }

  updateStart(day: StoredDay): void {
    this.start = day;
  }
}

export interface OverlapRange {
  readonly previous: CustomPlanPendingUpdateModel;
  readonly current: CustomPlanPendingUpdateModel;
}

const END_OF = { start: 'end', originalStart: 'originalEnd' } as const;

/** Compares each plan with the one that starts before it. Two plans that share a single day overlap. */
function calculateOverlappingPlans(
  plans: readonly CustomPlanPendingUpdateModel[],
  by: keyof typeof END_OF,
): OverlapRange[] {
  const inOrder = plans.toSorted((one, other) => one[by].diff(other[by]));
  return inOrder.flatMap((current, index) => {
    const previous = inOrder[index - 1];
    return previous?.[END_OF[by]].isSameOrAfter(current[by]) ? [{ previous, current }] : [];
  });
}

/** Finds the member's plans that overlap, and lets the rider delete plans or move their starts. */
export class OverlappingPlansViewModel {
  /** By their start on the calendar. */
  customPlansPendingUpdates: readonly CustomPlanPendingUpdateModel[] = [];
  isLoading = false;

  constructor(
    private readonly blueprint = inject(BlueprintService),
    private readonly scheduling = inject(CalendarSchedulingService),
    private readonly bus = inject(MessageBus),
    private readonly logger: ITaggedLogger = inject(TaggedLogger, 'OverlappingPlansViewModel'),
  ) {
    makeObservable(this, { customPlansPendingUpdates: observableRef, isLoading: true, overlappingPlans: computed });
  }

  /** As the calendar stands: a moved start counts only once it has been sent. */
  get overlappingPlans(): OverlapRange[] {
    return calculateOverlappingPlans(this.customPlansPendingUpdates, 'originalStart');
  }

  get plansWithDatesThatHaveChanged(): CustomPlanPendingUpdateModel[] {
    return this.customPlansPendingUpdates.filter((plan) => plan.hasChangedStartDate);
  }

  get isBatchDisabled(): boolean {
    const plans = this.customPlansPendingUpdates;
    return calculateOverlappingPlans(plans, 'start').length > 0 || plans.some(({ error }) => error);
  }

  /** Fetches the member's plans, and tells whether two of them overlap. Offline, it waits for the connection. */
  async init(): Promise<boolean> {
    await this.blueprint.refresh();
    const plans = this.blueprint.getExistingPlans().map((plan) => new CustomPlanPendingUpdateModel(plan));
    this.setPlans(plans.toSorted((one, other) => one.start.diff(other.start)));
    const ranges = this.overlappingPlans;
    if (ranges.length > 0) void this.bus.publish(trackedAction('OverlappingPlansDetected', ranges));
    return ranges.length > 0;
  }

  isOverlapping(plan: CustomPlanPendingUpdateModel): boolean {
    return this.overlappingPlans.some(({ previous, current }) => previous === plan || current === plan);
  }

  /** Resolves with whether the plan was deleted. */
  deletePlan(groupId: string | null): Promise<boolean> {
    return this.whileLoading(async () => {
      await this.scheduling.deletePlannedGroupActivity(groupId);
      this.setPlans(this.customPlansPendingUpdates.filter((plan) => plan.plannedActivityGroupId !== groupId));
      logFailureOf(this.blueprint.refresh(), 'The custom plans were not fetched again');
      return true;
    });
  }

  /** Sends all moved starts in one request, and tells whether they were accepted. */
  batchUpdatePlans(): Promise<boolean> {
    return this.whileLoading(() => this.blueprint.updateCustomPlanStartDate(this.plansWithDatesThatHaveChanged));
  }

  private setPlans(plans: readonly CustomPlanPendingUpdateModel[]): void {
    runInAction(() => (this.customPlansPendingUpdates = plans));
  }

  private async whileLoading(change: () => Promise<boolean>): Promise<boolean> {
    runInAction(() => (this.isLoading = true));
    try {
      return await change();
    } catch (failure) {
      this.logger.log('Overlapping plans could not be adjusted:', String(failure));
      return false;
    } finally {
      runInAction(() => (this.isLoading = false));
    }
  }
}

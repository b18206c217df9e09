import { listOf } from '@app/api/Endpoint';
import type { RequestOptions } from '@app/api/transport/requestOptions';
import type { DateTime } from '@app/core/dates/DateTime';
import { parseDay } from '@app/core/dates/StoredDay';
import type { AxiosResponse } from 'axios';
import type { CalendarChanges } from '../../calendar/calendarEndpoints';
import type { PlannedActivityModel } from '../../calendar/plannedActivityModel';
import type { CustomPlan } from './CustomPlan';
import { type ChangeAnswer, PlanChangeEndpoint } from './PlanChangeEndpoint';

type CustomPlanModel = Omit<CustomPlan, 'start' | 'end'> & { readonly start: string; readonly end: string };

/** What the web service tells about a pending adaptation, beside the changes that it would make. */
export interface AdaptStatusModel {
  readonly CustomPlanId: string | null;
  /** 0 for none, 1 for missed workouts, 2 for a rebuild. */
  readonly AdaptationType: number;
  readonly EnergySystems?: readonly number[] | null;
  readonly PendingActivities?: readonly string[] | null;
  readonly PhaseEndDate?: string | null;
  readonly SkippedWorkoutCount?: number | null;
  readonly DeletedPlannedActivitiesRampTestDays?: readonly string[] | null;
}

type PlannedVersion = Pick<PlannedActivityModel, 'Date' | 'Name' | 'WorkoutId'>;

export interface AcceptedAdaptation {
  readonly Id: string;
  readonly CustomPlanId: string;
  readonly Date: string;
  readonly Changes: readonly {
    readonly PlannedActivityId: string;
    /** Null for an activity that was added. */
    readonly From: PlannedVersion | null;
    /** Null for an activity that was removed. */
    readonly To: PlannedVersion | null;
  }[];
}

export class CustomPlanEndpoint extends PlanChangeEndpoint {
  readonly path = 'v1/customplans';

  async getCurrent(options: Pick<RequestOptions, 'cache' | 'forceUpdate'> = {}): Promise<CustomPlan[]> {
    return listOf(await this.client.get<CustomPlanModel[]>(this.url('current'), options)).map(mapToCustomPlan);
  }

  /** The id of the plan that runs on any of these days. */
  async getOverlappingPlan(startDate: DateTime, endDate: DateTime): Promise<string | null> {
    const url = this.url('overlapping-plan', { startDate: startDate.format(), endDate: endDate.format() });
    return (await this.read<{ CustomPlanId: string | null }>(url)).data.CustomPlanId;
  }

  /** Proposes changes, and makes none. */
  adaptStatus(): Promise<CalendarChanges & AdaptStatusModel> {
    return this.completed<AdaptStatusModel>(this.read<ChangeAnswer & AdaptStatusModel>(this.url('adapt/status')));
  }

  adaptCustomPlan(customPlanId: string, deletedWorkoutsToKeep: readonly string[]): Promise<CalendarChanges> {
    return this.put(this.url(`${encodeURIComponent(customPlanId)}/adapt`), { deletedWorkoutsToKeep });
  }

  /** What an adaptation of the one plan would change. */
  adaptOverview(customPlanId: string): Promise<CalendarChanges & AdaptStatusModel> {
    const url = this.url(`${encodeURIComponent(customPlanId)}/adapt/overview`);
    return this.completed<AdaptStatusModel>(this.read<ChangeAnswer & AdaptStatusModel>(url));
  }

  adaptMissedWorkoutsAndVacation(customPlanId: string, value: string | number): Promise<CalendarChanges> {
    return this.put(this.url(`${encodeURIComponent(customPlanId)}/adapt/multiple/${encodeURIComponent(value)}`));
  }

  /** The accepted adaptations of all plans. */
  async getHistory(): Promise<AcceptedAdaptation[]> {
    return listOf(await this.client.get<AcceptedAdaptation[]>(this.url('history')));
  }

  getAdaptations(customPlanId: string): Promise<AxiosResponse<AcceptedAdaptation[]>> {
    return this.client.get(this.url(`${encodeURIComponent(customPlanId)}/history`));
  }

  getPlannedActivityAdaptations(customPlanId: string, id: string): Promise<AxiosResponse<AcceptedAdaptation[]>> {
    return this.client.get(this.url(`${encodeURIComponent(customPlanId)}/history/${encodeURIComponent(id)}`));
  }

  adaptVacation(annotationId: string): Promise<CalendarChanges> {
    return this.put(this.url(`adapt/vacation/${encodeURIComponent(annotationId)}`));
  }

  /** With `isUpdate` false, the time off is deleted as well. */
  revertVacation(annotationId: string, isUpdate: boolean, body = {}): Promise<CalendarChanges> {
    const operation = `adapt/vacation/${encodeURIComponent(annotationId)}/revert`;
    return this.put(this.url(operation, { isUpdate: String(isUpdate) }), body);
  }

  /** The plan goes on through the time off, and no longer offers to adapt to it. */
  ignoreVacation(annotationId: string): Promise<CalendarChanges> {
    return this.revertVacation(annotationId, true, { adaptAroundVacation: false });
  }

  testSkipPlanWeek(customPlanId: string): Promise<CalendarChanges> {
    return this.put(this.url(`${encodeURIComponent(customPlanId)}/skip/7`));
  }

  testSkipPlanDay(customPlanId: string): Promise<CalendarChanges> {
    return this.put(this.url(`${encodeURIComponent(customPlanId)}/skip/1`));
  }

  private put(url: string, body: object = {}): Promise<CalendarChanges> {
    return this.completed(this.client.put<ChangeAnswer>(url, body));
  }
}

function mapToCustomPlan(record: CustomPlanModel): CustomPlan {
  return { ...record, start: parseDay(record.start), end: parseDay(record.end) };
}

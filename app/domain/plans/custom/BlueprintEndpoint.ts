/*
 * Reads, previews and changes custom plans through the web service. Answers that hold a plan's
 * input in the service's spelling are converted by `appBlueprintInputFromServer` before callers
 * see them. Requests that change a plan pass through the inherited `completed`, which makes
 * calendar changes of the answer. Saving a plan and the larger updates share one body, built by
 * `toBody` from the input, the events and the member's id.
 */
import type { HttpClient } from '@app/api/HttpClient';
import type { RequestOptions } from '@app/api/transport/requestOptions';
import { dayIdOf, type StoredDay } from '@app/core/dates/StoredDay';
import type { CustomPlanVolume } from '@app/core/enumerations';
import type { DbPlannedActivity } from '@app/data/tables/calendarTables';
import type { AnnotationModel } from '../../calendar/annotationModel';
import type { CalendarChanges } from '../../calendar/calendarEndpoints';
import { toModel } from '../../calendar/plannedActivityModel';
import { type StageEventModel, stageEventModelToServer } from '../../scheduling/stageEvent';
import { appBlueprintInputFromServer, type BlueprintInput, type BlueprintInputModel } from './BlueprintInput';
import { type ChangeAnswer, PlanChangeEndpoint } from './PlanChangeEndpoint';
import type { BlueprintFetchResult, ExistingEvents, PlanPreview } from './PlanPreview';

/** The events that are saved with a plan. The existing ones are on the calendar already. */
export interface BlueprintEvents {
  /**
   * A list that is left out is sent as an empty one.
   */
  readonly events?: readonly DbPlannedActivity[];
  readonly stageEvents?: readonly StageEventModel[];
  readonly existingEvents?: readonly DbPlannedActivity[];
  readonly existingStageEvents?: readonly StageEventModel[];
}

/**
 * `newPlanId` is read only by `savePlan`, and `editPhaseDate` only by `updateCustomPlan`. The
 * other updates that take this request send neither.
 */
export interface BlueprintRequest extends BlueprintEvents {
  readonly input: BlueprintInput;
  /** The same for every attempt to save one new plan. */
  readonly newPlanId?: string;
  /** The start of the one block that was edited. */
  readonly editPhaseDate?: StoredDay;
}

export interface StartDateUpdate {
  readonly customPlanId: string;
  readonly start: StoredDay;
}

/** The custom plan behind a catalogue plan that is on the calendar. */
export interface AdHocPlan {
  /**
   * The id that `updateAdHocPlan` needs. `fetchAdHocPlan` finds it from the group id of the
   * planned activities.
   */
  readonly customPlanId: string;
  readonly input: BlueprintInput;
}

type CacheOptions = Pick<RequestOptions, 'cache' | 'forceUpdate'>;
type Changes = Promise<CalendarChanges>;

/** In milliseconds. The web service needs long for a whole plan. */
const TIME_OUT = 60_000;

export class BlueprintEndpoint extends PlanChangeEndpoint {
  readonly path = 'v2/blueprint';

  constructor(client?: HttpClient) {
    super(client);
    // This is a default of the client's instance, so it holds for every request that goes through
    // that instance, not only for the slow ones.
    this.client.cachedInstance.defaults.timeout = TIME_OUT;
  }

  async previewPlan(customPlanId: string, input: BlueprintInput): Promise<PlanPreview> {
    // The input is the whole body here, whereas the updates wrap it in an object under `input`.
    // The answer is passed on as it came.
    return (await this.client.post<PlanPreview>(this.url('preview', { customPlanId }), input)).data;
  }

  async fetchCustomPlan(customPlanId: string, options: CacheOptions): Promise<BlueprintFetchResult> {
    type Answer = Omit<BlueprintFetchResult, 'Input'> & { Input: BlueprintInputModel };
    const { data } = await this.client.get<Answer>(this.url('custom-plan', { customPlanId }), options);
    // Only `Input` is converted, which also turns its dates from text into stored days. The other
    // fields keep the form in which they were sent.
    return { ...data, Input: appBlueprintInputFromServer(data.Input) };
  }

  async fetchAdHocPlan(plannedActivityGroupId: string, options: CacheOptions): Promise<AdHocPlan> {
    const url = this.url('ad-hoc-plan', { plannedActivityGroupId });
    const { data } = await this.client.get<{ CustomPlanId: string; Input: BlueprintInputModel }>(url, options);
    return { customPlanId: data.CustomPlanId, input: appBlueprintInputFromServer(data.Input) };
  }

  updateAdHocPlan(customPlanId: string, input: BlueprintInput): Changes {
    return this.put(this.url('ad-hoc-plan', { customPlanId }), { input });
  }

  /** The volume that suits the rider's recent training. */
  async getCustomPlanVolume(): Promise<{ readonly Volume: CustomPlanVolume; readonly HoursPerWeek: number }> {
    type Answer = { readonly Volume: CustomPlanVolume; readonly HoursPerWeek: number };
    return (await this.client.get<Answer>(this.url('recommended-volume'))).data;
  }

  /** Whether a plan on these days would prevent the rider from changing a custom plan. */
  async checkCustomPlanModification(afterAndIncluding: StoredDay, endDate?: StoredDay): Promise<boolean> {
    // Without an end date, `to` stays undefined, and `dayIdOf` is not called for it.
    const [from, to] = [afterAndIncluding, endDate].map((day) => day && dayIdOf(day));
    const url = this.url('check-custom-plan-modification', { afterAndIncluding: from, endDate: to });
    return (await this.read<{ WouldDisableModification: boolean }>(url)).data.WouldDisableModification;
  }

  async getExistingEventsAfterAndIncludingDate(date: StoredDay): Promise<ExistingEvents> {
    return (await this.read<ExistingEvents>(this.url('existing-events', since(date)))).data;
  }

  async getExistingVacations(date: StoredDay): Promise<AnnotationModel[]> {
    // The first answer holds only ids, and the annotations themselves are read in a second
    // request. When the answer is null or empty, that request is skipped and the list is empty.
    const { data } = await this.read<{ Id: string }[] | null>(this.url('existing-vacations', since(date)));
    return data?.length ? (await this.annotations.getBatch(data.map(({ Id }) => Id))).models : [];
  }

  savePlan(plan: BlueprintRequest, memberId: number): Changes {
    // The new plan's id travels in the body, while the updates name their plan in the address.
    // Sending the same id again is what ties a repeated attempt to the first.
    return this.post(this.url('custom-plan/'), { ...toBody(plan, memberId), customPlanId: plan.newPlanId });
  }

  updateCustomPlan(customPlanId: string, plan: BlueprintRequest, memberId: number): Changes {
    const { editPhaseDate } = plan;
    // `toBody` leaves out `editPhaseDate`, so it has to be added here.
    return this.put(this.url('custom-plan', { customPlanId }), { ...toBody(plan, memberId), editPhaseDate });
  }

  updateMastersPlan(customPlanId: string, plan: BlueprintRequest, memberId: number): Changes {
    // Takes the same body as a full update, but a given `editPhaseDate` is not sent.
    return this.put(this.url('toggle-masters', { customPlanId }), toBody(plan, memberId));
  }

  updateTriPlan(customPlanId: string, plan: BlueprintRequest, memberId: number): Changes {
    return this.put(this.url('reapply-tri-masters-plan', { customPlanId }), toBody(plan, memberId));
  }

  updateFtpEvaluationMode(customPlanId: string, input: BlueprintInput): Changes {
    // The whole input is sent, not just the mode, so it must be complete and up to date in its
    // other fields too.
    return this.put(this.url('ftp-evaluation-mode', { customPlanId }), { input });
  }

  updateCustomPlanName(customPlanId: string, updatedName: string): Changes {
    return this.post(this.url('custom-plan-name', { customPlanId }), { updatedName });
  }

  updateCustomPlanStartDate(updates: readonly StartDateUpdate[]): Changes {
    // One request moves several plans. The body is a bare list, in which each entry is spelled
    // `Id` and `Start`.
    const body = updates.map(({ customPlanId, start }) => ({ Id: customPlanId, Start: start }));
    return this.post(this.url('start-date'), body);
  }

  addRaceToCustomPlan(plannedActivityId: string): Promise<CalendarChanges & { CustomPlanId: string | null }> {
    const url = this.url('add-race', { plannedActivityId });
    // Calls `completed` directly instead of using `put`, because callers also need the
    // `CustomPlanId` of this answer, which `put` would drop from the type. The address says
    // everything, so the body is empty.
    return this.completed<{ CustomPlanId: string | null }>(this.client.put(url, {}));
  }

  private put(url: string, body: object): Changes {
    return this.completed(this.client.put<ChangeAnswer>(url, body));
  }

  private post(url: string, body: object): Changes {
    return this.completed(this.client.post<ChangeAnswer>(url, body));
  }
}

/**
 * Sends the day as a full ISO time, unlike `checkCustomPlanModification`, which sends what
 * `dayIdOf` gives.
 */
const since = (date: StoredDay) => ({ startDate: date.toISOString() });

function toBody(plan: BlueprintRequest, memberId: number) {
  // The defaults replace only undefined. A list of null would fail at `map`.
  const { input, events = [], stageEvents = [], existingEvents = [], existingStageEvents = [] } = plan;
  // The member's id comes after the spread, so it overrides any creator or member that the model
  // carries. Existing events are treated in the same way as new ones.
  const toEvent = (event: DbPlannedActivity) => ({ ...toModel(event), CreatorId: memberId, MemberId: memberId });
  // `map` also passes an index. This wrapper ignores it, so that the second argument stays the
  // member's id.
  const toStageEvent = (event: StageEventModel) => stageEventModelToServer(event, memberId);
  return {
    input,
    activities: events.map(toEvent),
    stageEvents: stageEvents.map(toStageEvent),
    existingEvents: existingEvents.map(toEvent),
    existingStageEvents: existingStageEvents.map(toStageEvent),
  };
}

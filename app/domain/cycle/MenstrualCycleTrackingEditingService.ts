import { BaseApiService } from '@app/api/BaseApiService';
import { MobileOnlineService } from '@app/api/MobileOnlineService';
import { inject } from '@app/core/container/inject';
import type { DateTime } from '@app/core/dates/DateTime';
import type { Symptom } from '@app/data/tables/storedRecords';
import { toStoredDay } from '../calendar/calendarDays';
import { MemberService } from '../member/MemberService';
import { CalendarSchedulingService } from '../scheduling/CalendarSchedulingService';
import { defaultSymptomOptions, FlowTypes, formatSymptomOptions, type GroupedSymptoms } from './symptoms';
import { ISymptomTrackingServiceType, SymptomTracking } from './SymptomTrackingService';

export interface MenstrualCycleTrackingFormFields {
  readonly trackingDate: DateTime;
  readonly flow: FlowTypes;
  readonly symptoms: readonly Symptom[];
}

/** Reads and saves the tracked days. A day is stored only after the web service has accepted it. */
export class MenstrualCycleTrackingEditingService extends BaseApiService {
  static readonly singleton = true;

  constructor(
    private readonly members = inject(MemberService),
    private readonly trackedDays = inject(ISymptomTrackingServiceType),
    private readonly scheduling = inject(CalendarSchedulingService),
    private readonly online = inject(MobileOnlineService),
  ) {
    super();
  }

  get symptomOptions(): GroupedSymptoms {
    return formatSymptomOptions(this.members.current?.symptomOptions ?? defaultSymptomOptions);
  }

  /** What the rider has tracked on the day that the date shows. */
  async fieldsOf(date: DateTime): Promise<MenstrualCycleTrackingFormFields> {
    const trackingDate = toStoredDay(date);
    const stored = await this.storedOn(trackingDate);
    return { trackingDate, flow: stored?.periodFlowId ?? FlowTypes.none, symptoms: stored?.symptoms ?? [] };
  }

  /** Resolves with null when the device is offline, and rejects when the request fails. */
  async addSymptom({
    trackingDate,
    flow,
    symptoms,
  }: MenstrualCycleTrackingFormFields): Promise<SymptomTracking | null> {
    if (!this.online.ensureOnline()) return null;
    const date = toStoredDay(trackingDate);
    // A new entry takes its id from its day, so that neither a second attempt nor a second device can double it.
    const id = (await this.storedOn(date))?.id ?? date.valueOf();
    const entry = new SymptomTracking({ id, date, periodFlowId: flow, symptoms: [...symptoms] });
    await this.makeRequest({ request: () => this.scheduling.addOrUpdateSymptomTracking(entry) });
    return entry;
  }

  private async storedOn(day: DateTime) {
    return (await this.trackedDays.fetch()).find(({ date }) => day.isSame(date, 'day'));
  }
}

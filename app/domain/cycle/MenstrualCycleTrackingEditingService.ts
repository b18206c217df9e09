import { BaseApiService } from '@app/api/BaseApiService';
import { MobileOnlineService } from '@app/api/MobileOnlineService';
import { inject } from '@app/core/container/inject';
import type { DateTime } from '@app/core/dates/DateTime';
import { toStoredDay } from '@app/core/dates/StoredDay';
import type { Symptom } from '@app/data/tables/storedRecords';
import { MemberService } from '../member/MemberService';
import { CalendarSchedulingService } from '../scheduling/CalendarSchedulingService';
import { defaultSymptomOptions, FlowTypes, formatSymptomOptions, type GroupedSymptoms } from './symptoms';
import { SymptomTrackingEndpoint, type SymptomTrackingModel } from './SymptomTrackingEndpoint';
import { ISymptomTrackingServiceType, SymptomTracking } from './SymptomTrackingService';

interface TrackedDay {
  readonly flow: FlowTypes;
  readonly symptoms: readonly Symptom[];
}

export interface MenstrualCycleTrackingFormFields extends TrackedDay {
  readonly trackingDate: DateTime;
}

/** Reads and saves the tracked days. A day is stored only after the web service has accepted it. */
export class MenstrualCycleTrackingEditingService extends BaseApiService {
  static readonly singleton = true;

  constructor(
    private readonly members = inject(MemberService),
    private readonly trackedDays = inject(ISymptomTrackingServiceType),
    private readonly scheduling = inject(CalendarSchedulingService),
    private readonly endpoint = inject(SymptomTrackingEndpoint),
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
    return { trackingDate, ...trackedIn(await this.storedOn(trackingDate)) };
  }

  /**
   * `shown` is what the form began with. Another device may have tracked the day since this one last synchronised, so
   * only the rider's changes are applied to the web service's entry. Resolves with null when the device is offline,
   * and rejects when a request fails.
   */
  async addSymptom(entered: MenstrualCycleTrackingFormFields, shown: TrackedDay): Promise<SymptomTracking | null> {
    if (!this.online.ensureOnline()) return null;
    const date = toStoredDay(entered.trackingDate);
    // A new entry takes its id from its day, so that neither a second attempt nor a second device can double it.
    const id = (await this.storedOn(date))?.id ?? date.valueOf();
    const request = async () => {
      const held = await this.endpoint.getLatest(id);
      const { flow, symptoms } = held ? withChanges(trackedIn(held), shown, entered) : entered;
      const entry = new SymptomTracking({ id, date, periodFlowId: flow, symptoms: [...symptoms] });
      await this.scheduling.addOrUpdateSymptomTracking(entry);
      return entry;
    };
    return this.makeRequest({ request });
  }

  private async storedOn(day: DateTime) {
    return (await this.trackedDays.fetch()).find(({ date }) => day.isSame(date, 'day'));
  }
}

function trackedIn(entry?: Pick<SymptomTrackingModel, 'periodFlowId' | 'symptoms'>): TrackedDay {
  return { flow: entry?.periodFlowId ?? FlowTypes.none, symptoms: entry?.symptoms ?? [] };
}

function withChanges(day: TrackedDay, before: TrackedDay, after: TrackedDay): TrackedDay {
  const has = ({ symptoms }: TrackedDay, { id }: Symptom) => symptoms.some((each) => each.id === id);
  const kept = day.symptoms.filter((each) => has(after, each) || !has(before, each));
  const added = after.symptoms.filter((each) => !has(before, each) && !has(day, each));
  return { flow: after.flow === before.flow ? day.flow : after.flow, symptoms: [...kept, ...added] };
}

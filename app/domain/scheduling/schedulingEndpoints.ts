import { Endpoint } from '@app/api/Endpoint';
import { isHttpClientError } from '@app/api/transport/failureKinds';
import { type DateTime, utcNow } from '@app/core/dates/DateTime';
import { type StoredDay, toStoredDay } from '@app/core/dates/StoredDay';
import type { FtpEvaluationMode } from '@app/core/enumerations';
import {
  AnnotationEndpoint,
  type Deletion,
  PlannedActivityEndpoint,
  type SavedActivities,
  type SavedActivity,
  type WithAnnotations,
} from '../calendar/calendarEndpoints';
import type { PlannedActivityModel } from '../calendar/plannedActivityModel';
import type { Edited } from '../entities/Edits';
import type { TrainingDays } from '../plans/custom/BlueprintInput';
import { CalendarRecurrence } from './CalendarRecurrence';
import {
  CalendarRecurrenceEndpoint,
  type CalendarRecurrenceModel,
  toModel as toSeriesModel,
  toPartialEntity as toSeries,
} from './CalendarRecurrenceEndpoint';
import { type StageEventModel, stageEventModelToServer } from './stageEvent';

/** How a plan of the catalogue is to be put on the calendar. */
export interface PlanScheduling {
  readonly planId: number;
  readonly startingWeek: StoredDay;
  readonly trainingDays: TrainingDays;
  readonly adaptForHiatus: boolean;
  readonly ftpEvaluationMode: FtpEvaluationMode;
}

type Answer = Promise<WithAnnotations<SavedActivities>>;
type SavedSeries = WithAnnotations<SavedActivity> & { readonly series: readonly CalendarRecurrence[] };

export class PlannedActivityGroupEndpoint extends Endpoint {
  readonly path = 'v2/plannedactivitygroups';
  private readonly annotations = new AnnotationEndpoint(this.client);

  post(memberId: number, plan: PlanScheduling, signal?: AbortSignal): Answer {
    const now = utcNow().toISOString();
    const body = { ...plan, memberId, created: now, updated: now, startingWeek: plan.startingWeek.toISOString() };
    return this.annotations.expand<SavedActivities>(this.client.post(this.path, body, { signal }), signal);
  }

  delete(groupId: string, signal?: AbortSignal): Promise<WithAnnotations<Deletion>> {
    const url = `${this.path}?groupId=${encodeURIComponent(groupId)}`;
    return this.annotations.expand<Deletion>(this.client.delete(url, { signal }), signal);
  }
}

interface SeriesChangeModel {
  readonly series: readonly CalendarRecurrence[];
  readonly activity?: Edited<PlannedActivityModel>;
  readonly replacedId?: string;
}

export class CalendarSchedulingEndpoint extends Endpoint {
  readonly path = 'v1/calendarscheduling';
  private readonly annotations = new AnnotationEndpoint(this.client);
  private readonly activities = new PlannedActivityEndpoint(this.client);
  private readonly recurrences = new CalendarRecurrenceEndpoint(this.client);

  /** The web service makes the whole change or nothing of it. One that lacks this operation gets a request for each part. */
  async changeSeries(change: SeriesChangeModel, memberId: number): Promise<SavedSeries> {
    const { series, activity, replacedId } = change;
    const body = { Series: series.map(toSeriesModel), Activity: activity, ReplacedId: replacedId };
    const url = `${this.path}/series`;
    type Answer = SavedActivity & { readonly Series: readonly CalendarRecurrenceModel[] };
    try {
      const answer = await this.annotations.expand<Answer>(this.client.put(url, body));
      return { ...answer, series: answer.Series.map((each) => new CalendarRecurrence(toSeries(each))) };
    } catch (failure) {
      expectMissing(failure);
    }
    // In this order, a failure in between loses nothing.
    const answer = activity && (await this.activities.put(activity));
    const saved: CalendarRecurrence[] = [];
    for (const each of series) saved.push(await this.recurrences.save(each));
    // A day of a series need not have been an activity of its own.
    const deletion = replacedId && (await this.activities.delete(replacedId, memberId).catch(expectMissing));
    const nothing = { Activities: [], Annotations: { AddedOrModified: [] } };
    return { ...nothing, ...deletion, ...answer, series: saved };
  }

  addOrUpdateStageRace(event: StageEventModel, memberId: number): Answer {
    return this.put('stage-race', stageEventModelToServer(event, memberId));
  }

  /** Moves everything that is planned from this day on to a date that is this many days earlier. */
  pullWeeks(startDate: DateTime, days: number, signal?: AbortSignal): Answer {
    return this.put('pull', { startDate: toStoredDay(startDate), days }, signal);
  }

  /** Moves everything that is planned from this day on to a date that is this many days later. */
  pushWeeks(startDate: DateTime, days: number, signal?: AbortSignal): Answer {
    return this.put('push', { startDate: toStoredDay(startDate), days }, signal);
  }

  copyWeeks(oldDate: DateTime, newDate: DateTime, days: number, signal?: AbortSignal): Answer {
    return this.put('copy', { oldDate: toStoredDay(oldDate), newDate: toStoredDay(newDate), days }, signal);
  }

  moveWeeks(oldDate: DateTime, newDate: DateTime, days: number, signal?: AbortSignal): Answer {
    return this.put('move', { oldDate: toStoredDay(oldDate), newDate: toStoredDay(newDate), days }, signal);
  }

  clear(startDate: DateTime, endDate: DateTime, signal?: AbortSignal): Answer {
    const [from, to] = [startDate, endDate].map((day) => toStoredDay(day).toISOString());
    return this.put(`clear?startDate=${from}&endDate=${to}`, {}, signal);
  }

  private put(operation: string, body: object, signal?: AbortSignal): Answer {
    const url = `${this.path}/${operation}`;
    return this.annotations.expand<SavedActivities>(this.client.put(url, body, { signal }), signal);
  }
}

/** Throws the failure again, unless the web service has not found what it was asked for. */
function expectMissing(failure: unknown): void {
  if (!isHttpClientError(failure) || failure.response.status !== 404) throw failure;
}

import type { HttpClient } from '@app/api/HttpClient';
import { SyncEndpoint } from '@app/api/SyncEndpoint';
import type { DateTime } from '@app/core/dates/DateTime';
import { idsOfSeriesFrom } from '@app/core/dates/recurrence';
import { calendarRecurrenceTable, type DbCalendarRecurrence } from '@app/data/tables/calendarTables';
import type { CapitalisedModelOf } from '@app/data/tables/models';
import type { AxiosResponse } from 'axios';
import { capitalisedModelsOf } from '../entities/rowModels';
import { CalendarRecurrence } from './CalendarRecurrence';

/** A recurrence as the web service sends and takes it. */
export type CalendarRecurrenceModel = CapitalisedModelOf<DbCalendarRecurrence>;

export const { toModel, toPartialEntity } = capitalisedModelsOf(calendarRecurrenceTable);

export class CalendarRecurrenceEndpoint extends SyncEndpoint<CalendarRecurrenceModel> {
  constructor(client?: HttpClient) {
    super({ path: 'v2/calendarrecurrences' }, client);
  }

  /** The series as the web service has it now. */
  async find(id: string, signal?: AbortSignal): Promise<CalendarRecurrence | undefined> {
    const model = await this.getLatest(id, signal);
    return model && new CalendarRecurrence(toPartialEntity(model));
  }

  /** The series that a planned activity begins. */
  async findFrom(activityId: string, signal?: AbortSignal): Promise<CalendarRecurrence | undefined> {
    const [id, olderId] = idsOfSeriesFrom(activityId);
    return (await this.find(id, signal)) ?? this.find(olderId, signal);
  }

  post(model: CalendarRecurrenceModel, signal?: AbortSignal): Promise<AxiosResponse<CalendarRecurrenceModel>> {
    return this.client.post(this.path, model, { signal });
  }

  /** Posts the series, and gives it as the web service has stored it. */
  async save(series: CalendarRecurrence, signal?: AbortSignal): Promise<CalendarRecurrence> {
    const { data } = await this.post(toModel(series), signal);
    return new CalendarRecurrence({ ...series.toJS(), ...toPartialEntity(data) });
  }

  /** Changes the occurrence of the original date and all that follow it. */
  putThisAndFuture(
    model: CalendarRecurrenceModel,
    originalDate: DateTime | null = null,
    signal?: AbortSignal,
  ): Promise<AxiosResponse> {
    const query = originalDate ? `?originalDate=${originalDate.toISOString()}` : '';
    return this.client.put(`${this.path}/thisandfuture${query}`, model, { signal });
  }
}

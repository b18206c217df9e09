import type { HttpClient } from '@app/api/HttpClient';
import { SyncEndpoint } from '@app/api/SyncEndpoint';
import type { DateTime } from '@app/core/dates/DateTime';
import type { DbCalendarRecurrence } from '@app/data/tables/calendarTables';
import type { AxiosResponse } from 'axios';
import { ifPresent, parseInstant, withoutAbsent } from '../entities/modelFields';
import { CalendarRecurrence } from './CalendarRecurrence';

type Fields = Omit<DbCalendarRecurrence, 'created' | 'endDate' | 'startDate' | 'updated'> & {
  created: string;
  endDate: string | null;
  startDate: string;
  updated?: string;
};

/** A recurrence as the web service sends and takes it. */
export type CalendarRecurrenceModel = { [Name in keyof Fields as Capitalize<Name>]: Fields[Name] };

export function toModel(
  recurrence: Omit<DbCalendarRecurrence, 'updated'> & { updated?: DateTime | null },
): CalendarRecurrenceModel {
  return {
    Id: recurrence.id,
    Created: recurrence.created.toISOString(),
    CreatorId: recurrence.creatorId,
    DataTemplate: recurrence.dataTemplate,
    EndDate: recurrence.endDate?.toISOString() ?? null,
    ExcludedIndices: recurrence.excludedIndices,
    MemberId: recurrence.memberId,
    ModifierId: recurrence.modifierId,
    Occurrences: recurrence.occurrences,
    RecurEvery: recurrence.recurEvery,
    RecurType: recurrence.recurType,
    StartDate: recurrence.startDate.toISOString(),
    TemplateType: recurrence.templateType,
    Updated: recurrence.updated?.toISOString(),
    WeekDays: recurrence.weekDays,
  };
}

/** Fields that the model lacks stay absent. */
export function toPartialEntity(model: Partial<CalendarRecurrenceModel>): Partial<DbCalendarRecurrence> {
  return withoutAbsent({
    id: model.Id,
    created: ifPresent(model.Created, parseInstant),
    creatorId: model.CreatorId,
    dataTemplate: model.DataTemplate,
    endDate: ifPresent(model.EndDate, (text) => (text ? parseInstant(text) : null)),
    excludedIndices: model.ExcludedIndices,
    memberId: model.MemberId,
    modifierId: model.ModifierId,
    occurrences: model.Occurrences,
    recurEvery: model.RecurEvery,
    recurType: model.RecurType,
    startDate: ifPresent(model.StartDate, parseInstant),
    templateType: model.TemplateType,
    updated: ifPresent(model.Updated, parseInstant),
    weekDays: model.WeekDays,
  });
}

export class CalendarRecurrenceEndpoint extends SyncEndpoint<CalendarRecurrenceModel> {
  constructor(client?: HttpClient) {
    super({ path: 'v2/calendarrecurrences' }, client);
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

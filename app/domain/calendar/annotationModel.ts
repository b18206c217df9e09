import { ApiTimeSpanFormat, formatDuration, parseOptionalTimeSpan, parseTimeSpan } from '@app/core/dates/timeSpan';
import type { DbAnnotation } from '@app/data/tables/calendarTables';
import { ifPresent, parseInstant, withoutAbsent } from '../entities/modelFields';

/** An annotation as the web service sends and takes it. */
export interface AnnotationModel extends Omit<
  DbAnnotation,
  'created' | 'data' | 'date' | 'duration' | 'timeOfDay' | 'updated'
> {
  created: string;
  /** The web service sends the value itself, or its JSON text. */
  data: DbAnnotation['data'] | string;
  date: string;
  duration: string;
  timeOfDay: string | null;
  updated: string;
}

export function toFullEntity(model: AnnotationModel): DbAnnotation {
  return {
    ...model,
    created: parseInstant(model.created),
    data: parseData(model.data),
    date: parseInstant(model.date),
    duration: parseTimeSpan(model.duration),
    timeOfDay: parseOptionalTimeSpan(model.timeOfDay),
    updated: parseInstant(model.updated),
  };
}

/** Fields that the model lacks stay absent. */
export function toPartialEntity(model: Partial<AnnotationModel>): Partial<DbAnnotation> {
  return withoutAbsent({
    ...model,
    created: ifPresent(model.created, parseInstant),
    data: ifPresent(model.data, parseData),
    date: ifPresent(model.date, parseInstant),
    duration: ifPresent(model.duration, parseTimeSpan),
    timeOfDay: ifPresent(model.timeOfDay, parseOptionalTimeSpan),
    updated: ifPresent(model.updated, parseInstant),
  });
}

export function toModel(annotation: DbAnnotation): AnnotationModel {
  const { id, memberId, plannedActivityGroupId, typeId, colorId, text, timeOfDay, title, data } = annotation;
  return {
    id,
    created: annotation.created.toISOString(),
    updated: annotation.updated.toISOString(),
    date: annotation.date.toISOString(),
    duration: formatDuration(annotation.duration, ApiTimeSpanFormat),
    memberId,
    plannedActivityGroupId,
    typeId,
    colorId,
    text,
    timeOfDay: timeOfDay && formatDuration(timeOfDay, ApiTimeSpanFormat),
    title,
    data,
  };
}

function parseData(data: AnnotationModel['data']): DbAnnotation['data'] {
  if (typeof data !== 'string') return data ?? null;
  return data ? JSON.parse(data) : null;
}

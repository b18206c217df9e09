/*
 * Describes the rule behind a repeating item: its start, its interval and the template to fill in.
 * `endDate` and `occurrences` may both be null, so code that expands a series cannot count on
 * either as its limit. The template and the excluded indices are stored as text.
 */
import { objectToString } from '../converters/objectToString';
import type { RowOf } from './DatabaseTable';
import { defineTable } from './defineTable';

/** Repeating calendar items, stored once and expanded when shown. */
export const calendarRecurrenceTable = defineTable('CalendarRecurrence', {
  id: 'string',
  created: 'DateTime',
  creatorId: 'number',
  dataTemplate: ['CalendarRecurrenceDataType | {}', { converter: objectToString }],
  endDate: 'DateTime | null',
  excludedIndices: ['number[]', { converter: objectToString }],
  memberId: 'number',
  modifierId: 'number | null',
  occurrences: 'number | null',
  recurEvery: 'number',
  recurType: 'RecurType',
  startDate: 'DateTime',
  templateType: 'RecurrenceTemplateType',
  updated: 'DateTime',
  weekDays: 'WeekDays',
});

export type DbCalendarRecurrence = RowOf<typeof calendarRecurrenceTable>;

// Synchronisation only pulls the calendar. Its screens send their changes themselves.

import { annotationTable, calendarRecurrenceTable, plannedActivityTable } from '@app/data/tables/calendarTables';
import { toPartialEntity as toAnnotation } from '@app/domain/calendar/annotationModel';
import { AnnotationEndpoint, PlannedActivityEndpoint } from '@app/domain/calendar/calendarEndpoints';
import { toEntity as toPlannedActivity } from '@app/domain/calendar/plannedActivityModel';
import { isTempSyncMoment } from '@app/domain/calendar/tempSyncMoment';
import { capitalise } from '@app/domain/entities/rowModels';
import {
  CalendarRecurrenceEndpoint,
  toPartialEntity as toRecurrence,
} from '@app/domain/scheduling/CalendarRecurrenceEndpoint';
import { define } from '../commands/Definition';
import type { StoredRow } from '../commands/LocalTable';
import { shapeOfTable } from '../commands/shapeOfTable';

/**
 * A row without a time stamp passes, and so does one with an ordinary stamp. Only a stamp that
 * isTempSyncMoment recognises holds a row back. Recurrences do without this test.
 */
const isConfirmed = ({ updated }: StoredRow) => !updated || !isTempSyncMoment(updated);

/**
 * The prime entry has no rangeColumn, so PrimeSyncCommand compares only the rows that the stubs
 * name, and an annotation missing from the prime is not deleted by it.
 */
export const annotations = define({
  table: annotationTable,
  shape: shapeOfTable(annotationTable),
  endpoint: (client) => new AnnotationEndpoint(client),
  map: (model) => toAnnotation(model),
  isEligible: isConfirmed,
  isCalendarRelated: true,
  prime: { stubs: 'annotations' },
});

/**
 * The third argument turns a column's name into the field to read, here its capitalised form.
 */
export const calendarRecurrences = define({
  table: calendarRecurrenceTable,
  shape: shapeOfTable(calendarRecurrenceTable, {}, capitalise),
  endpoint: (client) => new CalendarRecurrenceEndpoint(client),
  map: (model) => toRecurrence(model),
  isCalendarRelated: true,
  prime: { stubs: 'calendarRecurrences' },
});

/**
 * The two extra text fields are written as the model spells them, already capitalised. With
 * rangeColumn, a prime run also reads the rows whose date lies in the response's range, so a
 * planned activity in there without a stub can be deleted.
 */
export const plannedActivities = define({
  table: plannedActivityTable,
  shape: shapeOfTable(plannedActivityTable, { text: 'GroupWorkoutRoomId? CustomPlanId?' }, capitalise),
  endpoint: (client) => new PlannedActivityEndpoint(client),
  map: (model) => toPlannedActivity(model),
  isEligible: isConfirmed,
  isCalendarRelated: true,
  prime: { stubs: 'plannedActivities', rangeColumn: 'date' },
});

// Synchronisation only pulls the calendar. Its screens send their changes themselves.

import { annotationTable, calendarRecurrenceTable, plannedActivityTable } from '@app/data/tables/calendarTables';
import { toPartialEntity as toAnnotation } from '@app/domain/calendar/annotationModel';
import { AnnotationEndpoint, PlannedActivityEndpoint } from '@app/domain/calendar/calendarEndpoints';
import { toEntity as toPlannedActivity } from '@app/domain/calendar/plannedActivityModel';
import { isTempSyncMoment } from '@app/domain/calendar/tempSyncMoment';
import {
  CalendarRecurrenceEndpoint,
  toPartialEntity as toRecurrence,
} from '@app/domain/scheduling/CalendarRecurrenceEndpoint';
import { define } from '../commands/Definition';
import type { StoredRow } from '../commands/LocalTable';
import { ModelShape } from '../commands/ModelShape';

const isConfirmed = ({ updated }: StoredRow) => !updated || !isTempSyncMoment(updated);

export const annotations = define({
  table: annotationTable,
  shape: new ModelShape({
    guid: 'id plannedActivityGroupId?',
    number: 'memberId? typeId colorId',
    text: 'title text?',
    date: 'created updated date',
    span: 'duration timeOfDay?',
    any: 'data?',
  }),
  endpoint: (client) => new AnnotationEndpoint(client),
  map: (model) => toAnnotation(model),
  isEligible: isConfirmed,
  isCalendarRelated: true,
  prime: { stubs: 'annotations' },
});

export const calendarRecurrences = define({
  table: calendarRecurrenceTable,
  shape: new ModelShape({
    guid: 'Id',
    number: 'CreatorId MemberId? RecurEvery RecurType TemplateType WeekDays ModifierId? Occurrences?',
    date: 'Created Updated StartDate EndDate?',
    record: 'DataTemplate',
    numbers: 'ExcludedIndices',
  }),
  endpoint: (client) => new CalendarRecurrenceEndpoint(client),
  map: (model) => toRecurrence(model),
  isCalendarRelated: true,
  prime: { stubs: 'calendarRecurrences' },
});

export const plannedActivities = define({
  table: plannedActivityTable,
  shape: new ModelShape({
    guid: 'Id PlannedActivityGroupId? WorkoutRecordId?',
    number: `CreatorId MemberId? Type OpenType RacePriority StressEstimateType StressEstimateValue
      GroupWorkoutSchedulingOption? ActualDistance? ActualStressEstimateType? ActualStressEstimateValue? Distance?
      WorkoutId? OriginalWorkoutId? Discipline? OriginalDayOfWeek?`,
    text: 'Name Notes? ActualNotes? GroupWorkoutRoomId? CustomPlanId?',
    boolean: 'IsManualComplete IsRecoveryWeek',
    date: 'Created Date Updated',
    span: 'Duration ActualDuration? TimeOfDay?',
  }),
  endpoint: (client) => new PlannedActivityEndpoint(client),
  map: (model) => toPlannedActivity(model),
  isEligible: isConfirmed,
  isCalendarRelated: true,
  prime: { stubs: 'plannedActivities', rangeColumn: 'date' },
});

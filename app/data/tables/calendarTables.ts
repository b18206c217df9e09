/*
 * Defines the tables behind the calendar: planned activities, repeating items, and annotations
 * with their types and colours. Calendar days such as `date`, `startDate` and `endDate` have the
 * type `StoredDay`, while `created` and `updated` are `DateTime`, so the two kinds are not
 * interchangeable. Types and colours each have a base table and a translation table, joined by
 * `id` and narrowed by `locale`.
 */
import { nullableObjectToString, objectToString } from '../converters/columnConverters';
import type { RowOf } from './DatabaseTable';
import { defineTable } from './defineTable';

/**
 * The plan and its outcome share a row. The `actual` columns may be null, whereas the planned
 * `duration` and stress estimate may not, so an activity without an outcome still has complete
 * planned values. `isManualComplete` is a flag of its own beside the nullable `workoutRecordId`,
 * so a missing ride does not by itself mean that the activity is not done.
 */
export const plannedActivityTable = defineTable('PlannedActivity', {
  id: 'string',
  actualDistance: 'number | null',
  actualDuration: 'Duration | null',
  actualNotes: 'string | null',
  actualStressEstimateType: 'StressEstimateType | null',
  actualStressEstimateValue: 'number | null',
  created: 'DateTime',
  creatorId: 'number',
  date: 'StoredDay',
  distance: 'number | null',
  duration: 'Duration',
  groupWorkoutRoomId: 'string | null',
  isManualComplete: 'boolean',
  memberId: 'number',
  name: 'string',
  notes: 'string | null',
  openType: 'OpenType',
  plannedActivityGroupId: 'string | null',
  racePriority: 'RacePriority',
  stressEstimateType: 'StressEstimateType',
  stressEstimateValue: 'number',
  timeOfDay: 'Duration | null',
  type: 'ActivityType',
  updated: 'DateTime',
  workoutId: 'number | null',
  workoutRecordId: 'string | null',
  originalWorkoutId: 'number | null',
  discipline: 'CustomPlanDiscipline | null',
  customPlanId: 'string | null',
  originalDayOfWeek: 'number | null',
  isRecoveryWeek: 'boolean',
});

export type DbPlannedActivity = RowOf<typeof plannedActivityTable>;

/** Repeating calendar items, stored once and expanded when shown. */
export const calendarRecurrenceTable = defineTable('CalendarRecurrence', {
  id: 'string',
  created: 'DateTime',
  creatorId: 'number',
  dataTemplate: ['CalendarRecurrenceDataType | {}', { converter: objectToString }],
  endDate: 'StoredDay | null',
  excludedIndices: ['number[]', { converter: objectToString }],
  memberId: 'number',
  modifierId: 'number | null',
  occurrences: 'number | null',
  recurEvery: 'number',
  recurType: 'RecurType',
  startDate: 'StoredDay',
  templateType: 'RecurrenceTemplateType',
  updated: 'DateTime',
  weekDays: 'WeekDays',
});

export type DbCalendarRecurrence = RowOf<typeof calendarRecurrenceTable>;

/**
 * The time of day is kept apart from `date` and may be null. `data` is a union without a tag, so
 * readers must tell a number, an object and null apart themselves.
 */
export const annotationTable = defineTable('Annotation', {
  id: 'string',
  created: 'DateTime',
  updated: 'DateTime',
  date: 'StoredDay',
  duration: 'Duration',
  memberId: 'number',
  plannedActivityGroupId: 'string | null',
  colorId: 'number',
  typeId: 'number',
  text: 'string | null',
  timeOfDay: 'Duration | null',
  title: 'string',
  data: ['number | {\n  id: any;\n  start: any;\n} | IStageEventModel | null', { converter: nullableObjectToString }],
});

export type DbAnnotation = RowOf<typeof annotationTable>;

export const annotationTypeTable = defineTable('AnnotationType', {
  id: 'number',
  name: 'string',
  updated: 'DateTime',
});

/**
 * `name` may be null here but not in `annotationTypeTable`, so a reader needs the base name for a
 * translation that is empty.
 */
export const annotationTypeTranslationTable = defineTable(
  'AnnotationType_Translation',
  {
    locale: 'Locale',
    id: 'number',
    name: 'string | null',
    updated: 'DateTime',
  },
  ['id', 'locale'],
);

/** The colours offered for each type of annotation. */
export const annotationColorTable = defineTable('AnnotationColor', {
  id: 'number',
  annotationTypeId: 'number',
  darkHex: 'string',
  lightHex: 'string',
  display: 'string',
  updated: 'DateTime',
});

/**
 * As with the type names, `display` may be null and the base table's text is the one that is
 * always present.
 */
export const annotationColorTranslationTable = defineTable(
  'AnnotationColor_Translation',
  {
    locale: 'Locale',
    id: 'number',
    display: 'string | null',
    updated: 'DateTime',
  },
  ['id', 'locale'],
);

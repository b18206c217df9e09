/*
 * Defines the tables around a completed activity, from the ride record to the shared activity row,
 * the rows for each sport, and the metrics, progressions and classifications. The sport tables
 * have no member, date or deletion flag, so a query by these must go through `activityTable`, with
 * `id` as the only column that can tie the two together. The types at the end are derived from the
 * ride table and say which of its fields a rider may edit and which are sent.
 */
import { objectToString } from '../converters/columnConverters';
import type { RowOf } from './DatabaseTable';
import { defineTable } from './defineTable';

/** What every sport shares. Rides come by triggers, which leave what they don't know null. */
export const activityTable = defineTable('Activity', {
  id: 'string',
  clientSupportLevel: 'ClientSupportLevel',
  dateTime: 'DateTime',
  duration: 'Duration',
  externalName: 'string | null',
  externalSource: 'IntegrationTokenType | null',
  imagesLastGenerated: 'DateTime | null',
  isDeleted: 'boolean',
  isExternal: 'boolean | null',
  isManualMatch: 'boolean',
  isStable: 'boolean',
  isSynchronized: 'boolean',
  memberId: 'number',
  notes: 'string | null',
  type: 'ActivityType',
  updated: 'DateTime',
  weight: 'number | null',
});

/**
 * Each column here also exists in `workoutRecordTable` under the same name, so a column added for
 * rides usually concerns both definitions. Nullability can differ: `os` may be null here but not
 * in the ride record. `excludeFromKestrel` may be null besides true and false, while
 * `excludeFromPRs` and `excludeFromProgressionHistory` are plain booleans.
 */
export const cyclingActivityTable = defineTable('CyclingActivity', {
  id: 'string',
  activeDuration: 'Duration | null',
  appVersion: 'string | null',
  averagePower: 'number | null',
  distance: 'number | null',
  duration: 'Duration',
  excludeFromPRs: 'boolean',
  ftp: 'number',
  groupWorkoutSessionId: 'string | null',
  hasPathCoordinates: 'boolean',
  hasPowerData: 'boolean',
  imagesLastGenerated: 'DateTime | null',
  isOutside: 'boolean',
  kj: 'number | null',
  normalizedPower: 'number | null',
  originalFtp: 'number',
  os: 'string | null',
  outsideElevationGain: 'number | null',
  outsideSource: 'IntegrationTokenType | null',
  outsideSpeedAvg: 'number | null',
  outsideSpeedMax: 'number | null',
  outsideWorkoutName: 'string | null',
  postRideFtp: 'number | null',
  powerSource: 'string | null',
  recommendedFtp: 'number | null',
  stressEstimateType: 'StressEstimateType',
  stressEstimateValue: 'number | null',
  tss: 'number | null',
  useInTssScore: 'boolean',
  excludeFromKestrel: 'boolean | null',
  excludeFromProgressionHistory: 'boolean',
  workoutId: 'number | null',
});

/**
 * Two columns go by other names in code: `maxPower` is the property `maximumPower` and `maxSpeed`
 * is `maximumSpeed`, so handwritten SQL and entity code must each use their own name. Runs have no
 * `ftp` or `tss` column, and their stress is held only as an estimate's type and value. The flag
 * that rides call `excludeFromPRs` is `excludeFromPersonalRecords` here.
 */
export const runningActivityTable = defineTable('RunningActivity', {
  id: 'string',
  activeDuration: 'Duration | null',
  averagePower: 'number | null',
  averageSpeed: 'number | null',
  distance: 'number | null',
  duration: 'Duration',
  effectivePowerTicks: 'number | null',
  elevationGain: 'number | null',
  excludeFromRankings: 'boolean | null',
  excludeFromPersonalRecords: 'boolean',
  kj: 'number | null',
  maxPower: ['number | null', { property: 'maximumPower' }],
  maxSpeed: ['number | null', { property: 'maximumSpeed' }],
  normalizedPower: 'number | null',
  powerSource: 'string | null',
  startLocation: 'string | null',
  stressEstimateType: 'StressEstimateType',
  stressEstimateValue: 'number | null',
  useInTssScore: 'boolean',
});

/**
 * Each metric is a row of its own with a numeric id, so a new kind of metric needs no new column.
 * The key is `id` alone and does not keep an activity from having two rows of one type.
 * `parameters` has no converter, so code receives the text as stored.
 */
export const activityMetricTable = defineTable('ActivityMetric', {
  id: 'number',
  activityId: 'string',
  type: 'ActivityMetricType',
  value: 'number',
  parameters: 'string | null',
  updated: 'DateTime | null',
});

/** How an activity scored against the rider's level in its zone, under the activity's id. */
export const activityProgressionTable = defineTable('ActivityProgression', {
  id: 'string',
  memberId: 'number',
  progressionId: 'ProgressionId',
  keyLevel: 'number',
  levelAfterActivity: 'number',
  levelBeforeActivity: 'number',
  delta: 'number',
  fallBackProgressionId: 'number',
  fallBackLevel: 'number',
  difficultyRating: 'WorkoutDifficultyRating',
  secondaryProgressions: ['SecondaryProgression[]', { converter: objectToString }],
  updated: 'DateTime',
});

/** The web service's verdicts on rides. */
export const classificationTable = defineTable('Classification', {
  id: 'string',
  isCutShort: 'boolean',
  isSynchronized: 'boolean',
  memberId: 'number',
  modelName: 'string',
  modelVersion: 'number',
  type: 'WorkoutRecordMlClassificationType',
  updated: 'DateTime',
  workoutRecordId: 'string',
});

/** The rides. Triggers copy each of them into the activity tables. */
export const workoutRecordTable = defineTable('WorkoutRecord', {
  id: 'string',
  activityType: 'ActivityType',
  appVersion: 'string | null',
  averagePower: 'number | null',
  clientSupportLevel: 'ClientSupportLevel',
  dateTime: 'DateTime',
  distance: 'number | null',
  duration: 'Duration',
  excludeFromPRs: 'boolean',
  ftp: 'number',
  groupWorkoutSessionId: 'string | null',
  hasPathCoordinates: 'boolean',
  hasPowerData: 'boolean',
  isDeleted: 'boolean',
  isOutside: 'boolean',
  isManualMatch: 'boolean',
  isSynchronized: 'boolean',
  isStable: 'boolean',
  kj: 'number | null',
  memberId: 'number',
  motivation: 'number | null',
  normalizedPower: 'number | null',
  notes: 'string | null',
  originalFtp: 'number',
  os: 'string',
  activeDuration: 'Duration | null',
  outsideElevationGain: 'number | null',
  outsideSpeedAvg: 'number | null',
  outsideSpeedMax: 'number | null',
  outsideWorkoutName: 'string | null',
  outsideSource: 'IntegrationTokenType | null',
  powerSource: 'string | null',
  stressEstimateType: 'StressEstimateType',
  stressEstimateValue: 'number | null',
  tss: 'number | null',
  updated: 'DateTime',
  useInTssScore: 'boolean',
  excludeFromKestrel: 'boolean | null',
  excludeFromProgressionHistory: 'boolean',
  workoutId: 'number | null',
  imagesLastGenerated: 'DateTime | null',
  recommendedFtp: 'number | null',
  postRideFtp: 'number | null',
});

/**
 * Follows the column definitions, so a new column appears here by itself. It then also becomes
 * part of `SentWorkoutRecord` unless it is omitted there by name or its name begins with
 * `outside`. `isOutside` does not begin that way, which is why it is listed separately.
 */
export type DbWorkoutRecord = RowOf<typeof workoutRecordTable>;

/** What a rider can change of a completed ride, wherever it was ridden. */
export const EDITABLE_FIELDS = [
  'ftp',
  'notes',
  'stressEstimateType',
  'stressEstimateValue',
  'useInTssScore',
  'excludeFromPRs',
  'excludeFromKestrel',
  'excludeFromProgressionHistory',
] as const satisfies (keyof DbWorkoutRecord)[];

/**
 * A union of the literal names in the list, which `as const` keeps from widening to `string`.
 * Adding a name to the list extends this type, and `satisfies` rejects a name that is not a
 * property of the ride record.
 */
export type EditableField = (typeof EDITABLE_FIELDS)[number];

/** What devices send of a ride. The rest is about their own copy, follows from the ride file, or came from outside. */
export type SentWorkoutRecord = Omit<
  DbWorkoutRecord,
  | 'hasPathCoordinates'
  | 'hasPowerData'
  | 'imagesLastGenerated'
  | 'isDeleted'
  | 'isOutside'
  | 'isStable'
  | 'isSynchronized'
  | `outside${string}`
>;

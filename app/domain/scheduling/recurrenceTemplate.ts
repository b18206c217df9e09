/*
 * Turns an activity into the template that a series stores for its occurrences, and a stored
 * template back into the columns of an activity. The two directions share `SharedColumn`, against
 * which both object literals are checked, so a new activity column does not compile until it is
 * either excluded there or handled in both functions. The template has its own units and forms:
 * durations in seconds, dates and times of day as ISO strings. Reading accepts more than writing
 * puts in, such as the actual results.
 */
import { type Duration, durationOf } from '@app/core/dates/DateTime';
import type { DbPlannedActivity } from '@app/data/tables/calendarTables';
import type { CalendarRecurrenceDataType } from '@app/data/tables/storedRecords';
import moment from 'moment';
import type { PlannedActivity } from '../calendar/PlannedActivity';
import { ifPresent, withoutAbsent } from '../entities/modelFields';
import type { SerializedWorkout } from '../workouts/Workout';

/** What a series gives to its occurrences. The rest is an occurrence's own, or comes from a plan or an event. */
type SharedColumn = Exclude<
  keyof DbPlannedActivity,
  | 'customPlanId'
  | 'date'
  | 'groupWorkoutRoomId'
  | 'id'
  | 'isManualComplete'
  | 'isRecoveryWeek'
  | 'originalDayOfWeek'
  | 'plannedActivityGroupId'
  | 'updated'
  | 'workoutRecordId'
  | `actual${string}`
>;

/** The template of a series whose occurrences are like the activity. */
export function mapActivityToSerialize(
  activity: PlannedActivity,
  workout: SerializedWorkout | null,
): CalendarRecurrenceDataType {
  // The keys are the capitalised column names, which the `satisfies` clause relies on. The workout
  // is passed in because it has to be loaded and serialised beforehand, and it is null when there
  // is none. Neither the plan, the group nor any result of the activity is copied, so later
  // occurrences do not inherit them.
  return {
    MemberId: activity.memberId,
    CreatorId: activity.creatorId,
    Created: activity.created.toISOString(),
    Name: activity.name,
    Date: activity.date.toISOString(),
    TimeOfDay: activity.timeOfDay?.toISOString() ?? null,
    Duration: activity.duration.asSeconds(),
    Notes: activity.notes,
    Distance: activity.distance,
    RacePriority: activity.racePriority,
    Discipline: activity.discipline,
    OriginalWorkoutId: activity.originalWorkoutId,
    StressEstimateType: activity.stressEstimateType,
    StressEstimateValue: activity.stressEstimateValue,
    Type: activity.type,
    WorkoutId: activity.workoutId,
    Workout: workout,
    OpenType: activity.openType,
  } satisfies CalendarRecurrenceDataType & Record<Capitalize<SharedColumn>, unknown>;
}

/** The fields of every occurrence. What the template lacks stays absent. */
export function readTemplate(template: CalendarRecurrenceDataType): Partial<DbPlannedActivity> {
  // Null, undefined and an empty string all give null, so a time of day that the template lacks is
  // cleared and not left out. A lacking `Duration` likewise becomes zero, and a workout id of 0
  // becomes null. A stored `Duration` of 5400 seconds is read as 5,400,000 milliseconds.
  const toDuration = (value?: Duration | string | null) => (value ? moment.duration(value) : null);
  return withoutAbsent({
    actualDistance: template.ActualDistance,
    actualDuration: toDuration(template.ActualDuration),
    actualNotes: template.ActualNotes,
    actualStressEstimateType: template.ActualStressEstimateType,
    actualStressEstimateValue: template.ActualStressEstimateValue,
    created: ifPresent(template.Created ?? undefined, moment.utc),
    updated: ifPresent(template.Updated ?? undefined, moment.utc),
    creatorId: template.CreatorId,
    memberId: template.MemberId,
    name: template.Name,
    notes: template.Notes,
    distance: template.Distance,
    duration: durationOf(1000 * (template.Duration ?? 0)),
    timeOfDay: toDuration(template.TimeOfDay),
    type: template.Type,
    racePriority: template.RacePriority,
    discipline: template.Discipline,
    stressEstimateType: template.StressEstimateType,
    stressEstimateValue: template.StressEstimateValue,
    openType: template.OpenType,
    plannedActivityGroupId: template.PlannedActivityGroupId,
    groupWorkoutRoomId: template.groupWorkoutRoomId,
    workoutId: template.WorkoutId || null,
    originalWorkoutId: template.OriginalWorkoutId || null,
  } satisfies Partial<Record<keyof DbPlannedActivity, unknown>> & Record<SharedColumn, unknown>);
}

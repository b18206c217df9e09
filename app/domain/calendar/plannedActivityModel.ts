import { stripTimezone } from '@app/core/dates/DateTime';
import {
  ApiTimeSpanFormat,
  formatDuration,
  parseOptionalTimeSpan,
  parseTimeSpan,
  TIME_OF_DAY_FORMAT,
} from '@app/core/dates/timeSpan';
import type { DbPlannedActivity } from '@app/data/tables/calendarTables';
import { ifPresent, parseInstant, withoutAbsent } from '../entities/modelFields';

type Fields = Omit<DbPlannedActivity, 'actualDuration' | 'created' | 'date' | 'duration' | 'timeOfDay' | 'updated'> & {
  actualDuration: string | null;
  created: string;
  date: string;
  duration: string;
  timeOfDay: string | null;
  updated: string;
};

/** A planned activity as the web service sends and takes it. */
export type PlannedActivityModel = { [Name in keyof Fields as Capitalize<Name>]: Fields[Name] };

/** Fields that the model lacks stay absent. */
export function toPartialEntity(model: Partial<PlannedActivityModel>): Partial<DbPlannedActivity> {
  return withoutAbsent({
    id: model.Id,
    actualDistance: model.ActualDistance,
    actualDuration: ifPresent(model.ActualDuration, parseOptionalTimeSpan),
    actualNotes: model.ActualNotes,
    actualStressEstimateType: model.ActualStressEstimateType,
    actualStressEstimateValue: model.ActualStressEstimateValue,
    created: ifPresent(model.Created, parseInstant),
    creatorId: model.CreatorId,
    date: ifPresent(model.Date, parseInstant),
    duration: ifPresent(model.Duration, parseTimeSpan),
    distance: model.Distance,
    groupWorkoutRoomId: model.GroupWorkoutRoomId,
    plannedActivityGroupId: model.PlannedActivityGroupId,
    isManualComplete: model.IsManualComplete,
    memberId: model.MemberId,
    name: model.Name,
    notes: model.Notes,
    openType: model.OpenType,
    racePriority: model.RacePriority,
    stressEstimateType: model.StressEstimateType,
    stressEstimateValue: model.StressEstimateValue,
    timeOfDay: ifPresent(model.TimeOfDay, parseOptionalTimeSpan),
    type: model.Type,
    updated: ifPresent(model.Updated, parseInstant),
    workoutId: model.WorkoutId,
    workoutRecordId: model.WorkoutRecordId,
    originalWorkoutId: model.OriginalWorkoutId,
    discipline: model.Discipline,
    customPlanId: model.CustomPlanId,
    originalDayOfWeek: model.OriginalDayOfWeek,
    isRecoveryWeek: model.IsRecoveryWeek,
  });
}

/** Ready for the constructor of `PlannedActivity`, which gives absent fields their defaults. */
export const toEntity = toPartialEntity;

export function toModel(activity: DbPlannedActivity): PlannedActivityModel {
  return {
    Id: activity.id,
    ActualDistance: activity.actualDistance,
    ActualDuration: activity.actualDuration && formatDuration(activity.actualDuration, ApiTimeSpanFormat),
    ActualNotes: activity.actualNotes,
    ActualStressEstimateType: activity.actualStressEstimateType,
    ActualStressEstimateValue: activity.actualStressEstimateValue,
    Created: activity.created.toISOString(),
    CreatorId: activity.creatorId,
    Date: stripTimezone(activity.date).toISOString(),
    Duration: formatDuration(activity.duration, ApiTimeSpanFormat),
    Distance: activity.distance,
    GroupWorkoutRoomId: activity.groupWorkoutRoomId,
    PlannedActivityGroupId: activity.plannedActivityGroupId,
    IsManualComplete: activity.isManualComplete,
    MemberId: activity.memberId,
    Name: activity.name,
    Notes: activity.notes,
    OpenType: activity.openType,
    RacePriority: activity.racePriority,
    StressEstimateType: activity.stressEstimateType,
    StressEstimateValue: activity.stressEstimateValue,
    TimeOfDay: activity.timeOfDay && formatDuration(activity.timeOfDay, TIME_OF_DAY_FORMAT),
    Type: activity.type,
    Updated: activity.updated.toISOString(),
    WorkoutId: activity.workoutId,
    WorkoutRecordId: activity.workoutRecordId,
    OriginalWorkoutId: activity.originalWorkoutId,
    Discipline: activity.discipline,
    CustomPlanId: activity.customPlanId,
    OriginalDayOfWeek: activity.originalDayOfWeek,
    IsRecoveryWeek: activity.isRecoveryWeek,
  };
}

/*
 * Keeps the records of workouts pushed to outside services and links them to the calendar. The
 * service turns each database row into an entity and hands itself to it. The entity's getters then
 * go through that service to the recurrence, planned activity and workout services and look up the
 * related object by id. These lookups are synchronous and load nothing, so the related entities
 * have to be in those services beforehand.
 */
import { inject } from '@app/core/container/inject';
import type { DateTime } from '@app/core/dates/DateTime';
import { ExternalWorkoutSyncRecordRepository } from '@app/data/repositories/plainRepositories';
import type { RowOf } from '@app/data/tables/DatabaseTable';
import { externalWorkoutSyncRecordTable } from '@app/data/tables/externalWorkoutTables';
import { IPlannedActivityServiceType } from '../calendar/IPlannedActivityService';
import type { PlannedActivity } from '../calendar/PlannedActivity';
import { MemberOwnedService } from '../entities/MemberOwnedService';
import { observableRow } from '../entities/observableRow';
import type { CalendarRecurrence } from '../scheduling/CalendarRecurrence';
import { ICalendarRecurrenceServiceType } from '../scheduling/CalendarRecurrenceService';
import type { Workout } from '../workouts/Workout';
import { IWorkoutServiceType } from '../workouts/WorkoutService';

type Row = RowOf<typeof externalWorkoutSyncRecordTable>;

/** The record of one push of a planned workout to an outside service. Its relations are null unless cached. */
export class ExternalWorkoutSyncRecord extends observableRow(externalWorkoutSyncRecordTable) {
  declare readonly service: ExternalWorkoutSyncRecordService;

  constructor(row: Row, service: ExternalWorkoutSyncRecordService) {
    super(row, {}, service);
  }

  get calendarRecurrence(): CalendarRecurrence | null {
    // Null has two meanings here: the record names no recurrence, or it names one that the other
    // service does not hold. Check calendarRecurrenceId to tell them apart.
    return this.service.calendarRecurrenceService.entities.get(this.calendarRecurrenceId ?? '') ?? null;
  }

  get plannedActivity(): PlannedActivity | null {
    return this.service.plannedActivityService.entities.get(this.plannedActivityId ?? '') ?? null;
  }

  get workout(): Workout | null {
    return this.service.workoutService.entities.get(this.workoutId) ?? null;
  }
}

export class ExternalWorkoutSyncRecordService extends MemberOwnedService<ExternalWorkoutSyncRecord, Row> {
  constructor(
    repository = inject(ExternalWorkoutSyncRecordRepository),
    readonly calendarRecurrenceService = inject(ICalendarRecurrenceServiceType),
    readonly plannedActivityService = inject(IPlannedActivityServiceType),
    readonly workoutService = inject(IWorkoutServiceType),
  ) {
    super(repository);
  }

  /** The records of one planned activity, or of one occurrence of a recurrence. They are not cached. */
  findRecordsByType(
    id: string,
    scheduledDate: DateTime,
    column: 'plannedActivityId' | 'calendarRecurrenceId',
  ): Promise<ExternalWorkoutSyncRecord[]> {
    // The computed key lets one query serve both columns: with 'plannedActivityId' and id 'a1' the
    // filter is { plannedActivityId: 'a1', scheduledDate }.
    return this.fetchDomain({ filter: { [column]: id, scheduledDate } });
  }

  createDomainEntity(row: Row): ExternalWorkoutSyncRecord {
    // Passing this service on is what lets the getters of the record reach the three related
    // services.
    return new ExternalWorkoutSyncRecord(row, this);
  }
}

/**
 * The class itself serves as the injection token, so no separate binding key is declared.
 */
export const IExternalWorkoutSyncRecordServiceType = ExternalWorkoutSyncRecordService;

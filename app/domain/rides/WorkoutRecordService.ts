import { inject } from '@app/core/container/inject';
import { type DateTime, utcNow } from '@app/core/dates/DateTime';
import { dayIdOf, toStoredDay, todayOf } from '@app/core/dates/StoredDay';
import type { QueryOptions } from '@app/data/query/Filter';
import { WorkoutRecordRepository } from '@app/data/repositories/WorkoutRecordRepository';
import type { DbWorkoutRecord } from '@app/data/tables/activityTables';
import { reaction } from 'mobx';
import { IPlannedActivityServiceType } from '../calendar/IPlannedActivityService';
import { DayByDayService } from '../entities/DayByDayService';
import { withoutAbsent } from '../entities/modelFields';
import { reloadAfterRoleSync } from '../levels/reloadAfterRoleSync';
import { MemberService } from '../member/MemberService';
import { IClassificationDomainServiceType, ISurveyResponseServiceType } from '../surveys/rideOutcomes';
import { ISyncServiceType } from '../sync/ISyncService';
import { IPartialWorkoutServiceType } from '../workouts/PartialWorkoutService';
import { IWorkoutServiceType } from '../workouts/WorkoutService';
import { UnsentRideEdits } from './UnsentRideEdits';
import { WorkoutRecord } from './WorkoutRecord';

/** The member's rides, by id and by the day on which they began in the member's time zone. */
export class WorkoutRecordService extends DayByDayService<WorkoutRecord, DbWorkoutRecord> {
  protected override readonly isStampedHere = true;

  constructor(
    repository = inject(WorkoutRecordRepository),
    readonly memberService = inject(MemberService),
    private readonly syncService = inject.lazy(ISyncServiceType),
    private readonly plannedActivities = inject.lazy(IPlannedActivityServiceType),
    private readonly workouts = inject.lazy(IWorkoutServiceType),
    private readonly summaries = inject.lazy(IPartialWorkoutServiceType),
    private readonly surveyResponses = inject.lazy(ISurveyResponseServiceType),
    private readonly classifications = inject.lazy(IClassificationDomainServiceType),
    private readonly unsentEdits = inject(UnsentRideEdits),
  ) {
    super(repository);
    reloadAfterRoleSync(this);
    reaction(
      () => memberService.timezoneId,
      () => this.entities.forEach((ride) => this.relist(ride)),
    );
  }

  get plannedActivityService() {
    return this.plannedActivities();
  }

  get workoutService() {
    return this.workouts();
  }

  get partialWorkoutService() {
    return this.summaries();
  }

  get surveyResponseService() {
    return this.surveyResponses();
  }

  get classificationService() {
    return this.classifications();
  }

  /** Includes the rides that are marked as deleted. */
  get workoutRecordDaysMap(): ReadonlyMap<string, readonly WorkoutRecord[]> {
    return this.dayMap;
  }

  getWorkoutRecordsForDay(dayId: string): WorkoutRecord[] {
    return this.entitiesOn(dayId).filter(({ isDeleted }) => !isDeleted);
  }

  fetchWorkoutRecords(options?: QueryOptions<DbWorkoutRecord>): Promise<WorkoutRecord[]> {
    return this.fetchEntities(options);
  }

  /** The start of the earliest ride on this device; without any, the start of the week six months ago. */
  async minDate(): Promise<DateTime> {
    return (await this.repository.extreme('MIN', 'dateTime')) ?? todayOf().subtract(6, 'months').startOf('week');
  }

  async getLatestWorkoutRecord(): Promise<WorkoutRecord | null> {
    await this.load();
    return this.entityList.reduce<WorkoutRecord | null>(
      (latest, ride) => (latest?.dateTime.isAfter(ride.dateTime) ? latest : ride),
      null,
    );
  }

  /** Rejects when the change cannot be stored, and then the ride stays as it was. An unknown id changes nothing. */
  async updateWorkoutRecordProps(id: string, props: Partial<DbWorkoutRecord>, resync = false): Promise<void> {
    console.debug('WorkoutRecordService.updateWorkoutRecordProps called', id, Object.keys(props));
    const ride = await this.get(id);
    if (!ride) return;
    // Only the given columns are written, because a synchronisation may be writing others.
    // An edit that is to be sent stays marked until it has been, so a later run sends it if this one cannot.
    const unsent = resync && { isSynchronized: false };
    const changes = { ...withoutAbsent(props), ...unsent, id, updated: props.updated ?? utcNow() };
    const isStored = await (changes.isSynchronized === false
      ? this.unsentEdits.store(changes, this._identifier)
      : this.repository.update(changes, this._identifier, true));
    if (!isStored) throw new Error(`Failed to update WorkoutRecord. ID: ${id}`);
    this.updateFromSync(ride, changes);
    if (resync) await this.syncService().resyncRide(id);
  }

  createDomainEntity(row: DbWorkoutRecord): WorkoutRecord {
    return new WorkoutRecord(row, this);
  }

  protected dayIdsOf({ renderDate }: WorkoutRecord): string[] {
    return [dayIdOf(toStoredDay(renderDate))];
  }
}

export const IWorkoutRecordServiceType = WorkoutRecordService;

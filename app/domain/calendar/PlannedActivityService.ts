/*
 * Keeps the member's planned activities in the cache and day index inherited from the base class,
 * and adds the rules that apply to them. Fields become entities in createDomainEntity. Both ways
 * into the cache, setEntity and updateFromSync, then check the year of the date, while dayIdsOf
 * names the day to list an activity under and isNewer helps settle which of two versions wins. The
 * related services are looked up lazily, through getters.
 */
import { inject } from '@app/core/container/inject';
import { type DateTime } from '@app/core/dates/DateTime';
import { dayIdOf, todayOf } from '@app/core/dates/StoredDay';
import { logWarning } from '@app/core/logging/failures';
import { PlannedActivityRepository } from '@app/data/repositories/plainRepositories';
import type { DbPlannedActivity } from '@app/data/tables/calendarTables';
import { DayByDayService } from '../entities/DayByDayService';
import { MemberService } from '../member/MemberService';
import { IExternalWorkoutSyncRecordServiceType } from '../outside-services/ExternalWorkoutSyncRecordService';
import { IWorkoutRecordServiceType } from '../rides/WorkoutRecordService';
import { IPartialWorkoutServiceType } from '../workouts/PartialWorkoutService';
import { IWorkoutServiceType } from '../workouts/WorkoutService';
import { PlannedActivity, type PlannedActivityFields } from './PlannedActivity';
import { isTempSyncMoment } from './tempSyncMoment';

/**
 * Both bounds are inclusive and compared with the UTC year: 1900-01-01 and 2200-12-31 pass,
 * 1899-12-31 and 2201-01-01 do not.
 */
const FIRST_YEAR = 1900;
const LAST_YEAR = 2200;

/** The member's planned activities, by id and by day. Ask for it with `IPlannedActivityServiceType`. */
export class PlannedActivityService extends DayByDayService<PlannedActivity, DbPlannedActivity> {
  constructor(
    repository = inject(PlannedActivityRepository),
    readonly memberService = inject(MemberService),
    private readonly rides = inject.lazy(IWorkoutRecordServiceType),
    private readonly workouts = inject.lazy(IWorkoutServiceType),
    private readonly summaries = inject.lazy(IPartialWorkoutServiceType),
    private readonly syncRecords = inject.lazy(IExternalWorkoutSyncRecordServiceType),
  ) {
    super(repository);
  }

  /**
   * The constructor receives a function, which is called here at access, so building this service
   * does not yet ask for the other one. The three getters below work the same way.
   */
  get workoutRecordService() {
    return this.rides();
  }

  get workoutService() {
    return this.workouts();
  }

  get partialWorkoutService() {
    return this.summaries();
  }

  get externalWorkoutSyncRecordService() {
    return this.syncRecords();
  }

  get plannedActivitiesMap(): ReadonlyMap<string, readonly PlannedActivity[]> {
    return this.dayMap;
  }

  getPlannedActivitiesForDay(dayId: string): readonly PlannedActivity[] {
    return this.entitiesOn(dayId);
  }

  /** The member's latest planned date; without any, the end of the week two years from now. */
  async maxDate(): Promise<DateTime> {
    // The query is limited to the member's own rows, so a later date in another member's calendar
    // has no influence.
    const latest = await this.repository.extreme('MAX', 'date', { memberId: this.memberId });
    return latest ?? todayOf(this.memberService).add(2, 'years').endOf('week');
  }

  createDomainEntity(fields: Partial<PlannedActivityFields>): PlannedActivity {
    return new PlannedActivity(fields, this);
  }

  /**
   * An activity with an unusable date is handed back to the caller but never reaches the cache or
   * the day index.
   */
  override setEntity(activity: PlannedActivity): PlannedActivity {
    return hasUsableDate(activity) ? super.setEntity(activity) : activity;
  }

  /**
   * The update is applied in place first, so the check sees the new date. An entity that was fine
   * before is dropped if the update moved it out of range.
   */
  override updateFromSync(cached: PlannedActivity, source: object): void {
    super.updateFromSync(cached, source);
    if (!hasUsableDate(cached)) this.unsetEntity(cached.id);
  }

  protected dayIdsOf({ date }: PlannedActivity): string[] {
    return [dayIdOf(date)];
  }

  /**
   * A cached row with a provisional sync moment never counts as newer, so its real version
   * replaces it whatever the two timestamps say.
   */
  protected override isNewer(cached: DateTime, incoming: DateTime): boolean {
    return !isTempSyncMoment(cached) && super.isNewer(cached, incoming);
  }
}

function hasUsableDate({ id, date }: PlannedActivity): boolean {
  // The clone matters because utc() changes the moment it is called on. Read in a zone west of
  // Greenwich, midnight UTC of 1900-01-01 would fall in 1899.
  const year = date.clone().utc().year();
  if (year >= FIRST_YEAR && year <= LAST_YEAR) return true;
  logWarning('Bad PlannedActivity date', date.toISOString(), id);
  return false;
}

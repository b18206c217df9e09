/*
 * Loads planned activities, rides, other sports, annotations, fitness values and plan phases, and
 * keeps the date bounds that a calendar may show. init fills the first window, and later requests
 * widen it through extend. Both run in one queue, so each load sees the bounds that the previous
 * one set. Observers get new maps and bounds by replacement, while planned activities, rides and
 * annotations stay in their own services. After init, two reactions follow the synchronisation and
 * the member's roles until dispose stops them.
 */
import { inject } from '@app/core/container/inject';
import { type DateTime } from '@app/core/dates/DateTime';
import { dayIdOf, toStoredDay, todayOf } from '@app/core/dates/StoredDay';
import { ActivityType, BiometricType } from '@app/core/enumerations';
import { TaggedLogger } from '@app/core/logging/TaggedLogger';
import { MessageBus } from '@app/core/messages/MessageBus';
import { trackedAction } from '@app/core/messages/trackedAction';
import { DbContext } from '@app/data/context/DbContext';
import type { Grouping } from '@app/data/context/QueryMap';
import type { Activity } from '@app/data/entities/Activity';
import type { CustomPlanPhase } from '@app/data/entities/CustomPlanPhase';
import type { FitnessThreshold } from '@app/data/entities/FitnessThreshold';
import type { ActivityProgression, MemberBiometric } from '@app/data/entities/plainEntities';
import { OneAtATime } from '@platform/scheduling/OneAtATime';
import { makeObservable, observableRef, reaction, runInAction } from 'mobx';
import moment from 'moment-timezone';
import { DaylampService, type DaylampStatus } from '../day-colors/DaylampService';
import { MemberService } from '../member/MemberService';
import { Roles } from '../member/Roles';
import { ExternalWorkoutLedgerService } from '../outside-services/ExternalWorkoutLedgerService';
import { IWorkoutRecordServiceType } from '../rides/WorkoutRecordService';
import { ICalendarRecurrenceServiceType } from '../scheduling/CalendarRecurrenceService';
import { ISyncServiceType } from '../sync/ISyncService';
import { IPartialWorkoutServiceType } from '../workouts/PartialWorkoutService';
import { IAnnotationServiceType } from './AnnotationService';
import { IPlannedActivityServiceType } from './IPlannedActivityService';

const WEEKS_BEFORE = 2;
const WEEKS_AFTER = 4;
const WEEKS_PER_LOAD = 4;
const WEIGHT_TYPES = [BiometricType.WeightRecord, BiometricType.WeightChange];

/** Both ends are in UTC and belong to the window. */
interface DateWindow {
  readonly start: DateTime;
  readonly end: DateTime;
}

/**
 * Loads what the calendar shows for a window of dates that never shrinks. Each screen that shows days has its own
 * instance, with a data context that keeps the lookups current.
 */
export class CalendarDomainService {
  /** A bound moves once the days up to it are loaded, so a failed load leaves no empty days behind. */
  start: DateTime;
  end: DateTime;
  /** The dates that the calendar offers to jump to. */
  minDate: DateTime;
  maxDate: DateTime;

  /** Activities of every sport but cycling. All three maps are keyed by the day in the member's time zone. */
  activitiesDateMap: Grouping<Activity, string> = new Map();
  fitnessThresholds: Grouping<FitnessThreshold, string> = new Map();
  memberWeights: Grouping<MemberBiometric, string> = new Map();
  customPlanPhases: readonly CustomPlanPhase[] | null = null;

  private isInitialised = false;
  private isDisposed = false;
  /** Each load starts from the bounds that the last one left. */
  private readonly loads = new OneAtATime();
  private readonly watchers: (() => void)[] = [];

  constructor(
    private readonly db = inject(DbContext),
    private readonly members = inject(MemberService),
    private readonly plannedActivities = inject(IPlannedActivityServiceType),
    private readonly recurrences = inject(ICalendarRecurrenceServiceType),
    private readonly rides = inject(IWorkoutRecordServiceType),
    private readonly annotations = inject(IAnnotationServiceType),
    private readonly summaries = inject(IPartialWorkoutServiceType),
    private readonly daylamp = inject(DaylampService),
    private readonly ledger = inject(ExternalWorkoutLedgerService),
    private readonly sync = inject(ISyncServiceType),
    private readonly bus = inject(MessageBus),
    private readonly logger = inject(TaggedLogger, 'CalendarDomainService'),
  ) {
    const today = todayOf(members);
    // The window is computed before the next line, because startOf and add change `today` in
    // place. On 12 June 2024, maxDate becomes 1 January 2026.
    const { start, end } = windowAround(today);
    this.maxDate = today.startOf('year').add(2, 'years');
    // Both fields hold the same moment here. Bounds are therefore replaced and not altered in
    // place, which observableRef would not notice either.
    this.minDate = this.start = start;
    this.end = end;
    makeObservable(this, {
      start: observableRef,
      end: observableRef,
      minDate: observableRef,
      maxDate: observableRef,
      activitiesDateMap: observableRef,
      fitnessThresholds: observableRef,
      memberWeights: observableRef,
      customPlanPhases: observableRef,
    });
  }

  /** Does its work once. After a failure it may be called again. */
  init(): Promise<void> {
    return this.loads.run(async () => {
      if (this.isInitialised) return;
      this.daylamp.fetchInBackground(todayOf(this.members));
      // One failure rejects the whole, and isInitialised stays false, so the next init starts all
      // of these again.
      await Promise.all([
        this.loadOfferedDates(),
        this.load(this.start, this.end),
        this.loadFitness(),
        this.reloadCustomPlanPhase(),
        this.recurrences.load(),
        this.annotations.load(),
        this.ledger.load(),
      ]);
      // dispose may have been called while the loads ran. Reactions started after it would have
      // nobody to stop them.
      if (!this.isDisposed) this.watchers.push(this.watchRoles(), this.watchSynchronisation());
      this.isInitialised = true;
    });
  }

  dispose(): void {
    this.isDisposed = true;
    // splice empties the list, so a second call has nothing left to stop.
    for (const stop of this.watchers.splice(0)) stop();
  }

  getDaylampByDate(date: DateTime): DaylampStatus | null {
    return this.daylamp.getDayStatus(date);
  }

  /** What the ride did to the member's level. Observable. */
  progressionOf(rideId: string): ActivityProgression | null {
    return this.db.activityProgressions.getFromCache(rideId) ?? null;
  }

  loadMoreFuture(calledBy: string): Promise<void> {
    return this.extend(calledBy, () => ({ end: this.end.clone().add(WEEKS_PER_LOAD, 'weeks') }));
  }

  loadMorePast(calledBy: string): Promise<void> {
    return this.extend(calledBy, () => ({ start: this.start.clone().subtract(WEEKS_PER_LOAD, 'weeks') }));
  }

  ensureLoaded(date: DateTime, calledBy: string): Promise<void> {
    // A date on either bound counts as loaded, and the empty answer makes extend stop early. For a
    // date outside, the days between it and the window are loaded too, so no gap arises.
    return this.extend(calledBy, () => (date.isBetween(this.start, this.end, null, '[]') ? {} : windowAround(date)));
  }

  loadDates(start: DateTime, end: DateTime, calledBy: string): Promise<void> {
    return this.extend(calledBy, () => ({ start: start.clone().utc(), end: end.clone().utc() }));
  }

  async reloadCustomPlanPhase(): Promise<void> {
    const phases = await this.db.customPlanPhase.include((phase) => phase.plan?.planCategory).toArrayAsync();
    runInAction(() => (this.customPlanPhases = phases));
  }

  /**
   * Takes a function, because the bounds may move while the request waits its turn. Two quick
   * calls of loadMoreFuture thus reach eight weeks further, where values computed at the call
   * would ask for the same four twice.
   */
  private extend(calledBy: string, wanted: () => Partial<DateWindow>): Promise<void> {
    return this.loads.run(async () => {
      const asked = wanted();
      const start = moment.min(this.start, asked.start ?? this.start);
      const end = moment.max(this.end, asked.end ?? this.end);
      const [isEarlier, isLater] = [start.isBefore(this.start), end.isAfter(this.end)];
      // A request inside the window leaves both bounds as they are, so neither a load nor a
      // message follows.
      if (!isEarlier && !isLater) return;
      if (isEarlier) this.daylamp.fetchInBackground(start);
      // Loads just the new part when one side grows: with an end of 14 July, four more weeks load
      // 14 July to 11 August. When both sides grow, it loads from the new start to the new end,
      // including the days already there.
      await this.load(isEarlier ? start : this.end, isLater ? end : this.start);
      runInAction(() => {
        if (isEarlier) this.start = start;
        if (isLater) this.end = end;
        this.offer(start, end);
      });
      const changed = isEarlier && isLater ? 'both' : isEarlier ? 'start' : 'end';
      // Clones, so that a subscriber who changes a moment does not move the bounds.
      const value = { start: start.clone(), end: end.clone(), changed, calledBy };
      void this.bus.publish(trackedAction('CalendarLoadMore', value));
    });
  }

  private async loadOfferedDates(): Promise<void> {
    this.offer(...(await Promise.all([this.rides.minDate(), this.plannedActivities.maxDate()])));
  }

  private offer(earliest: DateTime, latest: DateTime): void {
    runInAction(() => {
      if (earliest.isBefore(this.minDate)) this.minDate = earliest;
      if (latest.isAfter(this.maxDate)) this.maxDate = latest;
    });
  }

  private async load(from: DateTime, to: DateTime): Promise<void> {
    // The member's days begin up to 14 hours before or after those of UTC.
    const between = { low: toStoredDay(from).subtract(1, 'day'), high: toStoredDay(to).add(2, 'days') };
    // The upper end is two days on, one for the last day itself and one for the zones. For the
    // other sports the condition stands twice, in the query and as the filter of the map, which
    // also leaves out deleted rows.
    const [planned, rides, activities] = await Promise.all([
      this.plannedActivities.fetchEntities({ filter: { date: { between } } }),
      this.rides.fetchEntities({ filter: { dateTime: { between } } }),
      this.db.activities
        .where(({ type, dateTime }) =>
          type.isAbove(ActivityType.Cycling).and(dateTime.isAtLeast(between.low)).and(dateTime.isAtMost(between.high)),
        )
        .include(
          (activity) => activity.runningActivity,
          (activity) => activity.matchedPlannedActivity,
          (activity) => activity.metrics,
        )
        .toMap(this.dayOfActivity, ({ type, isDeleted }) => type > ActivityType.Cycling && !isDeleted),
    ]);
    // Row heights depend on these two, so they are in place before the days appear.
    const workoutIds = new Set([...planned, ...rides].flatMap(({ workoutId }) => workoutId ?? []));
    // Neither result is used here. The progressions land in the cache that progressionOf reads,
    // and the set has each workout asked for once, however many days repeat it.
    await Promise.all([
      this.db.activityProgressions.where(({ id }) => id.isIn(rides.map((ride) => ride.id))).toArrayAsync(),
      this.summaries.batchGetByIds([...workoutIds]),
    ]);
    // The map takes the place of the earlier one, so it has to hold the days of previous loads as
    // well. The filter given to toMap therefore names no dates.
    runInAction(() => (this.activitiesDateMap = activities));
  }

  private async loadFitness(): Promise<void> {
    const dayOf = ({ updated }: { readonly updated: DateTime }) => this.dayIdAt(updated);
    const [thresholds, weights] = await Promise.all([
      this.db.fitnessThresholds.orderBy(({ updated }) => [updated]).toMap(dayOf),
      this.db.memberBiometrics
        .where(({ type }) => type.isIn(WEIGHT_TYPES))
        .orderBy(({ updated }) => [updated])
        .toMap(dayOf, ({ type }) => WEIGHT_TYPES.includes(type)),
    ]);
    runInAction(() => {
      this.fitnessThresholds = thresholds;
      this.memberWeights = weights;
    });
  }

  /** The data context keeps one live map for each key function, so every load must pass this same one. */
  private readonly dayOfActivity = ({ dateTime }: Activity) => this.dayIdAt(dateTime);

  /**
   * 03:00 UTC on 13 June is 20:00 on the 12th in Los Angeles, so a run at that time is filed under
   * 2024-06-12 for a member there.
   */
  private dayIdAt(instant: DateTime): string {
    return dayIdOf(toStoredDay(moment.tz(instant, this.members.timezoneId)));
  }

  /** On a new device, years of rides may arrive while the calendar is open. */
  private watchSynchronisation(): () => void {
    return reaction(
      () => this.sync.isFullSyncInProgress || this.sync.isCustomPlanPhasesSyncInProgress,
      (isRunning) => {
        // Runs when both synchronisations have ended, because the watched value stays true while
        // either goes on. Nobody awaits the result, so failures are logged here.
        if (!isRunning) Promise.all([this.loadOfferedDates(), this.reloadCustomPlanPhase()]).catch(this.logFailure);
      },
    );
  }

  private readonly logFailure = (failure: unknown) => this.logger.log('failed:', failure);

  /** Without the role, a member has rides and runs only. The roles are not known before the first synchronisation. */
  private watchRoles(): () => void {
    const { members, sync } = this;
    // Runs at once as well as on a change, because the condition may already hold when init gets
    // here, and a reaction does not report its first value by itself.
    return reaction(
      () => sync.isPrimeSyncComplete && !!members.member && !members.roles.has(Roles.AppAllActivityTypes),
      (lacksRole) => {
        if (lacksRole) this.deleteOtherSports().catch(this.logFailure);
      },
      { fireImmediately: true },
    );
  }

  private async deleteOtherSports(): Promise<void> {
    const { activities } = this.db;
    // The numeric order of ActivityType decides what goes: load takes the types above Cycling, and
    // this query those from Swimming up. A type's number therefore settles whether a member
    // without the role keeps it.
    const others = await activities.where(({ type }) => type.isAtLeast(ActivityType.Swimming)).toArrayAsync();
    if (others.length > 0) await activities.repository.deleteByIdBatch(others.map(({ id }) => id));
  }
}

/**
 * For Wednesday 12 June 2024 this gives Monday 27 May to the end of Sunday 14 July, seven full
 * weeks. The clones keep the caller's date unchanged.
 */
function windowAround(date: DateTime): DateWindow {
  return {
    start: date.clone().utc().startOf('isoWeek').subtract(WEEKS_BEFORE, 'weeks'),
    end: date.clone().utc().endOf('isoWeek').add(WEEKS_AFTER, 'weeks'),
  };
}

/*
 * Holds what the panel of a completed ride displays and carries out its actions: re-sync, deletion
 * and the move to the workout player. On opening, the recording and the progression rows are read
 * together and published with the ride in one step; the getters derive from these fields what may
 * be shown or done. Re-sync and deletion share the sync status as a lock: either starts only from
 * None and sets Pending before its first await. Failures of both are told in the calendar banner.
 */
import { SidePanelService } from '@app/components/side-panel/SidePanelService';
import { inject } from '@app/core/container/inject';
import { utcNow } from '@app/core/dates/DateTime';
import { AsyncStatus, WorkoutRecordMlClassificationType } from '@app/core/enumerations';
import { ITaggedLoggerType } from '@app/core/logging/TaggedLogger';
import { toSurveyWorkoutType } from '@app/core/training/surveyTypes';
import { isOpenerTypeId, RAMP_TEST_ID } from '@app/core/training/workoutIds';
import { tStr } from '@app/core/translation/tStr';
import { DbContext } from '@app/data/context/DbContext';
import type { ActivityProgression } from '@app/data/entities/plainEntities';
import { IPlannedActivityServiceType } from '@app/domain/calendar/IPlannedActivityService';
import { MemberService } from '@app/domain/member/MemberService';
import { Roles } from '@app/domain/member/Roles';
import { ActivityDataService } from '@app/domain/rides/ActivityDataService';
import type { WorkoutRecord } from '@app/domain/rides/WorkoutRecord';
import { WorkoutRecordDetailsService } from '@app/domain/rides/WorkoutRecordDetailsService';
import { IWorkoutRecordServiceType } from '@app/domain/rides/WorkoutRecordService';
import { RideMatchingService } from '@app/domain/scheduling/RideMatchingService';
import { ICalendarBannerType } from '@app/domain/scheduling/schedulingFeedback';
import { IMemberSettingServiceType } from '@app/domain/settings/IMemberSettingService';
import { MemberSettingKey } from '@app/domain/settings/MemberSettingKey';
import { IClassificationDomainServiceType } from '@app/domain/surveys/rideOutcomes';
import { ISyncServiceType } from '@app/domain/sync/ISyncService';
import type { Workout } from '@app/domain/workouts/Workout';
import type { CyclingData } from '@app/formats/ride-file/CyclingData';
import { NavigationService } from '@app/navigation/NavigationService';
import { action, computed, makeObservable, observable, observableRef, runInAction } from 'mobx';
import { calculateStats, type RideStats } from './rideStats';

/** The panel waits this long for a re-sync, which goes on afterwards in any case. */
const RESYNC_PATIENCE = 2000;
/** After a re-sync, neither another nor a deletion can start for this long. */
const RESYNC_REST = 2000;

/** The data and the actions of the panel of one completed ride. */
export class CalendarCompletedWorkoutDetailsViewModel {
  workoutRecord: WorkoutRecord | null = null;
  cyclingData: CyclingData | null = null;
  /** The status of a re-sync or a deletion. */
  syncStatus = AsyncStatus.None;
  showEditSurvey = false;

  /** By the ride's id. The map is live, so a row that a synchronisation brings appears in it. */
  private progressions: ReadonlyMap<string, readonly ActivityProgression[]> | null = null;

  constructor(
    private readonly members = inject(MemberService),
    private readonly settings = inject(IMemberSettingServiceType),
    private readonly details = inject(WorkoutRecordDetailsService),
    private readonly rides = inject(IWorkoutRecordServiceType),
    private readonly navigation = inject(NavigationService),
    private readonly sync = inject(ISyncServiceType),
    private readonly panels = inject(SidePanelService),
    private readonly matching = inject(RideMatchingService),
    private readonly files = inject(ActivityDataService),
    private readonly plannedActivities = inject(IPlannedActivityServiceType),
    private readonly classifications = inject(IClassificationDomainServiceType),
    private readonly banner = inject(ICalendarBannerType),
    private readonly context = inject(DbContext),
    private readonly logger = inject(ITaggedLoggerType, 'CalendarCompletedWorkoutDetailsViewModel'),
  ) {
    // The ride, the recording and the map are observed by reference: replacing one redraws the
    // panel, while changes inside it are not tracked here. The type argument names the two private
    // members, which the compiler would otherwise reject. As a computed value, stats is worked out
    // again only when the recording is replaced, as long as something observes it.
    makeObservable<this, 'progressions' | 'setSyncStatus'>(this, {
      workoutRecord: observableRef,
      cyclingData: observableRef,
      progressions: observableRef,
      syncStatus: observable,
      showEditSurvey: observable,
      stats: computed,
      setSyncStatus: action,
      setShowEditSurvey: action,
    });
  }

  async init(ride: WorkoutRecord, opensOnSurvey = false): Promise<void> {
    this.logger.log('Initializing CalendarCompletedWorkoutDetailsViewModel');
    // Set ahead of the first await, so that the flag is in place by the time the recording
    // arrives.
    this.setShowEditSurvey(opensOnSurvey);
    // The four loads run side by side, and one rejection rejects init. The last two are awaited
    // for their effect alone: their results are dropped, and the classification is later read from
    // the ride itself.
    const [cyclingData, progressions] = await Promise.all([
      this.files.readData(ride.id),
      this.context.activityProgressions.where(({ id }) => id.equals(ride.id)).toMap(({ id }) => id),
      this.classifications.get(ride.id),
      this.plannedActivities.load(),
    ]);
    // One action for the three fields, so that no observer runs with the recording present and the
    // ride still null.
    runInAction(() => {
      this.workoutRecord = ride;
      this.cyclingData = cyclingData;
      this.progressions = progressions;
    });
    this.logger.log('Initialization complete for CalendarCompletedWorkoutDetailsViewModel');
  }

  get stats(): RideStats {
    return calculateStats(this.cyclingData?.workoutData ?? []);
  }

  /** A ride that followed no workout takes that of its planned activity. */
  get workout(): Workout | null {
    return this.workoutRecord?.lazyWorkout ?? this.workoutRecord?.lazyMatchedActivityWorkout ?? null;
  }

  /**
   * Null without a loaded ride or a row for it. Should the ride have several rows, the first is
   * taken.
   */
  get activityProgression(): ActivityProgression | null {
    return (this.workoutRecord && this.progressions?.get(this.workoutRecord.id)?.[0]) ?? null;
  }

  get isEarlyAccess(): boolean {
    return this.members.roles.has(Roles.RidegradesV2EarlyAccess);
  }

  /** The ride's classification and levels may still be on their way. */
  get isAwaitingResults(): boolean {
    // Any running sync action counts, not just one that concerns this ride.
    return this.sync.currentSyncAction !== null;
  }

  /** A first download brings the answers after the classifications. */
  get isAwaitingAnswer(): boolean {
    // Three things must hold together: no stored answer, a running sync, and an initial full sync
    // that has not completed. OutcomeDetails then holds back even a classification it already has.
    const isAnswered = !!this.workoutRecord?.lazySurveyResponse?.lazySurveyOption;
    return !isAnswered && this.isAwaitingResults && !this.settings.value(MemberSettingKey.IsInitialFullSyncComplete);
  }

  get isExcludedFromSurvey(): boolean {
    const ride = this.workoutRecord;
    if (!ride || ride.isFTPTest || ride.isIntroRide || ride.lazyWorkout?.isFreeRide) return true;
    const type = ride.lazyWorkout?.type;
    // The typeof check lets a type of 0 through, which a plain truth check would drop. Openers are
    // excluded unless the member has early access.
    return typeof type === 'number' && isOpenerTypeId(type) && !this.isEarlyAccess;
  }

  get canUpdateSurvey(): boolean {
    const ride = this.workoutRecord;
    // A ride 6 days and 23 hours old is under one week and passes; at 7 full days the difference
    // reaches 1 and the answer is false.
    if (!ride || this.isExcludedFromSurvey || utcNow().diff(ride.dateTime, 'weeks') >= 1) return false;
    // Without a classification, type and isCutShort are undefined, and toSurveyWorkoutType has
    // only the progression id to go by.
    const { type, isCutShort } = ride.lazyClassification ?? {};
    const hasSurvey = toSurveyWorkoutType(ride.lazyWorkout?.progressionId, type, isCutShort) !== null;
    return hasSurvey && type !== WorkoutRecordMlClassificationType.NotStarted;
  }

  /** The recording stopped before the workout's last interval ended. */
  get isResumableInWorkoutPlayer(): boolean {
    const { workout, cyclingData } = this;
    if (!workout || !cyclingData || workout.id === RAMP_TEST_ID) return false;
    // A recording without samples counts as ending at tick 0. With a last sample at 3000 and
    // intervals that end at 2700 and 3600 the ride is resumable, since 3600 > 3000; with a last
    // sample at 3600 it is not, as the comparison is strict. Intervals marked isFake are left out.
    const lastTick = cyclingData.workoutData.at(-1)?.ticks ?? 0;
    return cyclingData.courseIntervalData.some(({ isFake, end }) => !isFake && end > lastTick);
  }

  setShowEditSurvey(isShown: boolean): void {
    this.showEditSurvey = isShown;
  }

  loadWorkout(): void {
    // The getter falls back to the planned activity's workout, so this also works for a ride that
    // followed none.
    const { workout } = this;
    if (workout) this.panels.leaveFor(() => this.navigation.navigateTo.workoutPlayer({ id: workout.id }));
  }

  resume(): void {
    const { workoutRecord: ride } = this;
    if (ride) this.panels.leaveFor(() => this.navigation.navigateTo.workoutPlayer({ id: ride.id }));
  }

  async resync(): Promise<void> {
    // No await separates this check from Pending, so a second tap finds the lock taken and
    // returns.
    if (this.syncStatus !== AsyncStatus.None || !this.workoutRecord) return;
    this.setSyncStatus(AsyncStatus.Pending);
    const { id } = this.workoutRecord;
    // A rejection becomes false, so the status still moves on from Pending and the panel does not
    // stay in its loading state.
    const isDone = await this.sync.resyncRide(id, RESYNC_PATIENCE).catch(() => false);
    // The ride may have been continued on another device.
    const cyclingData = isDone ? await this.files.readData(id).catch(() => null) : null;
    // If the file cannot be read, the panel keeps the recording it has.
    if (cyclingData) runInAction(() => (this.cyclingData = cyclingData));
    this.setSyncStatus(isDone ? AsyncStatus.Success : AsyncStatus.Error);
    if (!isDone) this.banner.show(tStr('Error re-syncing ride. Please try again.'), true);
    setTimeout(() => this.setSyncStatus(AsyncStatus.None), RESYNC_REST);
  }

  /** Tells the outcome in a banner. Resolves with whether the ride is gone; the caller then closes the panels. */
  async deleteRide(): Promise<boolean> {
    if (this.syncStatus !== AsyncStatus.None || !this.workoutRecord) return false;
    this.setSyncStatus(AsyncStatus.Pending);
    // The failure is logged and turned into false, so the banner and the return to None below
    // follow in either case.
    const isDeleted = await this.remove(this.workoutRecord).catch((failure: unknown) => {
      this.logger.log('The ride was not deleted:', failure);
      return false;
    });
    if (isDeleted) {
      this.banner.show(tStr('Workout Deleted from Calendar'), false, 'completedWorkoutDeletedBanner');
    } else {
      this.banner.show(tStr('An error occurred while deleting a workout from your calendar'), true);
    }
    this.setSyncStatus(AsyncStatus.None);
    return isDeleted;
  }

  /**
   * Takes a ride that is already gone as deleted. Otherwise the link to its planned activity is
   * removed first; if that rejects, the ride is not deleted.
   */
  private async remove({ id, matchedActivity }: WorkoutRecord): Promise<boolean> {
    // Another device has deleted it while the panel was open.
    if (!(await this.rides.get(id))) return true;
    if (matchedActivity) await this.matching.removeRideAssociationByActivity(matchedActivity);
    const isDeleted = await this.details.deleteWorkoutRecord(id);
    // The next launch would otherwise offer to resume the deleted ride.
    if (isDeleted && this.settings.value(MemberSettingKey.CrashedRideId) === id) {
      await this.settings.addOrUpdate(MemberSettingKey.CrashedRideId, null);
    }
    return isDeleted;
  }

  /**
   * An action of its own because it is called after awaits and from a timer, where MobX would by
   * default warn about a bare assignment to observed state.
   */
  private setSyncStatus(status: AsyncStatus): void {
    this.syncStatus = status;
  }
}

/** What the sections of the panel get once the ride is loaded. */
export interface RideSectionProps {
  /**
   * Given beside the view model, whose own workoutRecord can be null, so that the sections need no
   * check.
   */
  readonly ride: WorkoutRecord;
  readonly viewModel: CalendarCompletedWorkoutDetailsViewModel;
}

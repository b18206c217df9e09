import { OnlineService } from '@app/api/OnlineService';
import { inject } from '@app/core/container/inject';
import { type DateTime, getLocalNow } from '@app/core/dates/DateTime';
import { type StoredDay, latestOf, todayOf } from '@app/core/dates/StoredDay';
import { DayColor } from '@app/core/enumerations';
import { TaggedLogger } from '@app/core/logging/TaggedLogger';
import { delay } from '@app/core/tools/timing';
import { EntityChangeManager } from '@app/data/changes/EntityChangeManager';
import { LatestOnly } from '@platform/scheduling/LatestOnly';
import { action, makeObservable, observable, observableRef, reaction, runInAction } from 'mobx';
import { IAnnotationServiceType } from '../../calendar/AnnotationService';
import { IPlannedActivityServiceType } from '../../calendar/IPlannedActivityService';
import type { PlannedActivity } from '../../calendar/PlannedActivity';
import { DaylampService } from '../../day-colors/DaylampService';
import { CyclingRungmarkService } from '../../levels/CyclingRungmarkService';
import { MemberService } from '../../member/MemberService';
import { emptyAtSignOut } from '../../session/MemberCache';
import { IMemberSettingServiceType } from '../../settings/IMemberSettingService';
import { MemberSettingKey } from '../../settings/MemberSettingKey';
import { ISurveyResponseServiceType } from '../../surveys/rideOutcomes';
import { ISyncServiceType, SyncState } from '../../sync/ISyncService';
import { IPartialWorkoutServiceType } from '../../workouts/PartialWorkoutService';
import { type AdaptDay, isAdaptedDay, previewDays } from './adaptPairs';
import { type AdaptStatus, PlanAdaptationService } from './PlanAdaptationService';
import { WorkoutRecordStatusService } from './WorkoutRecordStatusService';

export enum AdaptationCheckNotification {
  Checking = 0,
  AdaptationsPending = 1,
  NoAdaptations = 2,
  NoCheckRequired = 3,
}

const { Checking, AdaptationsPending, NoAdaptations, NoCheckRequired } = AdaptationCheckNotification;

/** A check waits this many milliseconds before it asks, so that the rider can read its notice. */
const ADAPTATION_FETCH_DELAY = 1500;
/** The notice that nothing needs adapting fades after this many milliseconds. */
export const ADAPTATION_FADE_DELAY = 3100;
const DAYS_AHEAD = 14;

/** Asks whether the member's plan should adapt, holds the adaptation that is offered, and carries out the decision. */
export class PlanAdaptationViewModel {
  static readonly singleton = true;

  status: AdaptationCheckNotification = NoCheckRequired;
  /** True while an adaptation is being accepted. */
  isLoading = false;
  adaptationFailed = false;
  /** The preview. It outlives a decision, because the panel still shows it while it slides away. */
  activityPairsGroupedData: readonly AdaptDay[] = [];
  readonly deletedWorkoutsToKeep = observable.set<string>();

  private adaptStatus: AdaptStatus | null = null;
  /** The next day calls for another one: what was left out today counts as missed. */
  private dayOfOffer: StoredDay | null = null;
  /** The rider has accepted or skipped the last offer. Until then, a renewed offer preserves what the rider keeps. */
  private isDecided = false;
  /** The activities that carry the mark of a pending adaptation. */
  private marked: readonly PlannedActivity[] = [];
  /** A check could not ask the web service, and runs again when it can. */
  private isCheckOwed = false;
  /** A check that has been overtaken changes nothing. */
  private readonly checks = new LatestOnly();

  constructor(
    private readonly service = inject(PlanAdaptationService),
    private readonly plannedActivities = inject(IPlannedActivityServiceType),
    private readonly summaries = inject(IPartialWorkoutServiceType),
    private readonly daylamp = inject(DaylampService),
    private readonly members = inject(MemberService),
    private readonly settings = inject(IMemberSettingServiceType),
    sync = inject(ISyncServiceType),
    private readonly online = inject(OnlineService),
    private readonly logger = inject(TaggedLogger, 'PlanAdaptationViewModel'),
    rideStatus = inject(WorkoutRecordStatusService),
    annotations = inject(IAnnotationServiceType),
    levels = inject(CyclingRungmarkService),
    answers = inject(ISurveyResponseServiceType),
    changes = inject(EntityChangeManager),
  ) {
    makeObservable<this, 'setStatus' | 'offer' | 'forget'>(this, {
      status: observableRef,
      isLoading: observableRef,
      adaptationFailed: observableRef,
      activityPairsGroupedData: observableRef,
      toggleWorkoutToKeep: action,
      setStatus: action,
      offer: action,
      forget: action,
    });
    emptyAtSignOut({ unloadService: () => this.unload() });
    reaction(
      () => online.isOnline && !rideStatus.isPolling && sync.state === SyncState.Stopped,
      (canAsk) => {
        if (canAsk && this.isCheckOwed) void this.checkForAdaptations(true);
      },
    );
    // Each screen that opens shows the notice again, and "no adaptations" may no longer be true after a while offline.
    reaction(
      () => !online.isOnline && this.status === NoAdaptations,
      (isStale) => isStale && this.setStatus(NoCheckRequired),
    );
    // The web service must know these settings before it is asked again, so the check waits for their synchronisation.
    reaction(
      () => [MemberSettingKey.ShowAdaptPlan, MemberSettingKey.isDlEnabled].map((key) => settings.value(key)).join(),
      () => {
        this.resetStatus();
        this.isCheckOwed = true;
      },
    );
    // An offer spares the rider by these colours. One that was unknown here has not changed.
    reaction(
      () => [this.today, this.today.add(1, 'day')].map((day) => this.dayColorOf(day)),
      (colors, before) => {
        if (before.some((color, day) => color !== undefined && color !== colors[day])) this.renewOffer();
      },
    );
    // The rider may skip the offer on another device.
    reaction(() => settings.value(MemberSettingKey.DismissAdaptPlan), this.renewOffer);
    for (const { repository } of [plannedActivities, annotations, levels, answers]) {
      changes.addEntitiesSavedListener(repository.entityName, this.renewOffer);
      changes.addEntitiesDeletedListener(repository.entityName, this.renewOffer);
    }
  }

  /** The member's today, as a stored day. */
  get today(): StoredDay {
    return todayOf(this.members);
  }

  get hasRedOrYellowDays(): { readonly hasRed: boolean; readonly hasYellow: boolean } {
    const colors = this.activityPairsGroupedData.filter(isAdaptedDay).map(({ date }) => this.dayColorOf(date));
    return { hasRed: colors.includes(DayColor.Red), hasYellow: colors.includes(DayColor.Yellow) };
  }

  dayColorOf(date: DateTime): DayColor | undefined {
    return this.daylamp.getDayStatus(date)?.color;
  }

  /** Without `force` it asks once after each start, and again when something has happened. It never rejects. */
  async checkForAdaptations(force = false): Promise<void> {
    if (!this.settings.value(MemberSettingKey.ShowAdaptPlan) || !this.hasSomethingToAdapt) return;
    const hasOffer = this.status === AdaptationsPending;
    if (this.status === Checking || (hasOffer && !force && this.dayOfOffer?.isSame(this.today))) return;
    if (!force && !hasOffer && !this.isCheckDue) return this.setStatus(NoCheckRequired);
    this.isCheckOwed = !this.online.isOnline;
    if (this.isCheckOwed) return;

    const isCurrent = this.checks.begin();
    this.setStatus(Checking);
    await this.ask(isCurrent).catch(this.logFailure);
    // The check gave no result. An earlier offer remains, and without one no notice is shown.
    if (isCurrent() && this.isChecking) this.setStatus(this.adaptStatus ? AdaptationsPending : NoCheckRequired);
  }

  /** Withdraws what is offered or being checked, because the calendar has changed. */
  resetStatus(): void {
    this.forget(NoCheckRequired);
  }

  /** Time off changes the colours of the coming days. */
  noteTimeOffChanged(): void {
    this.daylamp.refreshInBackground();
  }

  toggleWorkoutToKeep(id: string): void {
    if (!this.deletedWorkoutsToKeep.delete(id)) this.deletedWorkoutsToKeep.add(id);
  }

  /** Resolves with whether the plan has been adapted. */
  async acceptAdaptation(): Promise<boolean> {
    const { adaptStatus } = this;
    runInAction(() => (this.isLoading = true));
    this.isDecided = true;
    const isAccepted =
      !!adaptStatus && (await this.service.adaptCustomPlan(adaptStatus.customPlanId, [...this.deletedWorkoutsToKeep]));
    runInAction(() => {
      this.isLoading = false;
      this.adaptationFailed = !isAccepted;
      this.forget(NoCheckRequired);
    });
    if (isAccepted) {
      this.daylamp.refreshInBackground();
      await this.noteChecked().catch(this.logFailure);
    } else {
      void this.checkForAdaptations(true);
    }
    return isAccepted;
  }

  async dismissAdaptation(): Promise<void> {
    this.isDecided = true;
    this.forget(NoCheckRequired);
    const upload = { sync: true, highPriority: true };
    const today = getLocalNow(this.members.timezoneId).format();
    await Promise.all([
      this.settings.addOrUpdate(MemberSettingKey.DismissAdaptPlan, today, upload),
      this.noteChecked(upload),
    ]).catch(this.logFailure);
  }

  /**
   * The web service refuses an offer that was made for another calendar, other levels or other answers. So each change of
   * these asks for a new one.
   */
  private readonly renewOffer = (): void => {
    if (!this.adaptStatus || this.isLoading) return;
    // A check that is under way may have asked before this edit.
    this.checks.drop();
    this.setStatus(AdaptationsPending);
    void this.checkForAdaptations(true);
  };

  private get isChecking(): boolean {
    return this.status === Checking;
  }

  private get isCheckDue(): boolean {
    return (
      this.isCheckOwed ||
      !this.settings.value(MemberSettingKey.HasCalledInitialAdaptCheck) ||
      this.settings.value(MemberSettingKey.NeedsAdaptation)
    );
  }

  /** Once something has been offered, checks go on even if the coming days are emptied. */
  private get hasSomethingToAdapt(): boolean {
    const { today } = this;
    const isSoon = ({ date }: PlannedActivity) => !date.isBefore(today) && date.diff(today, 'days') <= DAYS_AHEAD;
    return this.activityPairsGroupedData.length > 0 || this.plannedActivities.entityList.some(isSoon);
  }

  private async ask(isCurrent: () => boolean): Promise<void> {
    await delay(ADAPTATION_FETCH_DELAY);
    if (!isCurrent()) return;
    const status = await this.service.adaptStatus();
    const originals = status.pendingActivities.length > 0 ? await this.loadOriginals(status) : [];
    if (!isCurrent()) return;
    this.isCheckOwed = !status.wasAsked;
    if (!status.wasAsked) return;
    runInAction(() => (this.adaptationFailed = false));
    const pending = originals.filter(({ id, isComplete }) => !isComplete && status.pendingActivities.includes(id));
    if (pending.length > 0) return this.offer(status, originals, pending);
    this.forget(NoAdaptations);
    await this.noteChecked();
  }

  /** The planned activities from today to the end of the adaptation, with all that their cards show. */
  private async loadOriginals({ phaseEndDate, activities }: AdaptStatus): Promise<PlannedActivity[]> {
    const { today } = this;
    const end = latestOf(phaseEndDate ?? today.clone().add(1, 'month'), ...activities.map(({ date }) => date));
    const between = { low: today, high: end };
    const originals = await this.plannedActivities.fetchEntities({ filter: { date: { between } } });
    // An activity counts as complete only once its ride is cached.
    await this.plannedActivities.workoutRecordService.batchGetByIds(
      originals.flatMap(({ workoutRecordId }) => workoutRecordId ?? []),
    );
    const workoutIds = new Set([...originals, ...activities].flatMap(({ workoutId }) => workoutId ?? []));
    await this.summaries.batchGetByIds([...workoutIds]);
    this.daylamp.fetchInBackground(today);
    return originals;
  }

  private offer(status: AdaptStatus, originals: readonly PlannedActivity[], pending: readonly PlannedActivity[]): void {
    this.forget(AdaptationsPending);
    this.adaptStatus = status;
    this.dayOfOffer = this.today;
    this.activityPairsGroupedData = previewDays(originals, status);
    for (const id of this.deletedWorkoutsToKeep) {
      const isStillRemoved = status.deletedPlannedActivitiesRampTestDays.includes(id);
      if (this.isDecided || !isStillRemoved) this.deletedWorkoutsToKeep.delete(id);
    }
    this.isDecided = false;
    this.marked = pending;
    for (const activity of pending) activity.setNeedsAdaptation(true);
  }

  private forget(status: AdaptationCheckNotification): void {
    for (const activity of this.marked) activity.setNeedsAdaptation(false);
    this.marked = [];
    this.adaptStatus = null;
    this.checks.drop();
    this.status = status;
  }

  private async noteChecked(upload = { sync: false }): Promise<void> {
    await Promise.all([
      this.settings.addOrUpdate(MemberSettingKey.HasCalledInitialAdaptCheck, true),
      this.settings.addOrUpdate(MemberSettingKey.NeedsAdaptation, false, upload),
    ]);
  }

  private setStatus(status: AdaptationCheckNotification): void {
    this.status = status;
  }

  /** The next member to sign in gets a first check, as after a start. */
  private unload(): void {
    this.isCheckOwed = true;
    this.isDecided = true;
    runInAction(() => {
      this.forget(NoCheckRequired);
      this.activityPairsGroupedData = [];
      this.adaptationFailed = false;
    });
  }

  private readonly logFailure = (failure: unknown) => this.logger.log('failed:', failure);
}

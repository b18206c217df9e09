import { tStr } from '@app/core/translation/tStr';
import { Roles } from '@app/domain/member/Roles';
import type { WorkoutRecord } from '@app/domain/rides/WorkoutRecord';
import { MemberSettingKey } from '@app/domain/settings/MemberSettingKey';
import type { MobileSurveyViewModel } from '@app/domain/surveys/MobileSurveyViewModel';
import type { SurveyOptionStub } from '@app/domain/surveys/surveyEndpoints';
import { type RouteParams, ROUTES } from '@app/navigation/routes';
import type { WorkoutPlayerController } from '@app/player/controller/WorkoutPlayerController';
import { UIPlayerStageType } from '@app/player/messages';
import {
  PostRampTest,
  PostWorkoutDetails,
  type PostWorkoutDetailsProps,
  type SurveyedRide,
} from '@app/slots/afterRide';
import { isTablet } from '@platform/device/startFlags';
import { action, computed, makeObservable, observable, when } from 'mobx';
import type { Subscription } from 'rxjs';
import type { PlayerServices } from '../model/PlayerServices';
import type { WorkoutPlayerViewModel } from '../model/WorkoutPlayerViewModel';
import { guardAgainstClosing } from './guardAgainstClosing';
import { leavePlayer } from './leavePlayer';

/** The rider waits no longer than this for the upload or the disk. */
const PATIENCE_MS = 20_000;
/** After this time the rider can go on without the analysis. */
const HELD_UP_AFTER_MS = 3000;

/** Every way out of the player. The controller decides what becomes of the ride, this class where the rider goes. */
export class RideEnding implements SurveyedRide {
  isWorkoutCompleteLoaderShown = false;
  enableSurveyDebug = false;
  private isHeldUp = false;
  private hasGoneOn = false;
  readonly controller: WorkoutPlayerController;
  readonly surveyViewModel: MobileSurveyViewModel;

  private readonly services: PlayerServices;
  private readonly disposers: Subscription;
  private record: WorkoutRecord | null = null;
  private surveyOptionStubs: readonly SurveyOptionStub[] | undefined;
  private hasLeft = false;

  constructor({ controller, services, disposers }: WorkoutPlayerViewModel) {
    this.controller = controller;
    this.services = services;
    this.disposers = disposers;
    this.surveyViewModel = services.survey;
    makeObservable<this, 'setLoaderShown' | 'isHeldUp' | 'hasGoneOn'>(this, {
      isWorkoutCompleteLoaderShown: observable,
      isHeldUp: observable,
      hasGoneOn: observable,
      canGoOn: computed,
      goOn: action,
      enableSurveyDebug: observable,
      toggleDebugSurvey: action,
      setLoaderShown: action,
    });
    const watchers = [
      () => void (this.hasLeft = true),
      guardAgainstClosing(services),
      when(
        () => controller.stage === UIPlayerStageType.WorkoutComplete,
        () => void this.onWorkoutComplete(),
      ),
      when(
        () => controller.isRampTest && controller.stage === UIPlayerStageType.Discarded,
        () => this.leave(),
      ),
    ];
    for (const watcher of watchers) disposers.add(watcher);
  }

  get isSurveyDebugAvailable(): boolean {
    return this.services.members.roles.any([Roles.Admin, Roles.Employee]);
  }

  /** The ride is saved, and the web service takes its time over it. */
  get canGoOn(): boolean {
    return this.isHeldUp && !this.hasGoneOn && this.controller.isProcessingComplete;
  }

  /** The upload goes on, and the survey can be answered later. */
  goOn(): void {
    this.hasGoneOn = true;
  }

  toggleDebugSurvey(): void {
    if (this.isSurveyDebugAvailable) this.enableSurveyDebug = !this.enableSurveyDebug;
  }

  async getActiveWorkoutRecord(): Promise<WorkoutRecord | null> {
    const { rideGuid } = this.controller;
    return (rideGuid === null ? null : await this.services.rides.get(rideGuid)) ?? null;
  }

  quitWorkout(): void {
    this.services.tracker.track('RideContextMenuEndWorkoutShown');
    // A ride that is over can no longer be saved or discarded, so there is nothing to ask.
    if (this.controller.isWorkoutEndedByAnyMeans) this.leave();
    else this.controller.ending.onEndWorkoutClick({ navigateAway: () => this.leave() });
  }

  navigateAway(hasInvalidBiometrics = false): void {
    this.displayWorkoutDetails();
    this.goToCalendar({ hasInvalidBiometrics });
  }

  private leave(): void {
    if (this.hasLeft) return;
    this.hasLeft = true;
    leavePlayer(this.services);
  }

  private async onWorkoutComplete(): Promise<void> {
    const { services } = this;
    const { rideGuid } = this.controller;
    if (rideGuid === null) return;
    const refresh = services.settings.addOrUpdate(MemberSettingKey.OndeckRefreshCache, { desktop: true, mobile: true });
    services.logFailureOf(refresh, 'The suggestions were not marked as stale:');
    // The ride can end while a sheet or the menu is open, which would then cover the screens that follow.
    services.sheets.close();
    services.pickers.close();
    this.setLoaderShown(true);
    services.announcer.announce(tStr('Workout Complete!'));
    const holdUp = services.timers.setTimeout(
      'end-of-ride-held-up',
      HELD_UP_AFTER_MS,
      action(() => (this.isHeldUp = true)),
    );
    this.disposers.add(() => holdUp.dispose());
    try {
      const hasSurvey = await Promise.race([this.analyse(rideGuid), when(() => this.hasGoneOn)]);
      if (hasSurvey) return this.setLoaderShown(false);
    } catch (failure) {
      services.logger.logWithIndexing('The ride ends without a survey:', failure);
    }
    await this.goOnWithoutSurvey();
  }

  /** Tells whether a survey has begun. */
  private async analyse(rideId: string): Promise<boolean> {
    await this.waitForUpload(rideId);
    await this.services.settings.addOrUpdate(MemberSettingKey.NeedsAdaptation, true, { sync: false });
    return this.beginSurvey(rideId);
  }

  private async waitForUpload(rideId: string): Promise<void> {
    const { logger } = this.services;
    const start = performance.now();
    this.record = await this.getActiveWorkoutRecord();
    // A ramp test gets its record only with the cool-down, which the rider may have skipped a moment ago.
    if (!this.record && (await this.waitUntil(() => this.controller.isProcessingComplete))) {
      this.record = await this.getActiveWorkoutRecord();
    }
    const { controller, record } = this;
    // A resumed ride may still be marked as uploaded from before, until its new figures are stored.
    const isUploaded = () => controller.isProcessingComplete && record?.isSynchronized === true;
    const hasSettled = await this.waitUntil(() => isUploaded() || !this.services.isServiceOpen);
    if (!hasSettled) logger.logWithIndexing(`Post Ride workout sync >>TIMEOUT<< for ride ${rideId}`);
    // Support reads from this how long uploads take, also those that end after the rider has left the player.
    void when(isUploaded, () =>
      logger.log(`Post Ride workout synced in ${Math.round(performance.now() - start)}ms for ride ${rideId}`),
    );
  }

  /** Tells whether a survey has begun. It ends by calling `navigateAway`. */
  private async beginSurvey(rideId: string): Promise<boolean> {
    const { survey: surveys, sync, isServiceOpen, members, logger } = this.services;
    if (this.hasLeft) return false;
    const { survey, stubs } = await surveys.getSurveyToShow(rideId);
    const syncable = await surveys.getSyncableStubs(stubs);
    if (syncable.length > 0 && isServiceOpen) await sync.resyncSurveyOptions(syncable);

    const { isFTPTest, isIntroRide, progressionId } = this.controller;
    logger.logWithoutIndexing(
      `onFinishProcessing - surveyToShow: ${survey}, surveyOptionStubs count: ${stubs.length}, ${JSON.stringify({ isFTPTest, isIntroRide })}, isOnline: ${isServiceOpen}, workoutRecord: ${this.record?.id ?? 'MISSING'}`,
    );
    const isExempt = isFTPTest || (isIntroRide && !members.roles.has(Roles.RidegradesV2EarlyAccess));
    if (survey === null || stubs.length === 0 || isExempt || !this.services.isServiceOpen || this.hasLeft) return false;
    this.surveyOptionStubs = stubs;
    const hasBegun = await surveys.begin(survey, progressionId, stubs);
    // The rider may have gone on while its options were being read.
    if (this.hasLeft) surveys.setSurveySection(null);
    return hasBegun && !this.hasLeft;
  }

  /** A save that is held up goes on after the player has closed, and tells the rider by itself. */
  private async goOnWithoutSurvey(): Promise<void> {
    const isStored = await this.waitUntil(() => this.controller.isProcessingComplete);
    if (this.hasLeft) return;
    if (isStored && this.record && this.controller.isFTPTest) {
      return this.openPostRampTest(this.record);
    }
    if (isStored && !this.displayWorkoutDetails()) this.confirmSaved();
    this.goToCalendar();
  }

  private openPostRampTest(workoutRecord: WorkoutRecord): void {
    const { modals, panels } = this.services;
    const props = {
      workoutRecord,
      currentFtp: workoutRecord.originalFtp,
      newFtp: workoutRecord.postRideFtp ?? 0,
      workoutDetailsProps: this.detailsOf(workoutRecord),
      displayWorkoutDetails: () => void this.displayWorkoutDetails(),
      close: () => (isTablet ? modals.close() : panels.closePrimary()),
    };
    if (isTablet) modals.open({ component: PostRampTest, props, config: { fullscreen: true } });
    else panels.openPrimary(PostRampTest, props, { preventCloseSwipe: true });
  }

  /** Tells whether the details have opened. */
  private displayWorkoutDetails(): boolean {
    const { isServiceOpen, panels } = this.services;
    if (!this.record || !isServiceOpen) return false;
    this.setLoaderShown(false);
    panels.openPrimary(PostWorkoutDetails, this.detailsOf(this.record));
    return true;
  }

  private detailsOf(workoutRecord: WorkoutRecord): PostWorkoutDetailsProps {
    return { workoutRecord, surveyOptionStubs: this.surveyOptionStubs, isJustRidden: true };
  }

  private confirmSaved(): void {
    const note = this.record?.isSynchronized ? undefined : tStr('It will be uploaded as soon as possible.');
    this.services.banners.update.show(tStr('Your ride has been saved'), note, 'checkmark');
  }

  private goToCalendar(params?: RouteParams['calendar']): void {
    this.hasLeft = true;
    this.services.navigation.navigateToRootRoute(ROUTES.CALENDAR, params);
  }

  /** Resolves with false when the patience runs out or the screen closes. */
  private waitUntil(condition: () => boolean): Promise<boolean> {
    const waiting = when(condition);
    const limit = this.services.timers.setTimeout('end-of-ride', PATIENCE_MS, () => waiting.cancel());
    this.disposers.add(() => waiting.cancel());
    return waiting
      .then(
        () => true,
        () => false,
      )
      .finally(() => limit.dispose());
  }

  private setLoaderShown(isShown: boolean): void {
    this.isWorkoutCompleteLoaderShown = isShown;
  }
}

/*
 * Joins the ride's controller to the player's screen. Getters derive what is shown from the
 * controller and the services, so little is stored here beyond the background flag and the heart
 * rate switch. Commands run the other way, to the controller, its layout, the sheets or the
 * message bus. The constructor builds the parts, which reach the ride and each other through this
 * object, and then starts the watchers. What has to stop with the screen is gathered in one
 * subscription, which is ended before the controller is disposed of.
 */
import { MessageTypes } from '@app/core/messages/MessageTypes';
import { Roles } from '@app/domain/member/Roles';
import type { Workout } from '@app/domain/workouts/Workout';
import type { WorkoutPlayerController } from '@app/player/controller/WorkoutPlayerController';
import { DeviceQuickActionsBottomSheet, type RideWithDevices } from '@app/slots/devices';
import { action, computed, makeObservable, observable, reaction } from 'mobx';
import { Subscription, timer } from 'rxjs';
import { setupForegroundNotifications } from '../background/foregroundNotification';
import { RideEnding } from '../ending/RideEnding';
import { MotivationSurvey } from '../motivation/MotivationSurvey';
import { WorkoutDetailsBottomSheet } from '../prompts/WorkoutDetailsBottomSheet';
import { playAudioCues } from '../sounds/playAudioCues';
import { WorkoutPlayerTour } from '../tour/WorkoutPlayerTour';
import { followNavigationTarget, introduceRampTest } from './inRideNavigation';
import { IntensityControl } from './IntensityControl';
import { IntervalExtension } from './IntervalExtension';
import { IntervalSummaryPopup } from './IntervalSummaryPopup';
import type { PlayerServices } from './PlayerServices';
import { RideCursor } from './RideCursor';
import { RideReadings } from './RideReadings';

/**
 * An absence of 3 seconds leaves the flag false, because the return cancels the timer before it
 * fires.
 */
const BACKGROUNDED_AFTER_MS = 5000;

/**
 * The state of the player's screen for one loaded ride. It has no clock of its own: everything follows from the
 * controller, which it owns. The first fields are objects that handle a topic each. Observable.
 */
export class WorkoutPlayerViewModel implements RideWithDevices {
  readonly readings: RideReadings;
  readonly cursor: RideCursor;
  readonly intensity: IntensityControl;
  readonly extension: IntervalExtension;
  readonly intervalSummary: IntervalSummaryPopup;
  readonly motivation: MotivationSurvey;
  readonly tour: WorkoutPlayerTour;
  readonly ending: RideEnding;

  /** The application has been out of sight for a while, so nothing needs to be drawn. */
  isBackgrounded = false;
  /**
   * Falls back to true when the heart rate device disconnects. The toggle does nothing without a
   * device, so a hidden figure could not be brought back by hand.
   */
  showHeartRate = true;

  /** Everything that ends with the screen. The parts add their watchers and timers to it. */
  readonly disposers = new Subscription();

  /**
   * The parts receive this object while it is still being built, so their constructors may read
   * the controller, the services and the disposers, but not a part that is created further down.
   * The survey, for example, reads the tour later, when its visibility is asked for.
   */
  constructor(
    readonly controller: WorkoutPlayerController,
    readonly selectedWorkout: Workout | null,
    readonly services: PlayerServices,
    is24HourTimeFormat: boolean,
  ) {
    // The two private setters have to be named in the type argument, since TypeScript leaves
    // private members out of the keys it accepts. A computed getter spares its observers needless
    // runs: when the stage moves from one value to another, hasStartedAtLeastOnce stays true and
    // nobody is notified. Getters that are not listed still react, as they read observables, but
    // are worked out at every access.
    makeObservable<this, 'setBackgrounded' | 'setShowHeartRate'>(this, {
      isBackgrounded: observable,
      showHeartRate: observable,
      isPortrait: computed,
      hasStartedAtLeastOnce: computed,
      workoutInstructions: computed,
      setBackgrounded: action,
      setShowHeartRate: action,
      handlePlay: action,
    });
    this.readings = new RideReadings(this, is24HourTimeFormat);
    this.intervalSummary = new IntervalSummaryPopup(this);
    this.cursor = new RideCursor(this);
    this.intensity = new IntensityControl(this);
    this.extension = new IntervalExtension(this);
    this.motivation = new MotivationSurvey(this);
    this.tour = new WorkoutPlayerTour(services);
    this.ending = new RideEnding(this);
    // Comes last, because some watchers run at once, and the one for the ramp test is given a
    // callback that needs the ending.
    this.watch();
  }

  get isPortrait(): boolean {
    return this.services.ui.screenInfo.isPortrait;
  }

  get isLandscape(): boolean {
    return !this.isPortrait;
  }

  get isScreenReaderEnabled(): boolean {
    return this.services.accessibility.isScreenReaderEnabled;
  }

  /**
   * Depends on the member's role and not on whether a screen reader is running.
   */
  get hasIntervalPreviews(): boolean {
    return this.services.members.roles.has(Roles.A11yFeatures);
  }

  get isTurboModeAvailable(): boolean {
    return this.services.members.roles.any([Roles.SimulatedDevices, Roles.Admin, Roles.Employee]);
  }

  get isSkippingAvailable(): boolean {
    const { isWaitingToPlay, isRampTest } = this.controller;
    return this.isTurboModeAvailable && isWaitingToPlay && !isRampTest;
  }

  /**
   * Without a current member this is false, and the play panel leaves out its hint about
   * pedalling.
   */
  get isPedalToPlayEnabled(): boolean {
    return this.services.members.current?.isCadenceTriggeringPermitted ?? false;
  }

  get workoutName(): string {
    return this.controller.workoutName ?? '';
  }

  get hasStartedAtLeastOnce(): boolean {
    return this.controller.stage !== null;
  }

  /** True for a resumed ride from the start, because it already has seconds that could be lost. */
  get isUnderWay(): boolean {
    return this.hasStartedAtLeastOnce || this.controller.isResumedRide;
  }

  /**
   * Waiting alone is not enough: the panel stays shut while the controller is in a state that can
   * be paused, and during the tour.
   */
  get isPlayOverlayOpen(): boolean {
    const { controller } = this;
    return controller.isWaitingToPlay && !controller.isInPausableState && !this.tour.isActive;
  }

  /** The play panel says that the ride is paused, so that notice is left out. */
  get workoutInstructions(): string {
    const { text } = this.controller;
    return text && text.type !== 'pause' ? text.text : '';
  }

  /**
   * An arrow function, so it keeps its receiver when it is handed on as a bare callback.
   */
  readonly toggleShowHeartRate = (): void => {
    if (this.services.devices.hasHeartRateDeviceConnected) this.setShowHeartRate(!this.showHeartRate);
  };

  /**
   * A target other than null means that another page was asked for, so the player becomes the
   * target again before the ride starts. As this is an action, reactions see both changes
   * together.
   */
  handlePlay(): void {
    if (this.controller.layout.navigationTarget !== null) this.handleNavigateToWorkoutPlayer();
    this.controller.play(false);
  }

  handlePause(): void {
    this.controller.pause();
  }

  /** Back closes what the rider has opened on the player before it asks to end the ride. */
  handleBack(): void {
    if (this.intensity.isIntensityOverlayOpen) this.intensity.toggleOverlay();
    else if (this.extension.isExtendIntervalOverlayOpen) this.extension.toggleOverlay();
    else this.ending.quitWorkout();
  }

  toggleTurboMode(): void {
    if (this.isTurboModeAvailable) void this.services.messageBus.publish({ type: MessageTypes.ToggleTurboMode });
  }

  /**
   * One connected power meter, trainer or heart rate device is enough for the sheet. With none,
   * the rider goes straight to the page for devices, and two events are tracked: the tap, and then
   * the one from handleNavigateToDevices.
   */
  showDevicesQuickActions(): void {
    const { devices, sheets, tracker } = this.services;
    tracker.track('RideDevicesTapped');
    const hasQuickActions =
      devices.hasPowerMeterDeviceConnected || devices.hasTrainerDeviceConnected || devices.hasHeartRateDeviceConnected;
    if (hasQuickActions) sheets.open(DeviceQuickActionsBottomSheet, { workoutPlayerViewModel: this });
    else this.handleNavigateToDevices();
  }

  showWorkoutDetails(): void {
    const workout = this.selectedWorkout;
    if (workout) this.services.sheets.open(WorkoutDetailsBottomSheet, { workout });
  }

  handleNavigateToDevices(): void {
    this.services.tracker.track('RideContextMenuDevicesShown');
    this.controller.layout.navigateToDevices();
  }

  handleNavigateToSpindown(): void {
    this.services.tracker.track('RideContextMenuSpindownShown');
    this.controller.layout.navigateToSpindown();
  }

  /** The rider may have gone on from the calibration to another page. */
  handleReturnFromSpindown(): void {
    if (this.controller.layout.navigationTarget === 'devicesQuickActions') this.handleNavigateToWorkoutPlayer();
  }

  navigateToSettings(): void {
    this.services.tracker.track('RideContextMenuSettingsShown');
    this.controller.layout.navigateToSettings();
  }

  handleNavigateToWorkoutPlayer(): void {
    this.controller.layout.navigateToWorkoutPlayer();
  }

  /**
   * The watchers stop first, so they do not react to a controller that is shutting down. A closed
   * subscription ends at once whatever is added to it later, so an answer to the survey that is
   * stored after this point leaves no timer behind.
   */
  dispose(): void {
    this.disposers.unsubscribe();
    this.controller.dispose();
  }

  /**
   * Each entry is a way to stop its watcher, which the subscription accepts as a plain function.
   * The instructions are announced at once, so that a text already present is not missed;
   * "Recover..." is passed on as "Recover".
   */
  private watch(): void {
    const { controller, services } = this;
    const watchers = [
      followNavigationTarget(controller, services),
      introduceRampTest(controller, () => this.ending.quitWorkout()),
      setupForegroundNotifications(controller, services),
      playAudioCues(controller, services),
      this.followAppState(),
      reaction(
        () => services.devices.hasHeartRateDeviceConnected,
        (isConnected) => isConnected || this.setShowHeartRate(true),
      ),
      reaction(
        () => this.workoutInstructions,
        (text) => services.announcer.announce(text.replace('...', '')),
        { fireImmediately: true },
      ),
    ];
    for (const watcher of watchers) this.disposers.add(watcher);
  }

  /**
   * Each change of state cancels the pending timer first, so a second "background" starts the wait
   * anew. A state other than "background" clears the flag without delay. The returned function
   * also cancels the timer, which could otherwise fire after the screen is gone.
   */
  private followAppState(): () => void {
    let delay: Subscription | undefined;
    const stop = this.services.platform.appState.onChange((state) => {
      delay?.unsubscribe();
      if (state === 'background') delay = timer(BACKGROUNDED_AFTER_MS).subscribe(() => this.setBackgrounded(true));
      else this.setBackgrounded(false);
    });
    return () => {
      stop();
      delay?.unsubscribe();
    };
  }

  /**
   * The timer calls this outside any action, so the change is wrapped in one of its own.
   */
  private setBackgrounded(isBackgrounded: boolean): void {
    this.isBackgrounded = isBackgrounded;
  }

  private setShowHeartRate(show: boolean): void {
    this.showHeartRate = show;
  }
}

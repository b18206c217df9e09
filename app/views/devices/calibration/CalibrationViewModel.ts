/*
 * Runs one spindown at a time for one device, from the request to the stored result. After init
 * the control passes through MobX watches: the trainer reports ready, then the speed reaches the
 * target, and finally the attempt delivers a result, which is either saved or offered for another
 * try. Progress is written to the calibration model that belongs to the device, so it outlives
 * this object and has to be cleared before each request. Closing the panel and disposing of the
 * view model both end in the same release, which takes effect once.
 */
import { BottomSheetService } from '@app/components/bottom-sheet/BottomSheetService';
import { ModalService } from '@app/components/modal/ModalService';
import { SidePanelService } from '@app/components/side-panel/SidePanelService';
import { inject } from '@app/core/container/inject';
import { durationOf, fromDeviceTime, utcNow } from '@app/core/dates/DateTime';
import { AutoZeroStatus } from '@app/core/enumerations';
import { type ITaggedLogger, TaggedLogger } from '@app/core/logging/TaggedLogger';
import { BasicTimer } from '@app/core/tools/BasicTimer';
import { clamp } from '@app/core/tools/numbers';
import { tStr } from '@app/core/translation/tStr';
import type { Spindown } from '@app/devices/model/calibration';
import { SpindownCalibrationModel } from '@app/devices/model/CalibrationModel';
import type { Device } from '@app/devices/model/Device';
import { DeviceCalibrationService } from '@app/devices/settings/deviceSettings';
import { MemberService } from '@app/domain/member/MemberService';
import { NavigationService } from '@app/navigation/NavigationService';
import { ROUTES } from '@app/navigation/routes';
import { DeviceQuickActionsBottomSheet, type RideWithDevices } from '@app/slots/devices';
import idleTimer from '@platform/idle-timer/idleTimer';
import { action, makeObservable, observableRef, when } from 'mobx';
import { DeviceFailures } from '../DeviceFailures';
import { type AttemptResult, CalibrationAttempt } from './CalibrationAttempt';

/** The trainer gets this many milliseconds to become ready, and the rider as many to reach the target speed. */
export const SPINDOWN_TIMEOUT = 60_000;

/** Leads the rider through a trainer's spindown: speed up, on some trainers hold the speed, then coast. Observable. */
export class CalibrationViewModel {
  /** The device's own. Null before the request, and for a device without a spindown. */
  calibration: SpindownCalibrationModel | null = null;
  /**
   * Counts the seconds of the hold phase. Nothing stops it when the rider slows down, so the phase
   * ends 20 seconds after the target was first reached.
   */
  readonly holdSpeedTimer = new BasicTimer(20);

  /**
   * Set once by init and not observable, so views learn of progress through the calibration and
   * the device's own fields.
   */
  private device: Device | null = null;
  private ride: RideWithDevices | undefined;
  private readonly attempt: CalibrationAttempt;
  /**
   * Ends the watch that is currently in force. Each phase replaces it, and it starts as an empty
   * function so that release can call it before there was a request.
   */
  private stopWatching = () => {};
  /**
   * Remembers that this object switched the idle timer off, so that release doesn't switch on what
   * a ride is keeping off.
   */
  private keepsAwake = false;
  private isClosed = false;

  constructor(
    private readonly calibrations = inject(DeviceCalibrationService),
    private readonly panels = inject(SidePanelService),
    private readonly sheet = inject(BottomSheetService),
    private readonly navigation = inject(NavigationService),
    private readonly members = inject(MemberService),
    private readonly failures = inject(DeviceFailures),
    private readonly logger: ITaggedLogger = inject(TaggedLogger, 'CalibrationViewModel'),
    modal = inject(ModalService),
  ) {
    this.attempt = new CalibrationAttempt(modal, logger);
    // The type argument lets TypeScript accept the name of a private method. With observableRef it
    // is the replacement of the model that is tracked here, not the model's contents.
    makeObservable<this, 'requestCalibration'>(this, {
      calibration: observableRef,
      requestCalibration: action,
    });
  }

  init(device: Device, ride?: RideWithDevices): void {
    // A second call keeps the first device and sends no further request.
    if (this.device) return this.logger.log('Trying to initalize previously initalized viewModel');
    this.device = device;
    this.ride = ride;
    // A ride keeps the display awake by itself, and must not lose that when this panel closes.
    if (!this.navigation.routes.includes(ROUTES.WORKOUT_PLAYER)) this.keepAwake(true);
    this.logger.log('Initialized');
    this.requestCalibration(device);
  }

  dispose(): void {
    // Does nothing after closeCalibration, which has already released everything.
    void this.release();
  }

  get isMetric(): boolean {
    return this.members.member?.isMetric ?? false;
  }

  get speedUnit(): string {
    return this.isMetric ? tStr('kph') : tStr('mph');
  }

  get targetSpeedGoalReached(): boolean {
    const isReached = this.calibration?.targetSpeedReached ?? false;
    // A trainer without a hold phase is done on reaching the speed, and the others need the
    // countdown to finish as well.
    return isReached && (!this.device?.isSpindownSpeedHeld || this.holdSpeedTimer.finished);
  }

  get percentageComplete(): number {
    if (!this.calibration?.calibrationReady || !this.device) return 0;
    const { speed, spindownCalibrationReadySpeed: target } = this.device;
    // A speed of 27 with a target of 36 gives 75, and 40 is capped at 100. A missing or zero speed
    // or target gives 0, which also avoids a division by zero.
    return speed && target ? clamp((100 * speed) / target, 0, 100) : 0;
  }

  /** Inside a ride, the quick actions from which the rider came open again. */
  readonly closeCalibration = async (): Promise<void> => {
    if (this.isClosed) return;
    // Started before the panel closes but awaited after it, so the panel doesn't linger while the
    // trainer handles the cancel. The quick actions do wait for it.
    const released = this.release();
    if (this.navigation.isWorkoutLoaded) this.panels.closePrimary();
    else this.panels.closeSlideOut();
    await released;
    // Asked again, because the workout may have been unloaded during the wait.
    if (this.navigation.isWorkoutLoaded) {
      this.sheet.open(DeviceQuickActionsBottomSheet, { workoutPlayerViewModel: this.ride });
    }
  };

  private readonly close = () => void this.closeCalibration();

  private requestCalibration(device: Device): void {
    const { calibration } = device;
    // A calibration of another kind counts as none, and the rider gets a message instead of a
    // request.
    this.calibration = calibration instanceof SpindownCalibrationModel ? calibration : null;
    this.holdSpeedTimer.reset();
    if (!this.calibration) {
      const message = tStr('This trainer does not offer a spindown calibration.');
      const props = { title: tStr('Calibration Failed'), message, primaryLabel: tStr('OK'), onPrimary: this.close };
      return this.attempt.showModal(props, this.close);
    }
    // The flags may still be set from an earlier spindown of this device. Left alone, they would
    // tell the rider to stop pedaling as soon as the trainer is ready.
    this.calibration.calibrationReadyChanged(false);
    this.calibration.targetSpeedReachedChanged(false);
    this.calibration.spindownCompletedChanged(false);
    // Set up before the request goes out, so that a quick answer isn't missed. As this method is
    // an action, the watch is first evaluated when the method has ended, after the time limit
    // below is set.
    this.stopWatching = when(
      () => device.isCalibrationReady,
      () => this.onCalibrationStarted(device),
    );
    void this.attempt
      .start(
        device,
        () => device.spindownCalibrationResult,
        (result) => this.onResult(device, result),
      )
      .then(() => this.logger.log('Spindown calibration requested'));
    this.attempt.limitTo(SPINDOWN_TIMEOUT);
  }

  private onCalibrationStarted(device: Device): void {
    this.logger.log('Spindown calibration started');
    this.calibration?.calibrationReadyChanged(true);
    // Replaces the limit for getting ready with a fresh one of the same length for reaching the
    // speed.
    this.attempt.limitTo(SPINDOWN_TIMEOUT);
    // Without a known target the comparison is with Infinity, so the watch never fires and the
    // time limit ends the attempt.
    this.stopWatching = when(
      () => device.speed !== null && device.speed >= (device.spindownCalibrationReadySpeed ?? Infinity),
      () => {
        this.calibration?.targetSpeedReachedChanged(true);
        // From here on the rider holds the speed or coasts, which may take longer than the limit
        // allows.
        this.attempt.limitTo(null);
        if (device.isSpindownSpeedHeld) this.holdSpeedTimer.startCountdown();
      },
    );
  }

  private onResult(device: Device, result: AttemptResult<Spindown>): void {
    // Otherwise a speed that arrives after the result could still mark the target as reached and
    // lift the time limit.
    this.stopWatching();
    // A success without data still counts: it is stored with the current time and empty values.
    if (result.successful) return this.spindownCalibrationSuccess(device, result.data ?? {});
    if (result.hasTimedOut) this.logger.log('Spindown calibration timeout triggered');
    this.attempt.showFailure(result, () => this.requestCalibration(device), this.close);
  }

  private spindownCalibrationSuccess(device: Device, { offset, temperature, time, timestamp }: Spindown): void {
    // A missing or zero timestamp means that the spindown counts as completed now.
    const completed = timestamp ? fromDeviceTime(timestamp) : utcNow();
    this.calibration?.lastSpindownChanged({ time, offset, temp: temperature, completed });
    this.calibration?.spindownCompletedChanged(true);
    // An offset or temperature of 0 is stored as null, whereas the calibration model above keeps
    // the 0. The time is in seconds, so 12 becomes a duration of 12,000 milliseconds.
    const row = {
      deviceId: device.id,
      autoZeroStatus: AutoZeroStatus.NotSupported,
      offset: offset || null,
      temperature: temperature || null,
      duration: time ? durationOf(time * 1000) : null,
      created: completed,
    };
    device.updateLastCalibration(row.offset, row.created);
    // Not awaited: the rider sees the success at once, and a failed save is left to the failures
    // service.
    void this.failures.watch(this.calibrations.save(row));
    const title = tStr('Spindown Calibration Successful');
    this.attempt.showModal({ title, primaryLabel: tStr('Finish'), onPrimary: this.close }, this.close);
  }

  /** Cancels even after a success, because some trainers stay in their spindown mode until they get a cancel. */
  private async release(): Promise<void> {
    if (this.isClosed) return;
    // Set before the first wait, so that a second caller can't send another cancel.
    this.isClosed = true;
    this.stopWatching();
    this.holdSpeedTimer.reset();
    this.attempt.closeModal();
    if (this.keepsAwake) this.keepAwake(false);
    // Comes last because it is the one step that waits. Without a device, init never ran and there
    // is nothing to cancel.
    if (this.device) await this.attempt.cancel(this.device);
  }

  private keepAwake(isOn: boolean): void {
    // Set without waiting for the outcome, so release also tries to switch the timer back on when
    // switching it off failed.
    this.keepsAwake = isOn;
    (isOn ? idleTimer.disable() : idleTimer.enable()).then(
      () => this.logger.log(`Device idle timer ${isOn ? 'disabled (keep-awake)' : 'enabled (no-keep-awake)'}`),
      (failure: unknown) => this.logger.log('The idle timer could not be switched:', failure),
    );
  }
}

/*
 * Opens a bottom sheet whose buttons lead to the devices or into a ride without power.
 * onPlayProposed checks hasNoPowerWarning and shows the sheet instead of starting, unless the play
 * comes from the master. isShowingIgnoreDeviceModal follows the sheet: it prevents a second
 * opening and tells close and onPowerAvailable whether there is anything to close.
 */
import { PlayerMode } from '@app/core/training/playerStage';
import { action, makeAutoObservable } from 'mobx';
import type { WorkoutPlayerController } from '../controller/WorkoutPlayerController';
import type { IRideBottomSheetService, NoPowerActions } from './promptServices';

/** Warns a rider who wants to start while no device gives power. Observable. */
export class NoPowerWarning {
  isShowingIgnoreDeviceModal = false;
  /** The rider has chosen to ride without power. */
  isIgnoringNoPowerWarning = false;

  constructor(
    private readonly ride: WorkoutPlayerController,
    private readonly sheet: IRideBottomSheetService,
  ) {
    makeAutoObservable(this, {}, { deep: false });
  }

  get hasNoPowerWarning(): boolean {
    return !this.ride.isPowerAvailable && !this.isIgnoringNoPowerWarning;
  }

  /** An override runs in place of the button's own action. */
  displayNoPowerWarning(overrides: Partial<NoPowerActions> = {}): void {
    // Play proposals from pedalling repeat, and each one would open the sheet again.
    if (this.isShowingIgnoreDeviceModal) return;
    const { logger, layout } = this.ride;
    logger.logWithoutIndexing('displayNoPowerWarning');
    layout.suspendMinimalMode();
    this.isShowingIgnoreDeviceModal = true;

    const { primaryAction = () => this.goToDevices(), secondaryAction = () => this.rideWithoutPower() } = overrides;
    const answer = (choice: string, respond: () => void) =>
      action(() => {
        logger.logWithoutIndexing(`No Power Detected -- ${choice}`);
        // Closing clears the flag before the response runs, so a response that leads to a new
        // warning is not swallowed by the guard at the top.
        this.close();
        respond();
      });
    this.sheet.open({
      primaryAction: answer('Pair Devices', primaryAction),
      secondaryAction: answer('Ignore', secondaryAction),
    });
  }

  ignore(): void {
    this.isIgnoringNoPowerWarning = true;
  }

  resetNoPowerWarning(): void {
    this.isIgnoringNoPowerWarning = false;
  }

  onPowerAvailable(): void {
    if (!this.isShowingIgnoreDeviceModal) return;
    const { ride } = this;
    ride.modal.close();
    this.close();
    // The intro appears only for a ramp test that has not started; for other rides the warning
    // just goes away. Cancelling the intro discards the ride.
    ride.rampTest.displayRampTestIntroIfNeeded(() => {
      ride.layout.toggleMinimalMode(PlayerMode.Normal);
      ride.discard();
    });
  }

  close(): void {
    if (this.isShowingIgnoreDeviceModal) this.sheet.close();
    this.isShowingIgnoreDeviceModal = false;
  }

  private goToDevices(): void {
    this.resetNoPowerWarning();
    this.ride.layout.navigateToDevices();
  }

  private rideWithoutPower(): void {
    this.ride.layout.restoreMinimalMode();
    this.ride.play(true);
  }
}

import { PlayerMode } from '@app/core/training/playerStage';
import { makeAutoObservable } from 'mobx';
import { PAUSED_BY_NAVIGATION } from '../play-pause/proposals';
import type { WorkoutPlayerController } from './WorkoutPlayerController';

export type InRidePage = 'devices' | 'devicesQuickActions' | 'workoutDetails' | 'settings' | 'account';

/** What fills the screen during a ride: the full player, the minimal player or an in-ride page. Observable. */
export class PlayerLayout {
  isMinimal = false;
  /** Null while the player itself is shown. */
  navigationTarget: InRidePage | null = null;
  keyboardInputDisabled = false;

  /** Minimal mode was left for a page or a prompt, and is to be restored after that. */
  private restoreMinimalModeOnNav = false;
  /** A rider who returns from a calibration is not asked whether the ramp test is over. */
  private hasCalibrated = false;

  constructor(private readonly ride: WorkoutPlayerController) {
    makeAutoObservable(this, {}, { autoBind: true, deep: false });
  }

  /** Without a mode it switches to the other one. */
  toggleMinimalMode(mode?: PlayerMode): void {
    const { logger, noPowerWarning } = this.ride;
    logger.logWithoutIndexing(`toggleMinimalMode: ${mode}`);
    if (noPowerWarning.isShowingIgnoreDeviceModal && !this.isMinimal) return;
    this.isMinimal = mode === undefined ? !this.isMinimal : mode === PlayerMode.Minimal;
  }

  suspendMinimalMode(): void {
    if (!this.isMinimal) return;
    this.restoreMinimalModeOnNav = true;
    this.toggleMinimalMode(PlayerMode.Normal);
  }

  restoreMinimalMode(): void {
    if (this.restoreMinimalModeOnNav) this.toggleMinimalMode(PlayerMode.Minimal);
    this.restoreMinimalModeOnNav = false;
  }

  navigateToDevices(): void {
    this.setNavigationTarget('devices');
  }

  /** Opens the quick actions of the devices, from which a calibration starts. */
  navigateToSpindown(): void {
    this.setNavigationTarget('devicesQuickActions');
  }

  navigateToWorkoutDetails(): void {
    this.setNavigationTarget('workoutDetails');
  }

  navigateToSettings(): void {
    this.setNavigationTarget('settings');
  }

  navigateToAccount(): void {
    this.setNavigationTarget('account');
  }

  navigateToWorkoutPlayer(): void {
    this.setNavigationTarget(null);
  }

  setNavigationTarget(target: InRidePage | null): void {
    const { ride, navigationTarget: left } = this;
    const hasChanged = target !== left;
    this.navigationTarget = target;
    this.keyboardInputDisabled = target !== null;
    if (target === 'devicesQuickActions') this.hasCalibrated = true;
    if (target === null) {
      ride.logger.logWithoutIndexing('Navigating to workout player');
      this.restoreMinimalMode();
      if (left !== null) this.onReturn();
    } else {
      this.suspendMinimalMode();
      ride.logger.logWithoutIndexing(`Navigating to in-ride page: ${target}`);
      if (hasChanged && ride.behavior.pausesDueToNavigation) ride.pauseInternal(PAUSED_BY_NAVIGATION);
    }
  }

  onCalibration(): void {
    this.hasCalibrated = this.navigationTarget !== null;
  }

  setKeyboardInputDisabled(isDisabled: boolean): void {
    this.keyboardInputDisabled = isDisabled;
  }

  private onReturn(): void {
    const { ride, hasCalibrated } = this;
    const { playPause } = ride;
    this.hasCalibrated = false;
    playPause.doNotRequireCompleteStopBeforePlayingOneTimeOnly();
    const resumesByItself = playPause.isPedalToPlayAvailable && playPause.isPedalingAboveThreshold;
    if (ride.isRampTest && ride.stage !== null && !hasCalibrated && !resumesByItself) {
      ride.onNextTurn(() => ride.rampTest.handleRampTestEnd());
    }
  }
}

import { tStr } from '@app/core/translation/tStr';
import { makeAutoObservable } from 'mobx';
import type { WorkoutPlayerController } from '../controller/WorkoutPlayerController';

export interface EndOptions {
  /** Leaves the player's screen. After a save the screen leaves by itself, once the ride is complete. */
  readonly navigateAway: () => void;
  readonly saveClickEvent?: () => void;
  readonly discardClickEvent?: () => void;
  readonly onSaved?: () => void;
}

/** Asks a rider who stops early whether to save or discard the ride. Observable. */
export class EndWorkoutPrompt {
  /** A request to close the application waits for the rider's answer. */
  isClosing = false;

  constructor(private readonly ride: WorkoutPlayerController) {
    makeAutoObservable(this, {}, { autoBind: true, deep: false });
  }

  onEndWorkoutClick(options: EndOptions): void {
    const { ride } = this;
    const { modalTitle, pause, requiresRampTestEndHandling, finalize } = ride.behavior.onEnd();
    if (ride.stage === null && !ride.isResumedRide) {
      finalize();
      return options.navigateAway();
    }
    if (pause) ride.pause();
    if (!ride.isRampTest) this.showEndWorkoutModal(modalTitle, options, finalize);
    else if (requiresRampTestEndHandling) ride.rampTest.handleRampTestEnd();
    else options.navigateAway();
  }

  handleCloseButtonClicked(): void {
    const { ride } = this;
    this.isClosing = true;
    if (ride.isWorkoutEndedByAnyMeans) return;
    if (ride.playerStage === null) ride.behavior.closeApp();
    else this.onEndWorkoutClick({ navigateAway: this.closeApp });
  }

  /** Waits a turn of the event loop, so that the player and the group are told of the ride's end first. */
  closeApp(): void {
    setTimeout(() => this.ride.context.handleClose());
  }

  cancelClosing(): void {
    this.isClosing = false;
  }

  private showEndWorkoutModal(title: string, options: EndOptions, finalize: () => void): void {
    this.ride.modal.ask({
      title,
      text: tStr('Are you sure you want to end your workout? Save your progress or discard your current effort.'),
      primaryActionText: tStr('Save & Close'),
      primaryAction: () => {
        options.saveClickEvent?.();
        this.saveAndClose(options);
        finalize();
      },
      secondaryActionText: tStr('Discard & Close'),
      secondaryAction: () => {
        options.discardClickEvent?.();
        this.confirmDiscard(options, finalize);
      },
      cancelButtonText: tStr('Cancel'),
      onClose: this.cancelClosing,
      onPressOutside: this.cancelClosing,
      onBack: this.cancelClosing,
    });
  }

  private saveAndClose({ navigateAway, onSaved }: EndOptions): void {
    const { ride } = this;
    // A resumed ride that has not been played again has nothing new to save.
    if (ride.stage === null) return navigateAway();
    if (ride.extensions.isUndoExtendIntervalAvailable) {
      ride.extensions.undoExtendInterval();
      ride.logger.logWithoutIndexing('ExtendedByPedalingCooldownCanceled');
    }
    ride.save();
    onSaved?.();
  }

  private confirmDiscard({ navigateAway }: EndOptions, finalize: () => void): void {
    const question = this.ride.hasSavedPart
      ? {
          title: tStr('Discard & Close'),
          text: tStr(
            'Are you sure you want to discard what you have ridden since you resumed this ride? What you saved before stays.',
          ),
        }
      : {
          title: tStr('Discard ride'),
          text: tStr('Are you sure you want to discard this ride? This action cannot be undone.'),
        };
    this.ride.modal.ask({
      ...question,
      primaryActionText: tStr('Discard'),
      primaryAction: () => {
        this.ride.discard();
        finalize();
        navigateAway();
      },
      secondaryActionText: tStr('Cancel'),
      secondaryAction: this.cancelClosing,
      onBack: this.cancelClosing,
    });
  }
}

import { tStr } from '@app/core/translation/tStr';
import { millisecondsToSeconds } from '@app/core/units/conversions';
import type { WorkoutPlayerController } from '@app/player/controller/WorkoutPlayerController';
import { makeAutoObservable, reaction } from 'mobx';
import { asyncScheduler, Subject, throttleTime } from 'rxjs';
import type { WorkoutPlayerViewModel } from './WorkoutPlayerViewModel';

/** A finger reports its place far more often than the player can be drawn anew. */
const SEEK_SPACING_MS = 200;

/** Turns the chart's cursor into seeks, and asks twice before ridden seconds are overwritten. Observable. */
export class RideCursor {
  isDraggingCursor = false;

  private readonly ride: WorkoutPlayerController;
  private readonly requests = new Subject<readonly [seconds: number, isDragging: boolean]>();

  constructor(private readonly player: WorkoutPlayerViewModel) {
    this.ride = player.controller;
    makeAutoObservable(this, {}, { autoBind: true, deep: false });
    const spaced = this.requests.pipe(throttleTime(SEEK_SPACING_MS, asyncScheduler, { leading: true, trailing: true }));
    player.disposers.add(
      spaced.subscribe(([seconds, isDragging]) => {
        // The cursor may have been released since.
        if (this.isDraggingCursor || !isDragging) this.handleCurrentTimeChange(1000 * seconds, isDragging);
      }),
    );
    player.disposers.add(
      reaction(
        () => this.ride.seekLogic.showPrompt,
        (isAsking) => isAsking && this.showDataLossPrompt(),
      ),
    );
  }

  get isCursorDraggable(): boolean {
    const { ride } = this;
    return !ride.isRampTest && ride.isWaitingToPlay && !ride.countdown.isCountingDown;
  }

  get showCursorUndo(): boolean {
    return this.ride.seekLogic.showRewindButton && !this.isDraggingCursor;
  }

  get seekIconDirection(): 'backward' | 'forward' {
    return this.ride.seekLogic.rewindButtonFacesLeft ? 'backward' : 'forward';
  }

  handleCursorDragStart(): void {
    this.isDraggingCursor = true;
  }

  /** The rider is asked about lost data only when the cursor is released. */
  handleCurrentTimeChange(milliseconds: number, isDragging = false): void {
    this.isDraggingCursor = isDragging;
    this.ride.requestSeek(Math.round(millisecondsToSeconds(milliseconds)), isDragging);
  }

  /** For moves that follow each other quickly. The first and the last of them reach the ride. */
  onRequestSeek(seconds: number, isDragging: boolean): void {
    this.requests.next([seconds, isDragging]);
  }

  handleCursorUndoPress(): void {
    this.ride.rewind();
  }

  private showDataLossPrompt(): void {
    this.ask({
      title: tStr('Are you sure?'),
      text: tStr('Rewinding your workout will overwrite this section with new ride data.'),
      primaryActionText: tStr('Rewind'),
      primaryAction: () => this.showConfirmRewindDialog(),
    });
  }

  private showConfirmRewindDialog(): void {
    this.ask({
      title: tStr('Rewind Workout?'),
      text: tStr('Are you sure you want to rewind your workout and overwrite your current data?'),
      primaryActionText: tStr('Continue'),
      primaryAction: () => {
        this.player.intervalSummary.closeIntervalSummary();
        this.ride.respondToSeekDataLossPrompt(true);
      },
    });
  }

  private ask(question: { title: string; text: string; primaryActionText: string; primaryAction: () => void }): void {
    const cancel = () => this.ride.respondToSeekDataLossPrompt(false);
    const waysOut = { secondaryAction: cancel, onPressOutside: cancel, onBack: cancel };
    this.ride.modal.ask({ ...question, secondaryActionText: tStr('Cancel'), ...waysOut });
  }
}

/*
 * Lengthens the current interval after a press in an overlay or, where the member's setting allows
 * it, because the rider still pedals one second before the end. Both ways run through
 * extendInterval, which sets the undo text, passes the longer time to the ride and starts the wait
 * that clears the text. Stage, course and availability are read from the ride's controller, so the
 * getters follow it without a copy kept here. What the constructor subscribes to is handed to the
 * player's disposers and ends with them.
 */
import { PlayerStageType } from '@app/core/training/playerStage';
import { tStr } from '@app/core/translation/tStr';
import { MemberSettingKey } from '@app/domain/settings/MemberSettingKey';
import type { WorkoutPlayerController } from '@app/player/controller/WorkoutPlayerController';
import { action, makeAutoObservable, reaction, when } from 'mobx';
import { Subject, debounceTime } from 'rxjs';
import type { WorkoutPlayerViewModel } from './WorkoutPlayerViewModel';

const UNDO_TEXT_MS = 15_000;
const OFFER_SECONDS = 30;
const PEDALED_MINUTES = 10;

/** Lengthens the warm-up or the cool-down, by a press or by pedalling through the end of the ride. Observable. */
export class IntervalExtension {
  isExtendIntervalOverlayOpen = false;
  /** Describes the latest extension for a short while. */
  extendIntervalUndoText = '';

  private isOfferStanding = false;
  private readonly extended = new Subject<void>();
  private readonly ride: WorkoutPlayerController;

  constructor(private readonly player: WorkoutPlayerViewModel) {
    this.ride = player.controller;
    makeAutoObservable(this, {}, { autoBind: true, deep: false });
    const { disposers, services } = player;
    // The wait starts anew with each extension: after presses at 0 and 10 seconds the text goes at
    // 25, not at 15.
    disposers.add(
      this.extended.pipe(debounceTime(UNDO_TEXT_MS)).subscribe(action(() => (this.extendIntervalUndoText = ''))),
    );
    // A toggle is enough to close the overlay here, because the expression is true only while the
    // overlay is open.
    disposers.add(
      reaction(
        () => this.isExtendIntervalOverlayOpen && !this.isExtendIntervalAvailable,
        (isStale) => isStale && this.toggleOverlay(),
      ),
    );
    // The setting is read once, so switching it on during a ride changes nothing until the player
    // is opened again.
    if (!services.settings.value(MemberSettingKey.PedalToExtendWorkout)) return;
    disposers.add(this.onceWithSecondsLeft(OFFER_SECONDS, () => this.offerToExtendByPedaling()));
    disposers.add(this.onceWithSecondsLeft(1, () => this.extendIfPedaling()));
  }

  get isExtendIntervalAvailable(): boolean {
    return this.ride.extensions.isExtendIntervalAvailable;
  }

  get isUndoShown(): boolean {
    return this.extendIntervalUndoText !== '' && this.ride.extensions.isUndoExtendIntervalAvailable;
  }

  get intervalWarmupOrCooldownStatus(): 'warmup' | 'cooldown' | 'none' {
    const { course, tickToDisplay } = this.ride;
    if (course?.isInExtendableWarmupInterval(tickToDisplay ?? 0)) return 'warmup';
    return course?.isInExtendableCooldownInterval(tickToDisplay ?? 0) ? 'cooldown' : 'none';
  }

  get intervalWarmupOrCooldownButtonLabel(): string {
    const status = this.intervalWarmupOrCooldownStatus;
    if (status === 'none') return tStr('Extend Interval');
    return status === 'warmup' ? tStr('Extend Warmup') : tStr('Extend Cooldown');
  }

  /** The offer disappears when the end has moved away, and while the ride is paused, because it covers the chart. */
  get isKeepPedalingToExtendCooldownOverlayOpen(): boolean {
    // A null must count as far from the end. Compared directly, it would act as 0 and show the
    // offer during a pause.
    return this.isOfferStanding && (this.secondsLeftWhileRunning ?? Infinity) <= OFFER_SECONDS;
  }

  toggleOverlay(): void {
    this.isExtendIntervalOverlayOpen = !this.isExtendIntervalOverlayOpen;
  }

  extendInterval(minutes: number): void {
    const values = { minutes };
    // The text is chosen before the ride is extended, because the status comes from the course,
    // which the extension changes. With status none it stays empty, and isUndoShown is then false.
    this.extendIntervalUndoText = {
      warmup: tStr({ id: 'Warmup interval +{minutes} min', values }),
      cooldown: tStr({ id: 'Cooldown interval +{minutes} min', values }),
      none: '',
    }[this.intervalWarmupOrCooldownStatus];
    // The ride counts in seconds: 10 minutes become 600, which moves an end at 240 to 840.
    this.ride.extensions.extendCurrentInterval(60 * minutes);
    this.isExtendIntervalOverlayOpen = false;
    this.extended.next();
  }

  undoExtendInterval(): void {
    this.ride.extensions.undoExtendInterval();
    this.extendIntervalUndoText = '';
  }

  /** Null while the ride is paused, because dragging the cursor towards the end does not ride these seconds. */
  private get secondsLeftWhileRunning(): number | null {
    return this.ride.playerStage === PlayerStageType.Running ? this.ride.display.remainingTicks : null;
  }

  /**
   * Fires at most once, and only on the exact number, so a ride that resumes with 20 seconds left
   * gets no offer at 30 but is still checked at 1. The returned function cancels the wait.
   */
  private onceWithSecondsLeft(seconds: number, effect: () => void): () => void {
    return when(() => this.secondsLeftWhileRunning === seconds, effect);
  }

  private offerToExtendByPedaling(): void {
    if (!this.isExtendIntervalAvailable) return;
    this.isOfferStanding = true;
    this.player.services.announcer.announce(
      tStr('30 seconds remaining, keep pedaling if you want to extend the cool down period by 10 minutes'),
    );
  }

  private extendIfPedaling(): void {
    const { announcer, tracker } = this.player.services;
    const { cadence, instantaneousPower } = this.ride.deviceState;
    // Either reading is enough, and zero counts like a missing one. Availability is asked again
    // because it may have changed since the offer.
    if (!(cadence || instantaneousPower) || !this.isExtendIntervalAvailable) return;
    tracker.track('CooldownExtendedByPedaling');
    this.extendInterval(PEDALED_MINUTES);
    this.isOfferStanding = false;
    announcer.announce(tStr('Cooldown extended, stop pedaling if you want to cancel it'));
  }
}

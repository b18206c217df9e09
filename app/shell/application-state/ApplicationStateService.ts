/*
 * Turns messages about the foreground and about rides into two flags, and derives from them
 * whether the application is in use. The handlers do no more than set a flag. A MobX reaction
 * watches the derived value and starts or cancels the dormancy timer when it changes. Messages
 * that leave the value as it was therefore have no effect on the timer.
 */
import { inject } from '@app/core/container/inject';
import { deviceTime } from '@app/core/dates/clock';
import { type ITaggedLogger, ITaggedLoggerType } from '@app/core/logging/TaggedLogger';
import { MessageBus } from '@app/core/messages/MessageBus';
import { MessageTypes } from '@app/core/messages/MessageTypes';
import { TimerFactoryType } from '@app/core/system/platformTokens';
import { makeAutoObservable, reaction } from 'mobx';

const DORMANCY_THRESHOLD = 20 * 60 * 1000;

/**
 * Tracks whether the application is in use, which means in the foreground or with a ride loaded. After 20 minutes out
 * of use it counts as dormant.
 */
export class ApplicationStateService {
  static readonly singleton = true;

  /** When the application stopped being in use, in milliseconds; null while it is. */
  deactivated: number | null = null;
  isActive = true;
  isDormant = false;
  isRiding = false;
  private dormancyTimer: { dispose(): void } | null = null;

  constructor(
    private readonly logger: ITaggedLogger = inject(ITaggedLoggerType, 'ApplicationStateService'),
    private readonly messageBus = inject(MessageBus),
    private readonly timers = inject(TimerFactoryType),
  ) {
    makeAutoObservable(this, {}, { deep: false });
    // A reaction does not run for the first value, so nothing happens at the start, when the
    // application counts as active. After that it runs only when the value flips, which makes
    // deactivate and resume take turns.
    reaction(
      () => this.isOperative,
      (isOperative) => (isOperative ? this.resume() : this.deactivate()),
    );
  }

  get isOperative(): boolean {
    return this.isActive || this.isRiding;
  }

  /**
   * Until this is called no message arrives, and the flags keep their first values: active,
   * without a ride.
   */
  init(): void {
    this.logger.logWithoutIndexing('initializing...');
    this.messageBus.subscribe(MessageTypes.RideIsLoaded, ({ workoutRecordId }) => this.setIsRiding(!!workoutRecordId));
    this.messageBus.subscribe(MessageTypes.AppActivated, () => this.setIsActive(true));
    this.messageBus.subscribe(MessageTypes.AppDeactivated, () => this.setIsActive(false));
  }

  setIsActive(isActive: boolean): void {
    this.isActive = isActive;
  }

  setIsDormant(isDormant: boolean): void {
    this.logger.logWithoutIndexing('setIsDormant', isDormant);
    this.isDormant = isDormant;
  }

  private setIsRiding(isRiding: boolean): void {
    this.isRiding = isRiding;
  }

  private resume(): void {
    this.logger.logWithoutIndexing('operative');
    this.setIsDormant(false);
    this.deactivated = null;
    // Without this, a timer from a short absence would make the application dormant while it is in
    // use.
    this.dormancyTimer?.dispose();
    this.dormancyTimer = null;
  }

  private deactivate(): void {
    this.logger.logWithoutIndexing('deactivating');
    this.deactivated = deviceTime();
    // No earlier timer can be pending here, because a resume always lies between two calls and
    // disposes of it.
    this.dormancyTimer = this.timers.setTimeout('ApplicationStateService', DORMANCY_THRESHOLD, () =>
      this.setIsDormant(true),
    );
  }
}

/*
 * Decides which events about this ride go to the group, and hands the master's events to
 * listeners. Device state and player status are stored when reported and go out through periodic
 * invocations, whereas ticks, interval summaries and the request to leave are raised at once.
 * Everything outgoing ends in the abstract raise, which a subclass implements along with its
 * handling of being muted or removed. Periodic sending runs between init and dispose.
 */
import { action, compareStructural, makeObservable, observable, observableRef, reaction } from 'mobx';
import { Subscription } from 'rxjs';
import type { LiveIntervalSummary } from '../../figures/liveIntervals';
import type { PlayerDeviceState } from '../../PlayerDeviceState';
import {
  EventCode,
  type GroupEvent,
  type PlayerStatus,
  type SharingSettings,
  type TickRecord,
  type TickWithTarget,
  toIntervalRecord,
  toRiderData,
  toSharedStatus,
  toTickRecord,
} from './groupEvents';
import { type Period, PeriodicInvocation } from './PeriodicInvocation';

const DATA_PERIOD: Period = { duration: 800, jitter: 50 };
/**
 * The other riders follow the master's stage and next tick through the status, so a change should
 * not wait for the period to pass.
 */
const STATUS_PERIOD: Period = { duration: 1000, invokeImmediatelyOnChange: true };

/** The link to the other riders of a group. It decides what is sent and when; a subclass sends it. Observable. */
export abstract class GroupNetworkManager {
  /**
   * Null until the first report, and nothing is sent for it as long as it is null.
   */
  deviceState: PlayerDeviceState | null = null;
  playerStatus: PlayerStatus | null = null;
  isMaster = false;
  receivedStatusEvent = false;

  /**
   * Each listener is a single slot: assigning a second one replaces the first, and null detaches
   * it.
   */
  remoteMasterStatusEventListener: ((status: PlayerStatus | null) => void) | null = null;
  remoteMasterTickEventListener: ((tick: TickRecord | null) => void) | null = null;
  kickedFromRoomListener: (() => void) | null = null;

  abstract readonly settings: SharingSettings;
  readonly currentWorkoutId: number | null = null;
  readonly showAdminData: boolean = false;
  readonly connectionErrorCodes: readonly number[] = [];
  readonly timeoutErrorCodes: readonly number[] = [];

  private sending = new Subscription();

  constructor() {
    // The two states are observed by reference. They have to be replaced, not changed in place, or
    // the reactions will not notice.
    makeObservable(this, {
      deviceState: observableRef,
      playerStatus: observableRef,
      isMaster: observable,
      receivedStatusEvent: observable,
      onDeviceStateChanged: action,
      onPlayerStatusChanged: action,
      onRemoteMasterEvent: action,
    });
  }

  get connected(): boolean {
    return false;
  }

  get riders(): number {
    return 0;
  }

  get isReady(): boolean {
    return this.connected && this.riders > 0;
  }

  abstract joinGroupWorkout(): Promise<{ readonly successful: boolean }>;

  checkSocketSuccess(): boolean {
    return true;
  }

  /** Starts sending the rider's readings and status. Can be called again after `dispose`. */
  init(): void {
    // Ends an earlier round of sending, so calling init twice does not send everything twice.
    this.dispose();
    // A closed subscription cannot be reused: whatever is added to it is torn down at once.
    this.sending = new Subscription();
    this.keepSending(
      DATA_PERIOD,
      () => this.deviceState && { code: EventCode.Data, value: toRiderData(this.deviceState, this.settings) },
    );
    this.keepSending(
      STATUS_PERIOD,
      () => this.playerStatus && { code: EventCode.Status, value: toSharedStatus(this.playerStatus, this.settings) },
    );
  }

  dispose(): void {
    this.sending.unsubscribe();
  }

  onDeviceStateChanged(state: PlayerDeviceState): void {
    this.deviceState = state;
  }

  onPlayerStatusChanged(status: PlayerStatus): void {
    this.playerStatus = status;
  }

  onTick(tick: TickWithTarget | null): void {
    // A null tick is still raised, with null as its value, unlike a null interval summary, which
    // is dropped.
    this.raise({ code: EventCode.Tick, value: tick && toTickRecord(tick) });
  }

  onUpdateIntervalSummary(summary: LiveIntervalSummary | null): void {
    if (summary) this.raise({ code: EventCode.IntervalSummary, value: toIntervalRecord(summary) });
  }

  requestLeaveWorkout(): void {
    // Sending must go on until the request is out, so disposal is left to the callback. A subclass
    // that needs it has to call onSent.
    this.raise({ code: EventCode.RiderRequestedLeaveWorkout, value: null }, () => this.dispose());
  }

  /** These events steer the ride and can remove the rider: a subclass must check that the master sent them. */
  onRemoteMasterEvent({ code, value }: GroupEvent): void {
    switch (code) {
      case EventCode.Status:
        // Set even if the value is null or nobody listens; nothing in this class sets it back.
        this.receivedStatusEvent = true;
        return this.remoteMasterStatusEventListener?.(value);
      case EventCode.Tick:
        return this.remoteMasterTickEventListener?.(value);
      case EventCode.HostDisableAudioVideo:
        return this.handleHostMute(value);
      case EventCode.HostRemoveAthlete:
        return this.handleAthleteRemoved(value);
      case EventCode.Data:
      case EventCode.IntervalSummary:
      case EventCode.RiderRequestedLeaveWorkout:
        // These tell only of the master's own ride.
        return;
    }
  }

  protected abstract raise(event: GroupEvent, onSent?: () => void): void;

  /**
   * The value arrives as unknown, so a subclass has to check its shape before using it.
   */
  protected abstract handleHostMute(value: unknown): void;

  protected abstract handleAthleteRemoved(value: unknown): void;

  /**
   * The reaction recomputes the event whenever the observables behind it change and hands it to
   * the invocation, which raises it; a null event is skipped.
   */
  private keepSending(period: Period, latest: () => GroupEvent | null): void {
    const invocation = new PeriodicInvocation<GroupEvent | null>(null, (event) => event && this.raise(event), period);
    this.sending.add(
      reaction(latest, (event) => invocation.setValue(event), { fireImmediately: true, equals: compareStructural }),
    );
    // Added after the reaction and so disposed after it, which means that no value is set on a
    // disposed invocation.
    this.sending.add(() => invocation.dispose());
  }
}

/** This application has no group rides, so nothing is sent or received. */
export class GroupNetworkManagerStub extends GroupNetworkManager {
  static readonly singleton = true;

  /**
   * Still needed here, because after init the events are built with these settings before raise
   * drops them.
   */
  readonly settings: SharingSettings = {
    ftp: 200,
    powerInPercentFtp: false,
    shareCadence: false,
    shareHeartRate: false,
    shareLiveFtp: false,
  };

  async joinGroupWorkout() {
    // Joining succeeds, yet connected stays false, so isReady does too.
    return { successful: true };
  }

  /**
   * Does not call onSent, so a request to leave does not stop the sending here; that takes a call
   * of dispose.
   */
  protected raise(_event: GroupEvent, _onSent?: () => void): void {}

  protected handleHostMute(): void {}

  protected handleAthleteRemoved(): void {}
}

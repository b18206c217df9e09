import { OneAtATime } from '@platform/scheduling/OneAtATime';
import type { Timers } from '@platform/timers/Timers';
import { action, makeObservable, observable } from 'mobx';
import { LowLevelDeviceState } from '../../model/deviceStates';
import type { Page } from '../fec/fecMessage';
import type { ANTChannelPool } from './ANTChannelPool';
import { acknowledgedData, type ChannelConfig } from './antMessages';
import type { ANTMessageSender } from './ANTMessageSender';

/** The radio does not repeat a page that the sensor missed, and a crowded room loses many. */
const ATTEMPTS = 4;
/** Milliseconds: one period of the channel. */
const RETRY_DELAY = 250;

/** The channel of one sensor. Observable. */
export class ChannelBasedANTConnection {
  state = LowLevelDeviceState.Disconnected;
  /** Set while the sensor is connected. */
  channelNumber: number | undefined = undefined;

  private readonly changes = new OneAtATime();
  private readonly transfers = new OneAtATime();

  constructor(
    private readonly pool: ANTChannelPool,
    private readonly sender: ANTMessageSender,
    readonly channelConfig: ChannelConfig,
    private readonly timers: Timers,
  ) {
    makeObservable<this, 'enter'>(this, { state: observable, enter: action });
  }

  /** A connected sensor stays as it is. Rejects when the radio has no free channel. */
  connect(): Promise<void> {
    return this.changes.run(async () => {
      if (this.channelNumber !== undefined) return;
      this.enter(LowLevelDeviceState.Connecting);
      const channel = this.pool.claimChannel();
      try {
        if (channel === undefined) throw new Error('The ANT stick has no free channel');
        await this.pool.connectChannel(channel, this.channelConfig);
        this.enter(LowLevelDeviceState.Connected, channel);
      } catch (failure) {
        if (channel !== undefined) await this.pool.releaseChannel(channel).catch(() => {});
        this.enter(LowLevelDeviceState.Disconnected);
        throw failure;
      }
    });
  }

  disconnect(): Promise<void> {
    return this.changes.run(async () => {
      const channel = this.channelNumber;
      if (channel === undefined) return;
      this.enter(LowLevelDeviceState.Disconnecting);
      await this.pool.releaseChannel(channel).finally(() => this.enter(LowLevelDeviceState.Disconnected));
    });
  }

  /**
   * Resolves when the sensor has acknowledged the page. Pages go out in order; one whose turn comes when it is obsolete,
   * or when the channel is gone, is dropped.
   */
  send(page: Page, isObsolete = () => false): Promise<void> {
    return this.transfers.run(async () => {
      for (let attempt = 1; this.channelNumber !== undefined && !isObsolete(); attempt++) {
        try {
          return await this.sender.exchange(acknowledgedData({ channel: this.channelNumber, page }));
        } catch (failure) {
          if (attempt === ATTEMPTS) throw failure;
          await new Promise<void>((resolve) => this.timers.setTimeout('ANT retry', RETRY_DELAY, resolve));
        }
      }
    });
  }

  private enter(state: LowLevelDeviceState, channel?: number): void {
    this.state = state;
    this.channelNumber = channel;
  }
}

/*
 * Puts one radio channel into a listening scan and takes it out again, by sending lists of
 * configuration messages through ANTMessageSender. A start needs the key held by AntNetworkKey,
 * and marks the search as running only once the whole list has succeeded. A stop clears that mark
 * after the channel is closed and unassigned. Sensor data does not pass through here; it reaches
 * the message listeners of WFConnectorModuleWrapper.
 */
import { inject } from '@app/core/container/inject';
import { type ITaggedLogger, TaggedLogger } from '@app/core/logging/TaggedLogger';
import { OneAtATime } from '@platform/scheduling/OneAtATime';
import {
  ANT_PLUS_NETWORK,
  assignChannelExt,
  closeChannel,
  enableRxExtMessages,
  openChannel,
  setChannelFrequency,
  setChannelId,
  setChannelSearchTimeout,
  setLowPrioritySearchTimeout,
  setNetworkKey,
  unassignChannel,
} from './antMessages';
import { ANTMessageSender } from './ANTMessageSender';
import { AntNetworkKey } from './AntNetworkKey';
import { ChannelType, RfFrequency } from './antProtocol';
import { WFConnectorModuleWrapper } from './WFConnectorModuleWrapper';

/**
 * ANTChannelPool leaves this number out of the channels it lends, so no sensor can take it.
 */
export const CHANNEL_NUMBER_FOR_BACKGROUND_SEARCH = 0;

const channel = CHANNEL_NUMBER_FOR_BACKGROUND_SEARCH;
/**
 * Zeros in a channel ID are wildcards in ANT, so the scan is not tied to one sensor.
 */
const ANY_SENSOR = { deviceNumber: 0, deviceTypeId: 0, transmissionTypeId: 0, pairingEnabled: false };
/**
 * Closing comes first because an open channel cannot be unassigned. The sender accepts a channel
 * that is already closed or unassigned, so this list also suits a half-finished start.
 */
const CLOSE = [closeChannel({ channel }), unassignChannel({ channel })];

/**
 * The background scan, which receives every ANT+ sensor in range. Starts and stops run one after another, so the latest
 * request decides.
 */
export class ANTDeviceSearch {
  static readonly singleton = true;

  private isSearching = false;
  private readonly changes = new OneAtATime();

  constructor(
    hardware = inject(WFConnectorModuleWrapper),
    private readonly sender = inject(ANTMessageSender),
    private readonly networkKey = inject(AntNetworkKey),
    private readonly logger: ITaggedLogger = inject(TaggedLogger, 'ANT'),
  ) {
    // Nothing is sent, as there is no stick to close. Without the reset, the next start would
    // return early as already started.
    hardware.addHardwareConnectorStateChangeEventListener(({ isHardwareAvailable }) => {
      if (isHardwareAvailable || !this.isSearching) return;
      this.isSearching = false;
      logger.log('(hardware disconnected) Search stopped');
    });
  }

  start(): Promise<void> {
    return this.changes.run(async () => {
      if (this.isSearching) return this.logger.log('Search is already started');
      this.logger.log('Search starting');
      try {
        await this.openScan();
      } catch (failure) {
        // A channel that is left half configured would refuse the next start.
        await this.sender.send(CLOSE).catch(() => {});
        // The caller gets the original failure; an error from the cleanup is swallowed so that it
        // cannot replace it.
        throw failure;
      }
      this.isSearching = true;
      this.logger.log('Search started');
    });
  }

  stop(): Promise<void> {
    return this.changes.run(async () => {
      if (!this.isSearching) return this.logger.log('Search is already stopped');
      this.logger.log('(stop) Search stopping');
      // If this rejects, isSearching stays true and a later stop tries again.
      await this.sender.send(CLOSE);
      this.isSearching = false;
      this.logger.log('(stop) Search stopped');
    });
  }

  private async openScan(): Promise<void> {
    // Read at each start, so a key entered after construction is used.
    const key = this.networkKey.bytes;
    if (!key) throw new Error('The ANT+ network key is not set');
    const channelType = ChannelType.ADV_TxRx_Only_or_RxAlwaysWildCard_0x40;
    // Sent as one list, so no other list gets in between and the first failure ends it. Opening
    // comes last, when the channel is fully configured.
    await this.sender.send([
      setNetworkKey(key),
      assignChannelExt({ channel, channelType, network: ANT_PLUS_NETWORK }),
      setChannelId({ channel, ...ANY_SENSOR }),
      setChannelFrequency({ channel, rfFreqOffset: RfFrequency.ANTPLUS_RF_FREQ }),
      enableRxExtMessages({ channel, isEnabled: true }),
      setLowPrioritySearchTimeout({ channel, timeout: 255 }),
      setChannelSearchTimeout({ channel, timeout: 0 }),
      openChannel({ channel }),
    ]);
  }
}

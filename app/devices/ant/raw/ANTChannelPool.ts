import { inject } from '@app/core/container/inject';
import { type ITaggedLogger, TaggedLogger } from '@app/core/logging/TaggedLogger';
import {
  ANT_PLUS_NETWORK,
  assignChannel,
  assignMessagePeriod,
  type ChannelConfig,
  type IncomingMessage,
  closeChannel,
  openChannel,
  setChannelFrequency,
  setChannelId,
  unassignChannel,
  unpackChannelEvent,
} from './antMessages';
import { ANTMessageSender } from './ANTMessageSender';
import { periodForDeviceType } from './antPlusProfiles';
import { ANTEventID, ANTMessageID, ChannelType, RfFrequency } from './antProtocol';
import { WFConnectorModuleWrapper } from './WFConnectorModuleWrapper';

/** Lends the radio's channels to sensors, one each. Channel 0 belongs to the search. */
export class ANTChannelPool {
  static readonly singleton = true;

  /** Handed out from the end. */
  private availableChannels: number[] = [];
  private readonly openChannels = new Set<number>();

  constructor(
    private readonly hardware = inject(WFConnectorModuleWrapper),
    private readonly sender = inject(ANTMessageSender),
    private readonly logger: ITaggedLogger = inject(TaggedLogger, 'ANT'),
  ) {
    hardware.addHardwareConnectorStateChangeEventListener(({ isHardwareAvailable }) => {
      const { maxAntConnections } = hardware.getHardwareInfo();
      if (isHardwareAvailable) logger.log('(hardware connected) Set max channels', maxAntConnections);
      this.availableChannels = [...Array(maxAntConnections).keys()].slice(1);
      this.openChannels.clear();
    });
    hardware.addANTMessageReceivedEventListener((message) => this.keepOpen(message));
  }

  claimChannel(): number | undefined {
    return this.availableChannels.pop();
  }

  async connectChannel(channel: number, configuration: ChannelConfig): Promise<void> {
    await this.sender.send([
      assignChannel({ channel, channelType: ChannelType.BASE_Slave_Receive_0x00, network: ANT_PLUS_NETWORK }),
      setChannelId({ channel, ...configuration, pairingEnabled: false }),
      assignMessagePeriod({ channel, period: periodForDeviceType(configuration.deviceTypeId) }),
      setChannelFrequency({ channel, rfFreqOffset: RfFrequency.ANTPLUS_RF_FREQ }),
      openChannel({ channel }),
    ]);
    this.openChannels.add(channel);
  }

  /** The channel may be claimed at once: the sender finishes closing it before it is configured again. */
  async releaseChannel(channel: number): Promise<void> {
    if (!this.hardware.isHardwareAvailable) return;
    this.openChannels.delete(channel);
    this.availableChannels = [...this.availableChannels.filter((each) => each !== channel), channel];
    await this.sender.send([closeChannel({ channel }), unassignChannel({ channel })]);
  }

  /**
   * The radio closes a channel whose sensor has been away for half a minute. The search would still hear a trainer that
   * returns later, but no command would reach it.
   */
  private keepOpen(message: IncomingMessage): void {
    const event = unpackChannelEvent(message);
    const hasClosed =
      event?.messageId === ANTMessageID.EVENT_0x01 && event.code === ANTEventID.EVENT_CHANNEL_CLOSED_0x07;
    if (!hasClosed || !this.openChannels.has(event.channel)) return;
    this.sender
      .send([openChannel(event)])
      .catch((failure: unknown) => this.logger.log(`Channel ${event.channel} did not open again:`, failure));
  }
}

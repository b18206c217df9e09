// The messages that cross the hardware connector, without their sync byte, length and checksum.

import type { AntFrame } from '@platform/ant/antFrames';
import { byteAt, type Page, wordAt, wordBytes } from '../fec/fecMessage';
import { ANTMessageID as Id, type ChannelType, ChannelTypeExtended } from './antProtocol';

export interface OutgoingMessage {
  readonly messageId: Id;
  /** The first byte names the channel, or for the key the network. */
  readonly data: readonly number[];
}

export type IncomingMessage = AntFrame;

/** What tells one sensor's broadcasts from all others. */
export interface ChannelConfig {
  readonly deviceNumber: number;
  readonly deviceTypeId: number;
  readonly transmissionTypeId: number;
}

/** The network that gets the key, and that every channel uses. */
export const ANT_PLUS_NETWORK = 0;

// Outgoing

type OnChannel<Fields = object> = { readonly channel: number } & Readonly<Fields>;
type Assignment = OnChannel<{ channelType: ChannelType; network: number }>;

const message = (messageId: Id, ...data: number[]): OutgoingMessage => ({ messageId, data });

export const setNetworkKey = (key: readonly number[]) => message(Id.NETWORK_KEY_0x46, ANT_PLUS_NETWORK, ...key);

export const assignChannel = ({ channel, channelType, network }: Assignment) =>
  message(Id.ASSIGN_CHANNEL_0x42, channel, channelType, network);

/** The channel never settles on one sensor, and so hears all of them. */
export const assignChannelExt = ({ channel, channelType, network }: Assignment) =>
  message(Id.ASSIGN_CHANNEL_0x42, channel, channelType, network, ChannelTypeExtended.ADV_AlwaysSearch_0x01);

export const assignMessagePeriod = ({ channel, period }: OnChannel<{ period: number }>) =>
  message(Id.CHANNEL_MESG_PERIOD_0x43, channel, ...wordBytes(period));

export function setChannelId(id: OnChannel<ChannelConfig & { pairingEnabled: boolean }>): OutgoingMessage {
  const type = id.deviceTypeId | (id.pairingEnabled ? 0x80 : 0);
  return message(Id.CHANNEL_ID_0x51, id.channel, ...wordBytes(id.deviceNumber), type, id.transmissionTypeId);
}

export const setChannelFrequency = ({ channel, rfFreqOffset }: OnChannel<{ rfFreqOffset: number }>) =>
  message(Id.CHANNEL_RADIO_FREQ_0x45, channel, rfFreqOffset);

/** Limits the search of high priority, which disturbs other channels. 0 turns it off. */
export const setChannelSearchTimeout = ({ channel, timeout }: OnChannel<{ timeout: number }>) =>
  message(Id.CHANNEL_SEARCH_TIMEOUT_0x44, channel, timeout);

/** 255 searches for ever. */
export const setLowPrioritySearchTimeout = ({ channel, timeout }: OnChannel<{ timeout: number }>) =>
  message(Id.SET_LP_SEARCH_TIMEOUT_0x63, channel, timeout);

/** Data messages then carry the channel id of their sender. */
export const enableRxExtMessages = ({ channel, isEnabled }: OnChannel<{ isEnabled: boolean }>) =>
  message(Id.RX_EXT_MESGS_ENABLE_0x66, channel, Number(isEnabled));

export const openChannel = ({ channel }: OnChannel) => message(Id.OPEN_CHANNEL_0x4B, channel);
export const openRxScanModeMessages = ({ channel }: OnChannel) => message(Id.OPEN_RX_SCAN_0x5B, channel);
export const closeChannel = ({ channel }: OnChannel) => message(Id.CLOSE_CHANNEL_0x4C, channel);
export const unassignChannel = ({ channel }: OnChannel) => message(Id.UNASSIGN_CHANNEL_0x41, channel);

export const acknowledgedData = ({ channel, page }: OnChannel<{ page: Page }>) =>
  message(Id.ACKNOWLEDGED_DATA_0x4F, channel, ...page);

// Incoming

export interface ChannelEvent {
  readonly channel: number;
  /** The message that is answered, or `EVENT_0x01` for something that happened on the radio channel. */
  readonly messageId: number;
  readonly code: number;
}

export function unpackChannelEvent({ id, data }: IncomingMessage): ChannelEvent | undefined {
  if (id !== Id.RESPONSE_EVENT_0x40 || data.length < 3) return undefined;
  return { channel: byteAt(data, 0), messageId: byteAt(data, 1), code: byteAt(data, 2) };
}

export interface DataMessage extends Partial<ChannelConfig> {
  readonly channel: number;
  readonly pageNumber: number;
  /** The page, and whatever the stick has appended to it. */
  readonly payload: readonly number[];
}

const PLAIN_DATA: readonly number[] = [Id.BROADCAST_DATA_0x4E, Id.ACKNOWLEDGED_DATA_0x4F];
const EXTENDED_DATA: readonly number[] = [Id.EXT_BROADCAST_DATA_0x5D, Id.EXT_ACKNOWLEDGED_DATA_0x5E];
/** The flag byte after the page has this value when the channel id, and nothing else, follows. */
const CHANNEL_ID_FOLLOWS = 0x80;

export function isDataMessage({ id }: IncomingMessage): boolean {
  return PLAIN_DATA.includes(id) || EXTENDED_DATA.includes(id);
}

export function unpackANTDataMessage(incoming: IncomingMessage): DataMessage | undefined {
  if (!isDataMessage(incoming)) return undefined;
  const { id, data } = incoming;
  const isExtended = EXTENDED_DATA.includes(id);
  const [pageStart, senderStart] = isExtended ? [5, 1] : [1, 10];
  return {
    channel: byteAt(data, 0),
    pageNumber: byteAt(data, pageStart),
    payload: data.slice(pageStart),
    deviceNumber: isExtended || data[9] === CHANNEL_ID_FOLLOWS ? wordAt(data, senderStart) : undefined,
    deviceTypeId: data.at(senderStart + 2),
    transmissionTypeId: data.at(senderStart + 3),
  };
}

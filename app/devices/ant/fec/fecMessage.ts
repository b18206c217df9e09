// The 13-byte ANT message that carries one page of the fitness equipment profile (FE-C):
// sync, length, type, channel, eight page bytes, checksum.

import { logWarningOnce } from '@app/core/logging/failures';

export const DATATYPE_BROADCAST = 0x4e;
export const DATATYPE_ACKNOWLEDGED = 0x4f;
export const DATATYPE_BURST = 0x50;
export const DATATYPE_ADVANCED_BURST = 0x72;

/** Commands sent through the Bluetooth tunnel carry this channel. The trainer's own messages may carry any. */
export const TACX_FEC_OVER_BLE_CHANNEL = 5;

export const SYNC_BYTE = 0xa4;
export const PAGE_LENGTH = 8;
const MESSAGE_LENGTH = 13;
/** The length byte counts the channel and the page. */
const CONTENT_LENGTH = 9;

/** Eight bytes, the first of which is the page number. */
export type Page = readonly number[];

export const sync = (message: Uint8Array) => message[0];
export const length = (message: Uint8Array) => message[1];
export const type = (message: Uint8Array) => message[2];
export const channel = (message: Uint8Array) => message[3];
export const page = (message: Uint8Array) => message[4];
export const checksum = (message: Uint8Array) => message[12];

export function pageBytes(message: Uint8Array): Page {
  return [...message.subarray(4, 4 + PAGE_LENGTH)];
}

export function makeMessage(datatype: number, channelNumber: number, content: Page): Uint8Array {
  if (content.length !== PAGE_LENGTH) throw new Error('ANT+ messages must contain exactly 8 bytes of message content');
  const message = Uint8Array.of(SYNC_BYTE, CONTENT_LENGTH, datatype, channelNumber, ...content, 0);
  message[12] = calcChecksum(message);
  return message;
}

export function calcChecksum(message: Uint8Array): number {
  if (message.length !== MESSAGE_LENGTH) throw new Error('ANT+ messages must contain exactly 13 bytes');
  return message.subarray(0, -1).reduce((sum, byte) => sum ^ byte, 0);
}

/** Tells whether the message is usable, and logs the first message that is not, with the reason. */
export function validate(message: Uint8Array): boolean {
  if (message.length !== MESSAGE_LENGTH) {
    logWarningOnce('ANT+ message does not have length 13');
  } else if (length(message) !== CONTENT_LENGTH) {
    logWarningOnce(
      'ANT+ message does not have exactly 9 bytes of data, including the data type and message content',
      toHexBytes(message),
    );
  } else if (calcChecksum(message) !== checksum(message)) {
    logWarningOnce('Ignoring ANT+ message because its content does not match its checksum.', toHexBytes(message));
  } else if (sync(message) !== SYNC_BYTE) {
    logWarningOnce('Ignoring ANT+ message because it does not begin with the sync byte.', toHexBytes(message));
  } else {
    return true;
  }
  return false;
}

export function toHexBytes(bytes: Iterable<number>): string[] {
  return Array.from(bytes, (byte) => byte.toString(16).padStart(2, '0'));
}

export function byteAt(bytes: readonly number[], index: number): number {
  return bytes[index] ?? 0;
}

/** ANT sends the low byte first. */
export function wordAt(bytes: readonly number[], index: number): number {
  return byteAt(bytes, index) | (byteAt(bytes, index + 1) << 8);
}

/** Only crank torque frequency meters send the high byte first. */
export function bigEndianWordAt(bytes: readonly number[], index: number): number {
  return (byteAt(bytes, index) << 8) | byteAt(bytes, index + 1);
}

export function wordBytes(value: number): [low: number, high: number] {
  return [value & 0xff, (value >> 8) & 0xff];
}

/** ANT+ marks a field that has no value by setting all of its bits. */
export function unless(invalid: number, value: number): number | undefined {
  return value === invalid ? undefined : value;
}

import { toBytes, toText } from '@app/data/files/textEncoding';

/** The lowest byte comes first. No bytes are 0. */
export function toNumber(bytes: Uint8Array, signed = false): number {
  const unsigned = bytes.reduceRight((number, byte) => number * 256 + byte, 0);
  const range = 256 ** bytes.length;
  return signed && unsigned * 2 >= range ? unsigned - range : unsigned;
}

/** The lowest byte comes first, and a negative number is in two's complement. The width is at most 4. */
export function asBytes(value: number, width: number): number[] {
  return Array.from({ length: width }, (_, index) => (value >> (8 * index)) & 0xff);
}

export function toHexString(bytes: Iterable<number>): string {
  return Array.from(bytes, (byte) => byte.toString(16).padStart(2, '0').toUpperCase()).join(' ');
}

/** Skips whatever stands between the pairs of digits. */
export function fromHexString(text: string): Uint8Array {
  return Uint8Array.from(text.match(/[0-9a-f]{2}/gi) ?? [], (pair) => parseInt(pair, 16));
}

/** The bytes are in the order of the text. */
export const bleUUIDStringToBytes = fromHexString;

export function base64EncArr(bytes: Uint8Array): string {
  return toText(bytes, 'base64');
}

export function base64DecToArr(text: string): Uint8Array {
  return toBytes(text, 'base64');
}

export function UTF8ArrToStr(bytes: Uint8Array): string {
  return toText(bytes, 'utf8');
}

export function stringToUtf8Base64(text: string): string {
  return base64EncArr(toBytes(text, 'utf8'));
}

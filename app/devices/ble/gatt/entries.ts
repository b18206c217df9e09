import { type BLECharacteristic, READING_KINDS, type ReadingKind } from '../../model/sides';
import type { Field } from './fields';

/** A uuid is always the full text in lower case, and is compared exactly. */
export interface ServiceEntry {
  readonly uuid: Lowercase<string>;
  readonly name: string;
  /** Devices advertise it, so the browser's chooser finds them by it. */
  readonly isAdvertised?: boolean;
}

/** What every value carries that was parsed from fields. */
export interface ParsedValue {
  readonly _raw: Uint8Array;
  readonly _rawFormatted: string;
  /** When the value arrived, in milliseconds since the Unix epoch. */
  readonly timestamp: number;
}

/** A known characteristic. Without `isText` and `fields`, its value stays the raw bytes. */
export interface CharacteristicEntry<Value = unknown> {
  readonly uuid: Lowercase<string>;
  readonly name: string;
  readonly isText?: boolean;
  readonly fields?: readonly Field[];
  /** Marks a measurement, and tells which readings one of its values renews. */
  readingsIn?(value: Value): readonly ReadingKind[];
  /** Carries the type only. */
  readonly valueType?: Value;
}

/** The full form of a 16-bit number that the Bluetooth standard assigns. */
export function standardUuid(number: number): Lowercase<string> {
  return `${number.toString(16).padStart(8, '0')}-0000-1000-8000-00805f9b34fb` as Lowercase<string>;
}

/** The characteristic's value if it is the entry's characteristic and has one, or else null. */
export function valueOf<Value>(
  characteristic: BLECharacteristic | null | undefined,
  entry: CharacteristicEntry<Value>,
): Value | null {
  return characteristic && isOf(characteristic, entry) ? characteristic.value : null;
}

function isOf<Value>(
  characteristic: BLECharacteristic,
  entry: CharacteristicEntry<Value>,
): characteristic is BLECharacteristic & { readonly value: Value | null } {
  return characteristic.uuid === entry.uuid;
}

/** The kinds of reading that have a number. */
export function present(readings: Partial<Record<ReadingKind, number>>): ReadingKind[] {
  return READING_KINDS.filter((kind) => readings[kind] !== undefined);
}

/*
 * Decodes the bytes that arrive for a characteristic and publishes them, with their meaning, to
 * MobX observers. One definition per known uuid is built when the module loads and is shared by
 * the characteristics with that uuid, since it holds no earlier values. Each characteristic has
 * its own augmentors, which do remember them. New bytes come in through `onNewValue`, which
 * decodes, augments and then publishes.
 */
import { mapifyValue } from '@app/core/tools/collections';
import type { CharacteristicProperties } from '@platform/bluetooth/BluetoothCentral';
import { action, makeObservable, observableRef } from 'mobx';
import type { Clock } from '../../model/Clock';
import type { BLECharacteristic } from '../../model/sides';
import { type Augmentor, getAugmentors } from './augmentors';
import { toHexString, UTF8ArrToStr } from './bytes';
import { CharacteristicMap } from './characteristics';
import type { CharacteristicEntry, ParsedValue } from './entries';
import { assignAll, createDefinition, type FieldDefinition, type Props } from './fields';

export class CharacteristicDefinition {
  private readonly fields: readonly FieldDefinition[] | undefined;

  constructor(readonly def: CharacteristicEntry) {
    this.fields = def.fields?.map(createDefinition);
  }

  /** Null for a characteristic that has no parsed form. */
  interpret(bytes: Uint8Array, timestamp: number): string | (Props & ParsedValue) | null {
    if (this.def.isText) return UTF8ArrToStr(bytes);
    if (!this.fields) return null;
    const value = {
      _raw: bytes,
      // Runs on each read, so no text is built for a value that nobody prints. The getter is
      // enumerable, so `formatParsed` includes its result.
      get _rawFormatted() {
        return toHexString(bytes);
      },
      timestamp,
    };
    // The fields are read in order into this one object, because a condition looks up the flags
    // that an earlier field stored there.
    assignAll(this.fields, value, bytes);
    return value;
  }
}

const definitions = mapifyValue(
  CharacteristicMap.values(),
  ({ uuid }): string => uuid,
  (entry) => new CharacteristicDefinition(entry),
);

export function characteristicDefinition(uuid: string): CharacteristicDefinition | undefined {
  return definitions.get(uuid);
}

/** A characteristic with its last bytes and what they mean. Read its value with `valueOf`. Observable. */
export class BaseBleCharacteristic implements BLECharacteristic {
  raw: Uint8Array | null = null;
  /** A value object, a text, or the raw bytes. Every value that arrives is a new object. */
  value: unknown = null;
  readonly definition: CharacteristicDefinition | undefined;
  private readonly augmentors: readonly Augmentor[];

  constructor(
    readonly uuid: string,
    readonly serviceUuid: string,
    readonly properties: CharacteristicProperties,
    private readonly clock: Clock,
  ) {
    this.definition = characteristicDefinition(uuid);
    this.augmentors = getAugmentors(uuid).map((create) => create());
    makeObservable(this, { raw: observableRef, value: observableRef, onNewValue: action });
  }

  get name(): string {
    return this.definition?.def.name ?? '';
  }

  get formattedValue(): string {
    const { value } = this;
    if (value === null) return '---';
    if (value instanceof Uint8Array) return toHexString(value);
    return typeof value === 'string' ? value : formatParsed(value);
  }

  onNewValue(bytes: Uint8Array | null): void {
    const parsed = bytes && this.definition?.interpret(bytes, this.clock.now());
    // Augmentors write into the object, so they run before it is published: observers are told of
    // a new reference, not of props added later.
    if (parsed && typeof parsed !== 'string') {
      for (const augmentor of this.augmentors) augmentor.augment(parsed);
    }
    this.raw = bytes;
    // With `||` an empty text falls back to its bytes, as do an unknown uuid and an entry without
    // fields. Null bytes clear both properties.
    this.value = parsed || bytes;
  }
}

/** A value object as JSON, with its bytes in hexadecimal only. */
export function formatParsed(value: unknown): string {
  // JSON.stringify leaves out a key whose replacement is undefined. A Uint8Array would otherwise
  // print as an object with one key per byte.
  return JSON.stringify(value, (key, member: unknown) => (key === '_raw' ? undefined : member));
}

/** Writes to the developer's console, not to the log file. */
export function logCharacteristicValue(characteristic: BaseBleCharacteristic, label: string): void {
  console.debug(`${characteristic.name} ${label}`.trim(), characteristic.formattedValue);
}

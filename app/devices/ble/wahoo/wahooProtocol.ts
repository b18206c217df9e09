import { asBytes, toNumber } from '../gatt/bytes';
import type { CharacteristicEntry, ParsedValue } from '../gatt/entries';
import { unsigned } from '../gatt/fields';

export enum WahooControlPointOpCode {
  Unlock = 0x20,
  TrainerSetResistanceMode = 0x40,
  TrainerSetStandardMode = 0x41,
  TrainerSetErgMode = 0x42,
  TrainerInitSpindown = 0x49,
  TrainerSpindownResult = 0x5a,
}

/** Some trainers obey no command until they have received this on the present connection. */
export const UNLOCK_CODE = [0xee, 0xfc];
/** The operand of the resistance mode runs backwards, from this down to 0. */
export const LEAST_RESISTANCE = 16_383;
const SET_TILT = 0x66;

/** For the advanced fitness machine control point. The grade travels in signed hundredths of a percent. */
export function tiltCommand(percent: number): Uint8Array {
  return Uint8Array.of(SET_TILT, ...asBytes(Math.round(percent * 100), 2));
}

/** The first byte of an answer. Any other first byte begins an event. */
const RESPONSE = 0x01;
const SUCCESS = 0x01;

export interface WahooSpindownEvent {
  /** Seconds. */
  readonly time: number;
  readonly temperature: number;
  readonly offset: number;
}

export interface WahooControlPointValue extends ParsedValue {
  readonly marker?: number;
  /** The op code that is answered, or the op code of the event. */
  readonly key?: number;
  readonly response?: { readonly key: number; readonly success: boolean };
  readonly event?: WahooSpindownEvent;
}

export function isResponse(
  value: WahooControlPointValue,
): value is WahooControlPointValue & Required<Pick<WahooControlPointValue, 'response'>> {
  return value.response !== undefined;
}

export function isEvent(value: WahooControlPointValue): boolean {
  return value.key !== undefined && value.marker !== RESPONSE;
}

/**
 * UNVERIFIED. The result is known to hold time, temperature and a 16-bit offset, all zero after a failure. Their order,
 * widths and scales are a guess: milliseconds first, the offset last, and the temperature between them.
 */
function readSpindownResult(bytes: Uint8Array): WahooSpindownEvent {
  return {
    time: toNumber(bytes.subarray(0, 2)) / 1000,
    temperature: toNumber(bytes.subarray(2, -2).subarray(0, 2), true),
    offset: toNumber(bytes.subarray(-2)),
  };
}

/** A characteristic of the Cycling Power service. */
export const WahooCyclingPowerControlPoint: CharacteristicEntry<WahooControlPointValue> = {
  uuid: 'a026e005-0a7d-4ab3-97fa-f1500f9feb8b',
  name: 'Wahoo Cycling Power Control Point',
  fields: [
    unsigned('marker', 1),
    unsigned('key', 1),
    {
      prop: 'response',
      discriminator: ['marker', RESPONSE],
      transform: ({ key }, [status]) => [{ key, success: status === SUCCESS }, 1],
    },
    {
      prop: 'event',
      discriminator: ['key', WahooControlPointOpCode.TrainerSpindownResult],
      transform: ({ marker }, rest) => [marker === RESPONSE ? undefined : readSpindownResult(rest), rest.length],
    },
  ],
};

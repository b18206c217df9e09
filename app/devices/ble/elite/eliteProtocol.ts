import { clamp } from '@app/core/tools/numbers';
import { asBytes } from '../gatt/bytes';

const SET_POWER = 0x00;
const SET_RESISTANCE = 0x01;
const MOST_WATTS = 4000;
const FULL_RESISTANCE = 200;

/** The advertised name of the Kura, which measures power and takes no commands. */
export const KURA = 'KU';
/** The advertised name of the trainer whose resistance in a test is set far lower than that of the others. */
export const HARD_TRAINER = 'DR';

/** These models count the revolutions of a roller, which turns this many times faster than the wheel. */
const ROLLER_RATIOS: ReadonlyMap<string | null, number> = new Map([
  [KURA, 3.43],
  ['TM', 17.6],
  ['RX', 25.34],
  ['RM', 25.34],
]);

/** The millimetres that one counted revolution of the named model stands for. */
export function countedCircumference(name: string | null, wheelCircumference: number): number {
  return wheelCircumference / (ROLLER_RATIOS.get(name) ?? 1);
}

/** The trainer answers no command. */
export class EliteControlPoint {
  constructor(private readonly write: (bytes: Uint8Array) => Promise<void>) {}

  setErgMode(watts: number): Promise<void> {
    return this.write(Uint8Array.of(SET_POWER, ...asBytes(Math.round(clamp(watts, 0, MOST_WATTS)), 2)));
  }

  setResistanceMode(scale: number): Promise<void> {
    return this.write(Uint8Array.of(SET_RESISTANCE, Math.round(clamp(scale, 0, 1) * FULL_RESISTANCE)));
  }
}

import type { Chance } from '@service/sample/Chance';
import type { TestDevice } from '../testDevice';
import type { SimulatedDevice } from './SimulatedDevice';
import type { Told, View } from './Told';

/** How many milliseconds the rider waits for an action to end before doing something else. */
const PATIENCE = 60_000;

/** The account keeps no time for a switch that is back where it was, so another device's choice may last. */
const WITHOUT_TIME = ['isMetric'];

/** A step of the simulation: what the rider does on one device. Null if the device shows nothing to do it with. */
export type Step = (hand: Hand) => Promise<string | null>;

/** A rider at a device. */
export class Hand {
  constructor(
    readonly device: SimulatedDevice,
    readonly told: Told,
    readonly shown: View,
    readonly chance: Chance,
    /** The number of the step. Values that the rider enters contain it, so that they differ from all others. */
    readonly number: number,
  ) {}

  get app(): TestDevice {
    return this.device.app;
  }

  /** Makes a choice that replaces every earlier one, on whichever device. */
  choose(field: string, value: unknown, save: (app: TestDevice) => Promise<unknown>): Promise<string> {
    const knowsTime = this.device.knowsTime && !WITHOUT_TIME.includes(field);
    return this.change({ [field]: String(value) }, save, PATIENCE, knowsTime ? Date.now() : null);
  }

  /**
   * Changes what the rider sees. `save` calls what the screen would call. It resolves with null or false where the
   * screen would say that the change was not saved.
   */
  async change(
    values: Readonly<Record<string, string | undefined>>,
    save: (app: TestDevice) => Promise<unknown>,
    patience = PATIENCE,
    chosenAt: number | null = null,
  ): Promise<string> {
    const end = this.told.begin(this.device.name, this.shown, values, chosenAt);
    const results: string[] = [];
    const attempt = async (app: TestDevice) => {
      const result = await save(app).then(
        (value) => (value === null || value === false ? 'not sent' : 'saved'),
        () => 'failed' as const,
      );
      results.push(result);
      // A second attempt that was not sent proves nothing, because the first one may have arrived.
      if (result === 'saved' || results.length === 1) end(result);
    };
    await this.device.use(attempt, patience);
    while (results.at(-1) === 'failed' && this.chance.pick([true, false])) await this.device.use(attempt, patience);
    const [[field, value] = [], ...others] = Object.entries(values);
    const more = others.length > 0 ? ` and ${others.length} more` : '';
    return `${field} = ${value ?? 'gone'}${more} (${results.join(', ') || 'no answer'})`;
  }
}

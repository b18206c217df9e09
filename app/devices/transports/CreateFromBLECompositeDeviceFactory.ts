/*
 * Turns a Bluetooth device into a composite with one behaviour for each factory that accepts it,
 * and later tells whether the device has come to offer more. Both answers come from the same
 * matching, and a remembered service count spares the second one that work while the count stands
 * still.
 */
import { inject } from '@app/core/container/inject';
import { LoggerFactory } from '@app/core/logging/LoggerFactory';
import { BEHAVIOR_FACTORIES } from '../ble/behaviorFactories';
import { type Clock, DateClock } from '../model/Clock';
import { CompositeDevice } from '../model/CompositeDevice';
import type { BLEBehavior, BLEDevice } from '../model/sides';

export const MAX_ADVERTISING_DATA_BEFORE_CREATION = 10;

export class CreateFromBLECompositeDeviceFactory {
  static readonly singleton = true;

  private readonly servicesSeen = new WeakMap<CompositeDevice, number>();

  constructor(
    readonly factories = BEHAVIOR_FACTORIES,
    private readonly loggerFactory = inject(LoggerFactory),
    private readonly clock: Clock = inject(DateClock),
  ) {}

  /** Null while no factory recognises the device. */
  createFromBLEDevice(device: BLEDevice): CompositeDevice | null {
    const behaviors = this.behaviorsFor(device);
    if (behaviors.length === 0) return null;
    const composite = new CompositeDevice(this.loggerFactory.makeTaggedLogger('CompositeDevice'), this.clock);
    composite.setBle(device);
    for (const behavior of behaviors) composite.addBleBehavior(behavior);
    this.servicesSeen.set(composite, device.supportedServices.length);
    return composite;
  }

  /** Some trainers show a service only once somebody pedals. Then the device can do more than its behaviours know of. */
  hasOutgrown(composite: CompositeDevice): boolean {
    const { ble, bleBehaviors } = composite;
    if (!ble || ble.supportedServices.length === this.servicesSeen.get(composite)) return false;
    // Stored before the matching, so each change of the count is judged once, and a repeated call
    // returns false until it changes again.
    this.servicesSeen.set(composite, ble.supportedServices.length);
    return this.behaviorsFor(ble).length > bleBehaviors.length;
  }

  private behaviorsFor(device: BLEDevice): BLEBehavior[] {
    const mayWait = device.advertisingDataCount <= MAX_ADVERTISING_DATA_BEFORE_CREATION;
    const behaviors: BLEBehavior[] = [];
    for (const factory of this.factories) {
      // Ends the whole search, not just this factory's turn, but keeps the behaviours already
      // found. At a count of 10 a factory can still hold things up; from 11 on it must decide with
      // what there is.
      if (mayWait && factory.needsMoreInfo(device)) break;
      const behavior = factory.create(device, this.loggerFactory);
      if (behavior) behaviors.push(behavior);
    }
    return behaviors;
  }
}

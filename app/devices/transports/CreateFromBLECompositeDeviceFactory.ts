import { inject } from '@app/core/container/inject';
import { LoggerFactory } from '@app/core/logging/LoggerFactory';
import { BEHAVIOR_FACTORIES } from '../ble/behaviorFactories';
import { type Clock, DateClock } from '../model/Clock';
import { CompositeDevice } from '../model/CompositeDevice';
import type { BLEDevice } from '../model/sides';

export const MAX_ADVERTISING_DATA_BEFORE_CREATION = 10;

export class CreateFromBLECompositeDeviceFactory {
  static readonly singleton = true;

  constructor(
    readonly factories = BEHAVIOR_FACTORIES,
    private readonly loggerFactory = inject(LoggerFactory),
    private readonly clock: Clock = inject(DateClock),
  ) {}

  /** Null while no factory recognises the device. */
  createFromBLEDevice(device: BLEDevice): CompositeDevice | null {
    const mayWait = device.advertisingDataCount <= MAX_ADVERTISING_DATA_BEFORE_CREATION;
    let composite: CompositeDevice | null = null;
    for (const factory of this.factories) {
      if (mayWait && factory.needsMoreInfo(device)) break;
      const behavior = factory.create(device, this.loggerFactory);
      if (!behavior) continue;
      composite ??= new CompositeDevice(this.loggerFactory.makeTaggedLogger('CompositeDevice'), this.clock);
      composite.setBle(device);
      composite.addBleBehavior(behavior);
    }
    return composite;
  }
}

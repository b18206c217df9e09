import { inject } from '@app/core/container/inject';
import { ActiveDeviceModel } from '@app/devices/readings/ActiveDeviceModel';
import { ActiveDeviceSelector } from '@app/devices/readings/ActiveDeviceSelector';
import { reaction } from 'mobx';
import { BehaviorSubject } from 'rxjs';
import { NO_READINGS, type PlayerDeviceState } from './PlayerDeviceState';

/** The readings of the active devices as a stream. Every new reading of power, cadence or speed yields a record. */
export class ActiveDeviceSubject {
  static readonly singleton = true;

  readonly deviceState$ = new BehaviorSubject(NO_READINGS);

  constructor(selector = inject(ActiveDeviceSelector), model = inject(ActiveDeviceModel)) {
    const read = (): PlayerDeviceState => {
      // The counters advance even when a reading repeats its value.
      void [selector.cadenceTick, selector.speedTick, selector.powerTick];
      return {
        cadence: model.cadence,
        instantaneousPower: model.power,
        smoothedPower: null,
        heartRate: model.heartRate,
        speed: model.speed,
        isPowerAvailable: model.hasPower,
        isPedalingAvailable: model.hasPower || model.hasCadence,
        powerSource: model.powerSourceName,
      };
    };
    reaction(read, (state) => this.deviceState$.next(state), { fireImmediately: true });
  }

  getDeviceState(): PlayerDeviceState {
    return this.deviceState$.value;
  }
}

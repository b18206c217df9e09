import { inject } from '@app/core/container/inject';
import { makeAutoObservable } from 'mobx';
import { ActiveDeviceSelector } from './ActiveDeviceSelector';
import { SpeedwattDevice } from './SpeedwattDevice';

/** The rider's readings right now, whichever device supplies them. A missing reading is null. Observable. */
export class ActiveDeviceModel {
  static readonly singleton = true;

  constructor(
    private readonly selector = inject(ActiveDeviceSelector),
    private readonly speedwatt = inject(SpeedwattDevice),
  ) {
    makeAutoObservable(this, {}, { deep: false });
  }

  get heartRate(): number | null {
    return this.selector.heartRate;
  }

  /** Kilometres per hour. */
  get speed(): number | null {
    return this.selector.smoothedSpeed;
  }

  get cadence(): number | null {
    return this.selector.cadence;
  }

  get hasCadence(): boolean {
    return this.cadence !== null;
  }

  /** Measured power, never the estimate. */
  get realPower(): number | null {
    return this.selector.power;
  }

  get realPowerSource(): string | null {
    return this.selector.powerDevice?.name ?? null;
  }

  get hasRealPower(): boolean {
    return this.realPower !== null;
  }

  /** The estimate from speed counts only while no device can measure power. */
  get power(): number | null {
    return this.selector.hasPower ? this.realPower : this.speedwatt.power;
  }

  get hasPower(): boolean {
    return this.power !== null;
  }

  get powerSourceName(): string | null {
    return this.speedwatt.isConnected ? this.speedwatt.powerSource : this.realPowerSource;
  }

  get hasPowerMeterConnected(): boolean {
    return this.selector.hasPowerMeter;
  }
}

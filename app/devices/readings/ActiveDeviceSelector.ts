import { inject } from '@app/core/container/inject';
import { SensorType } from '@app/core/enumerations';
import { roundDecimal } from '@app/core/tools/numbers';
import { action, makeAutoObservable, reaction } from 'mobx';
import { DeviceDiscoveryModel } from '../discovery/DeviceDiscoveryModel';
import { byUse, type Device } from '../model/Device';
import { rankOf } from '../model/sensors';
import type { ReadingKind } from '../model/sides';

/** A sensor that was made for a reading is trusted more than a device that derives it. */
const PREFERRED = {
  cadence: [SensorType.Cadence, SensorType.SpeedCadence, SensorType.Power, SensorType.Trainer],
  speed: [SensorType.Speed, SensorType.SpeedCadence, SensorType.Trainer],
  heartRate: [SensorType.HeartRate],
};
/** The smoothed speed is the mean of the present speed and of this many samples, taken a second apart. */
const EARLIER_SPEEDS = 2;

/**
 * Chooses the connected device that supplies each reading. A device that falls silent loses its role to the next best,
 * and gets it back with its next reading. Observable.
 */
export class ActiveDeviceSelector {
  static readonly singleton = true;

  private earlierSpeeds: readonly number[] = [];

  constructor(private readonly model = inject(DeviceDiscoveryModel)) {
    makeAutoObservable(this, {}, { deep: false });
    this.sampleSpeed();
  }

  /**
   * A power meter that has measured anything beats a trainer. While no device reports power, one that can counts as the
   * source all the same.
   */
  get powerDevice(): Device | null {
    const byRank = (a: Device, b: Device) => byUse('power', a, b) || Number(a.isTrainer) - Number(b.isTrainer);
    return [...this.powerSources].sort(byRank)[0] ?? null;
  }

  /** Also one that has measured nothing yet, so that power matching can be set up before the ride. */
  get hasPowerMeter(): boolean {
    return this.powerSources.some(({ isTrainer }) => !isTrainer);
  }

  get cadenceDevice(): Device | null {
    return this.best('cadence');
  }

  get speedDevice(): Device | null {
    return this.best('speed');
  }

  get heartRateDevice(): Device | null {
    return this.best('heartRate');
  }

  get hasPower(): boolean {
    return this.powerDevice !== null;
  }

  get power(): number | null {
    return this.powerDevice?.power ?? null;
  }

  get cadence(): number | null {
    return this.cadenceDevice?.cadence ?? null;
  }

  get heartRate(): number | null {
    return this.heartRateDevice?.heartRate ?? null;
  }

  /** Kilometres per hour. */
  get smoothedSpeed(): number | null {
    const speed = this.speedDevice?.speed ?? null;
    if (speed === null) return null;
    const sum = this.earlierSpeeds.reduce((total, earlier) => total + earlier, speed);
    return roundDecimal(sum / (this.earlierSpeeds.length + 1), 2);
  }

  // The counters change with every reading of the active device. Their values mean nothing.

  get powerTick(): number {
    return this.powerDevice?.powerTick ?? 0;
  }

  get cadenceTick(): number {
    return this.cadenceDevice?.cadenceTick ?? 0;
  }

  get speedTick(): number {
    return this.speedDevice?.speedTick ?? 0;
  }

  private get powerSources(): readonly Device[] {
    const capable = this.model.connectedDevices.filter((device) => device.supportsPower && !device.useCadenceOnly);
    const reporting = capable.filter((device) => device.power !== null);
    return reporting.length > 0 ? reporting : capable;
  }

  private best(kind: Exclude<ReadingKind, 'power'>): Device | null {
    const rank = (device: Device) => rankOf(device.sensorType, PREFERRED[kind]);
    const reporting = this.model.connectedDevices.filter((device) => device[kind] !== null);
    return reporting.sort((a, b) => byUse(kind, a, b) || rank(a) - rank(b))[0] ?? null;
  }

  /** Samples go by the clock: some sensors report only changes, and their last change would never leave the mean. */
  private sampleSpeed(): void {
    let timer: ReturnType<typeof setInterval> | undefined;
    reaction(
      () => this.speedDevice,
      (device) => {
        clearInterval(timer);
        this.earlierSpeeds = [];
        if (!device) return;
        const sample = () => (this.earlierSpeeds = [...this.earlierSpeeds, device.speed ?? 0].slice(-EARLIER_SPEEDS));
        timer = setInterval(action(sample), 1000);
      },
      { fireImmediately: true },
    );
  }
}

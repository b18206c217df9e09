import { makeAutoObservable } from 'mobx';
import { DefaultWheelCircumference } from '../../model/CompositeDevice';
import { calculateSpeed } from '../../model/sensors';
import type { RevolutionsValue } from '../gatt/measurements';

/** Kilometres per hour. */
const IMPLAUSIBLE_SPEED = 150;

/** Turns the rates of a CSC Measurement into cadence and speed. Observable. */
export class CyclingSpeedCadenceMeasurement {
  /** Kilometres per hour. */
  speed: number | null = null;
  cadence: number | null = null;
  timestamp: number | null = null;
  /** Millimetres. A change takes effect with the next measurement. */
  wheelCircumference = DefaultWheelCircumference;

  constructor() {
    makeAutoObservable(this);
  }

  update({ crankRpm, wheelRpm, timestamp }: Pick<RevolutionsValue, 'crankRpm' | 'wheelRpm' | 'timestamp'>): void {
    this.timestamp = timestamp;
    this.cadence = crankRpm === undefined ? null : Math.max(0, Math.trunc(crankRpm));
    const speed = wheelRpm === undefined ? null : calculateSpeed(wheelRpm, this.wheelCircumference);
    if (speed === null || speed < IMPLAUSIBLE_SPEED) this.speed = speed;
  }

  setWheelCircumference(millimetres: number): void {
    this.wheelCircumference = millimetres;
  }
}

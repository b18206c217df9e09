import { kilometersPerMeter, kilometersPerMile, kilometersToMiles, secondsPerHour, yardsPerMeter } from './conversions';

/** A metric unit and its statute counterpart. The last three are paces. */
export type SpeedUnitKey = 'kph-mph' | 'kps-mps' | 'mps-yps' | 'min-per' | 'sec-per-m-y' | 'sec-per-km-mi';

export class Speed {
  /** Below `floor`, in metres per second, the athlete stands still and every pace is 0. */
  constructor(
    private _speed = 0,
    readonly isMetric = false,
    private readonly floor = 0.1,
  ) {}

  static fromMps(mps: number, isMetric = false, floor = 0.01): Speed {
    return new Speed(mps, isMetric, floor);
  }

  set(mps: number): this {
    this._speed = mps;
    return this;
  }

  get has(): boolean {
    return this._speed > 0;
  }

  get isValid(): boolean {
    return Number.isFinite(this._speed);
  }

  get mps(): number {
    return this._speed;
  }

  get yps(): number {
    return yardsPerMeter * this._speed;
  }

  get kmPerSecond(): number {
    return kilometersPerMeter * this._speed;
  }

  get milesPerSecond(): number {
    return kilometersToMiles(this.kmPerSecond);
  }

  get kmPerHour(): number {
    return this.kmPerSecond * secondsPerHour;
  }

  get milesPerHour(): number {
    return this.milesPerSecond * secondsPerHour;
  }

  /** Unlike `kmPerHour`, this keeps round speeds exact, so it is the one to store. */
  get kph(): number {
    return (18 * this._speed) / 5;
  }

  get mph(): number {
    return kilometersToMiles(this.kph);
  }

  /** Seconds per kilometre. */
  get spk(): number {
    return this._speed < this.floor ? 0 : 1 / this.kmPerSecond;
  }

  /** Seconds per mile. */
  get spm(): number {
    return kilometersPerMile * this.spk;
  }

  /** Paces are rounded to whole numbers, speeds are not. */
  speed(key: SpeedUnitKey, isMetric = this.isMetric): number {
    switch (key) {
      case 'kph-mph':
        return isMetric ? this.kmPerHour : this.milesPerHour;
      case 'kps-mps':
        return isMetric ? this.kmPerSecond : this.milesPerSecond;
      case 'mps-yps':
        return isMetric ? this.mps : this.yps;
      case 'min-per':
        return Math.round((isMetric ? this.spk : this.spm) / 60);
      case 'sec-per-m-y':
        return Math.round(this.spk / 10 / (isMetric ? 1 : yardsPerMeter));
      case 'sec-per-km-mi':
        return Math.round(isMetric ? this.spk : this.spm);
    }
  }
}

import { clamp } from '@app/core/tools/numbers';

/** Estimates one slowly changing quantity from noisy measurements. */
export class KalmanFilter {
  private estimate: number | null = null;
  private covariance = 0;

  constructor(
    /** The higher it is, the faster the estimate follows the measurements. */
    public processNoise: number,
    readonly measurementNoise: number,
  ) {}

  filter(measurement: number): number {
    if (this.estimate === null) {
      this.covariance = this.measurementNoise;
      return (this.estimate = measurement);
    }
    const predicted = this.covariance + this.processNoise;
    const gain = predicted / (predicted + this.measurementNoise);
    this.covariance = predicted - gain * predicted;
    return (this.estimate += gain * (measurement - this.estimate));
  }

  /** The next measurement becomes the estimate. */
  restart(): void {
    this.estimate = null;
  }
}

/** In watts. The offset is whole watts and its target is not, so without this the offset would never settle. */
const DEAD_BAND = 0.75;

/** Drives a value towards `target`. It is updated once a second, and integrates per update. */
export class WattlinkPIDController {
  target = 0;
  private integral = 0;
  private previousError: number | null = null;

  constructor(
    private readonly proportionalGain: number,
    private readonly integralGain: number,
    private readonly derivativeGain: number,
    private readonly minimum: number,
    private readonly maximum: number,
  ) {}

  update(measured: number): number {
    const difference = this.target - measured;
    const error = Math.abs(difference) < DEAD_BAND ? 0 : difference;
    const change = error - (this.previousError ?? error);
    this.previousError = error;
    this.integral = this.limited(this.integral + this.integralGain * error);
    return this.limited(this.proportionalGain * error + this.integral + this.derivativeGain * change);
  }

  reset(): void {
    this.integral = 0;
    this.previousError = null;
  }

  private limited(value: number): number {
    return clamp(value, this.minimum, this.maximum);
  }
}

import { sumBy } from '@app/core/tools/numbers';

/** Averages the power readings of the last few seconds, so that the figure on the screen can be read. */
export class PowerSmoother {
  private readings: { readonly time: number; readonly power: number }[] = [];

  /** The period is in seconds and the time in milliseconds. A stop or a dropout shows at once. */
  updatePower(power: number | null, period: number, now: number, reset: boolean): number | null {
    this.readings = reset ? [] : this.readings.filter(({ time }) => now - time <= period * 1000);
    if (power === null) return null;
    this.readings.push({ time: now, power });
    if (power === 0) return 0;
    return Math.round(sumBy(this.readings, ({ power }) => power) / this.readings.length);
  }
}

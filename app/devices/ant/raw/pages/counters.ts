// ANT+ sensors send running totals, so that a lost message loses nothing. Rates come from the differences between them.

/** How far a counter has advanced, across a wrap to 0. */
const advance8 = (previous: number, current: number) => (current - previous) & 0xff;
const advance16 = (previous: number, current: number) => (current - previous) & 0xffff;

/** A power meter that reports no new event for this many milliseconds is not being pedalled. */
export const STANDSTILL = 3000;

/** Revolutions per minute of a wheel or crank, from event times in 1/1024 s and a count of revolutions. */
export class RotationData {
  private static readonly STANDSTILL = 4000;
  /** After this many milliseconds the event time may have wrapped more than once. */
  private static readonly WRAP_TIME = 63_000;

  private last: { time: number; eventTime: number; count: number } | null = null;
  private rpm: number | undefined;

  calculateRpm(time: number, eventTime: number, count: number): number | undefined {
    const { last } = this;
    if (eventTime === last?.eventTime) return time - last.time >= RotationData.STANDSTILL ? 0 : this.rpm;
    this.last = { time, eventTime, count };
    this.rpm =
      last && time - last.time <= RotationData.WRAP_TIME
        ? Math.round((advance16(last.count, count) / advance16(last.eventTime, eventTime)) * 1024 * 60)
        : undefined;
    return this.rpm;
  }
}

export interface TorqueTotals {
  readonly eventCount: number;
  /** In 1/2048 s. */
  readonly period: number;
  /** In 1/32 Nm. */
  readonly torque: number;
}

/** Power and revolutions per minute from the totals of the wheel and crank torque pages. */
export class TorquePowerDataCalculator {
  /** After this many milliseconds the period may have wrapped unnoticed. */
  private static readonly WRAP_TIME = 32_000;

  power: number | undefined;
  rpm: number | undefined;

  private previous: TorqueTotals = { eventCount: 0, period: 0, torque: 0 };
  private lastEventTime: number;

  constructor(private lastUpdateTime: number) {
    this.lastEventTime = lastUpdateTime;
  }

  update(time: number, totals: TorqueTotals): void {
    const events = advance8(this.previous.eventCount, totals.eventCount);
    const period = advance16(this.previous.period, totals.period);
    if (events > 0) this.lastEventTime = time;

    const isUnknown = time - this.lastUpdateTime > TorquePowerDataCalculator.WRAP_TIME;
    if (isUnknown || time - this.lastEventTime >= STANDSTILL || (events > 0 && period === 0)) {
      this.power = this.rpm = 0;
    } else if (events > 0) {
      this.power = (128 * Math.PI * advance16(this.previous.torque, totals.torque)) / period;
      this.rpm = (events / period) * 2048 * 60;
    }
    this.lastUpdateTime = time;
    this.previous = totals;
  }
}

export interface TorqueFrequencyTotals {
  readonly eventCount: number;
  /** In 1/10 Nm per Hz. */
  readonly slope: number;
  /** In 1/2000 s. */
  readonly timeStamp: number;
  readonly torqueTicks: number;
}

/** Power and cadence of a meter that sends its torque as a frequency. */
export class CrankTorqueFrequencyCalculator {
  private static readonly WRAP_TIME = 32_700;
  private static readonly PAGES_OF_STANDSTILL = 12;

  power: number | undefined = undefined;
  cadence: number | undefined = undefined;

  private previous: (TorqueFrequencyTotals & { time: number }) | null = null;
  private noEventCount = 0;

  /** The offset is the frequency in Hz that the meter sends without any torque. */
  update(time: number, totals: TorqueFrequencyTotals, offset: number): void {
    const { previous } = this;
    this.previous = { ...totals, time };
    if (!previous || time - previous.time > CrankTorqueFrequencyCalculator.WRAP_TIME) {
      this.power = this.cadence = 0;
      return;
    }
    // A meter that has only just woken sends zeros, and nothing is measured from them.
    const hasJustWoken = !previous.eventCount && !previous.timeStamp && !previous.torqueTicks;
    const events = hasJustWoken ? 0 : advance8(previous.eventCount, totals.eventCount);
    const seconds = advance16(previous.timeStamp, totals.timeStamp) / 2000;
    const ticks = advance16(previous.torqueTicks, totals.torqueTicks);

    this.noEventCount = events ? 0 : this.noEventCount + 1;
    // The pages that were missed during a drop-out count too, if none of them held an event.
    const stoodMeanwhile = !events && time - previous.time >= STANDSTILL;
    if (stoodMeanwhile || this.noEventCount >= CrankTorqueFrequencyCalculator.PAGES_OF_STANDSTILL)
      this.power = this.cadence = 0;
    if (!events || !seconds) return;

    this.cadence = Math.round((60 * events) / seconds);
    const torque = (ticks / seconds - offset) / (totals.slope / 10);
    const power = (torque * this.cadence * Math.PI) / 30;
    if (ticks && Number.isFinite(power)) this.power = Math.max(0, power);
  }
}

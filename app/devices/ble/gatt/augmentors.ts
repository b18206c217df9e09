import type { Props } from './fields';
import { CscMeasurement, CyclingPowerMeasurement, type RevolutionsValue } from './measurements';

/**
 * Sensors repeat their last revolution until the next one. After this many milliseconds of repeats, the wheel or crank
 * counts as standing still.
 */
const STANDSTILL = 2000;
const RANGE_16 = 0x10000;

/** Adds a prop that it derives from this value and the earlier ones. */
export interface Augmentor {
  augment(value: Props & RevolutionsValue): void;
}

/**
 * Revolutions per minute of the wheel or the crank. Some trainers send the data of either only now and then, so a value
 * without them repeats the last rate.
 */
class RpmAugmentor implements Augmentor {
  private last: { revolutions: number; eventTime: number; seenAt: number; rpm: number | undefined } | null = null;

  constructor(
    private readonly kind: 'wheel' | 'crank',
    private readonly ticksPerSecond: number,
  ) {}

  augment(value: Props & RevolutionsValue): void {
    const { revolutions, eventTime } = value[this.kind] ?? {};
    const isMissing = revolutions === undefined || eventTime === undefined;
    if (isMissing && !this.last) return;
    const rpm = isMissing ? this.last?.rpm : this.rpmAt(revolutions, eventTime, value.timestamp);
    Object.assign(value, { [`${this.kind}Rpm`]: rpm });
  }

  private rpmAt(revolutions: number, eventTime: number, now: number): number | undefined {
    const { last } = this;
    const remember = (rpm: number | undefined) => (this.last = { revolutions, eventTime, seenAt: now, rpm }).rpm;
    if (!last) return remember(undefined);

    const ticks = wrapped(eventTime - last.eventTime);
    const gained = this.kind === 'crank' ? wrapped(revolutions - last.revolutions) : revolutions - last.revolutions;
    // The wheel's counter has 32 bits and never wraps, so it falls only when the sensor starts counting anew.
    if (gained < 0) return remember(undefined);
    if (gained === 0 || ticks === 0) {
      if (now - last.seenAt <= STANDSTILL) return last.rpm;
      // If only the sensor's clock stands still, the pedals turn, and a cadence of 0 would pause the ride.
      return gained === 0 ? 0 : undefined;
    }
    // During a long stop the sensor's clock has wrapped an unknown number of times.
    if (now - last.seenAt >= (RANGE_16 / this.ticksPerSecond) * 1000 - STANDSTILL) return remember(0);
    return remember((gained * 60 * this.ticksPerSecond) / ticks);
  }
}

function wrapped(difference: number): number {
  return (difference + RANGE_16) % RANGE_16;
}

const crankRpmAugmentor = () => new RpmAugmentor('crank', 1024);
const wheelRpmAugmentor = (ticksPerSecond: number) => () => new RpmAugmentor('wheel', ticksPerSecond);

/** Each characteristic makes its own augmentors, so their memory ends with the connection. */
export function getAugmentors(uuid: string): readonly (() => Augmentor)[] {
  if (uuid === CscMeasurement.uuid) return [crankRpmAugmentor, wheelRpmAugmentor(1024)];
  if (uuid === CyclingPowerMeasurement.uuid) return [crankRpmAugmentor, wheelRpmAugmentor(2048)];
  return [];
}

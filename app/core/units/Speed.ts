const MILES_PER_KILOMETER = 0.6213712;
export const kilometersPerMile = 1 / MILES_PER_KILOMETER;

/** A slower pace than this many seconds per kilometre counts as standing still. */
const SLOWEST_PACE = 100_000;

export class Speed {
  constructor(readonly mps: number) {}

  static fromMetersPersecond(mps: number): Speed {
    return new Speed(mps);
  }

  get standardValue(): number {
    return this.mps;
  }

  get metersPerSecond(): number {
    return this.mps;
  }

  get kph(): number {
    return (18 * this.mps) / 5;
  }

  get mph(): number {
    return this.kph * MILES_PER_KILOMETER;
  }

  /** Seconds per kilometre. */
  get spk(): number {
    const pace = 1 / (0.001 * this.mps);
    return pace > SLOWEST_PACE ? 0 : pace;
  }

  /** Seconds per mile. */
  get spm(): number {
    return kilometersPerMile * this.spk;
  }

  get isValid(): boolean {
    return Number.isFinite(this.mps);
  }
}

/*
 * Holds lengths in metres and converts them whenever another unit is read, so a changed length
 * leaves nothing stale. Distance can be set anew and carries the unit system that `distance` falls
 * back on, while Elevation stays fixed.
 */
import { kilometersPerMeter, kilometersToMiles, metersToFeet, yardsPerMeter } from './conversions';

/** A metric unit and its statute counterpart. */
export type DistanceUnitKey = 'm-ft' | 'km-mi' | 'm-yd';

export class Distance {
  constructor(
    private _meters = 0,
    readonly isMetric = false,
  ) {}

  static fromMeters(meters: number, isMetric = false): Distance {
    return new Distance(meters, isMetric);
  }

  set(meters: number): this {
    this._meters = meters;
    return this;
  }

  /**
   * False for zero, and for a negative or NaN length too.
   */
  get has(): boolean {
    return this._meters > 0;
  }

  get meters(): number {
    return this._meters;
  }

  get feet(): number {
    return metersToFeet(this._meters);
  }

  get km(): number {
    return kilometersPerMeter * this._meters;
  }

  get mi(): number {
    return kilometersToMiles(this.km);
  }

  /**
   * The default replaces only undefined, so a caller holding null must convert it first.
   */
  distance(key: DistanceUnitKey, isMetric = this.isMetric): number {
    if (key === 'km-mi') return isMetric ? this.km : this.mi;
    if (isMetric) return this.meters;
    return key === 'm-ft' ? this.feet : yardsPerMeter * this.meters;
  }
}

export class Elevation {
  constructor(readonly meters: number) {}

  static fromMeters(meters: number): Elevation {
    return new Elevation(meters);
  }

  get feet(): number {
    return metersToFeet(this.meters);
  }
}

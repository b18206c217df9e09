/*
 * Turns activity figures into display text. A formatter wraps one mutable Distance or Speed,
 * converts it to the wanted unit, writes the digits, and lets `withUnit` choose between them and a
 * placeholder and add the unit. QuickFmt reuses one formatter of each kind, setting it before
 * every write. The functions at the end write single values without an options object.
 */
import { writeNumber } from '../translation/writeNumber';
import { secondsAsHours, secondsAsMinutes } from './clockTexts';
import { kilometersToMiles } from './conversions';
import { Distance, type DistanceUnitKey } from './Distance';
import { Speed, type SpeedUnitKey } from './Speed';

const MISSING = '---';

export interface FormatOptions {
  readonly units?: boolean;
  readonly decimals?: number;
  /** The text shown for zero. If it is empty, the zero itself is shown. */
  readonly falsy?: string;
  /** The number of blanks before the unit. */
  readonly spaces?: number;
  /** Null stands for the unit system of the value. */
  readonly isMetric?: boolean | null;
}

/**
 * A pair of empty strings marks a key without a unit; `withUnit` then leaves out the blanks as
 * well.
 */
const UNITS: Record<DistanceUnitKey | SpeedUnitKey, readonly [metric: string, statute: string]> = {
  'm-ft': ['m', 'ft'],
  'm-yd': ['m', 'yd'],
  'km-mi': ['km', 'mi'],
  'kph-mph': ['kph', 'mph'],
  'mps-yps': ['mps', 'yps'],
  'min-per': ['/km', '/mi'],
  'sec-per-m-y': ['/100m', '/100y'],
  'kps-mps': ['', ''],
  'sec-per-km-mi': ['', ''],
};

const unitOf = (key: keyof typeof UNITS, isMetric: boolean) => UNITS[key][isMetric ? 0 : 1];

/** A formatter reads its value at every call, so a view model can keep one and `set` it when the data change. */
export abstract class Format<Value extends Distance | Speed, Key extends DistanceUnitKey | SpeedUnitKey> {
  /**
   * Both statics are the same lookup, narrowed by type to the keys of one kind of value.
   */
  static readonly distanceUnit: (key: DistanceUnitKey, isMetric: boolean) => string = unitOf;
  static readonly speedUnit: (key: SpeedUnitKey, isMetric: boolean) => string = unitOf;

  constructor(protected readonly value: Value) {}

  static distance(distance: Distance): DistanceFormat {
    return new DistanceFormat(distance);
  }

  static speed(speed: Speed): SpeedFormat {
    return new SpeedFormat(speed);
  }

  get has(): boolean {
    return this.value.has;
  }

  get isMetric(): boolean {
    return this.value.isMetric;
  }

  /** Takes metres, or metres per second. */
  set(value: number): this {
    // This changes the object given to the constructor, so anyone else holding that Distance or
    // Speed sees the new value.
    this.value.set(value);
    return this;
  }

  unit(key: Key, isMetric?: boolean | null): string {
    // `??` lets null and undefined fall back to the value's own system, while an explicit false
    // still means statute.
    return unitOf(key, isMetric ?? this.isMetric);
  }

  protected withUnit(key: Key, value: number, text: string, options: FormatOptions): string {
    const { units = true, falsy = MISSING, spaces = 1, isMetric } = options;
    // The converted number is tested, not its text, so 0.2 m with no decimals is "0 m" and not the
    // placeholder. NaN counts as missing like zero.
    if (!value && falsy) return falsy;
    const unit = units ? this.unit(key, isMetric) : '';
    return unit ? text + ' '.repeat(spaces) + unit : text;
  }
}

export class DistanceFormat extends Format<Distance, DistanceUnitKey> {
  distance(key: DistanceUnitKey, options: FormatOptions = {}): string {
    // Null becomes undefined here because a default parameter does not replace null.
    const value = this.value.distance(key, options.isMetric ?? undefined);
    const text = value.toFixed(options.decimals);
    // Zero never gets a unit: with an empty `falsy` and one decimal it is "0.0", not "0.0 mi".
    return this.withUnit(key, value, text, value ? options : { ...options, units: false });
  }
}

export class SpeedFormat extends Format<Speed, SpeedUnitKey> {
  speed(key: SpeedUnitKey, options: FormatOptions = {}): string {
    // A negative speed is raised to 0 and so ends up as the placeholder by default.
    const value = Math.max(0, this.value.speed(key, options.isMetric ?? undefined));
    // These two paces are whole seconds and are written as a clock, 73 as "1:13". `min-per` is
    // already in whole minutes and is written as a plain number.
    const isInSeconds = key === 'sec-per-m-y' || key === 'sec-per-km-mi';
    return this.withUnit(key, value, isInSeconds ? secondsAsMinutes(value) : value.toFixed(options.decimals), options);
  }
}

type Sport = 'run' | 'swim' | 'other' | 'none';

interface AverageAndMaximum {
  readonly avg: string;
  readonly max: string;
}

const writeBoth = (avg: number, max: number, write: (value: number) => string): AverageAndMaximum => ({
  avg: write(avg),
  max: write(max),
});

/** Writes the figures of an activity with the default options. */
export class QuickFmt {
  readonly asMinutes = secondsAsMinutes;
  readonly asHours = secondsAsHours;
  /**
   * The starting zeros are never written, since `speed` and `distance` set the value first.
   */
  private readonly speedFormat = Format.speed(Speed.fromMps(0));
  private readonly distanceFormat = Format.distance(Distance.fromMeters(0));

  constructor(public isMetric: boolean) {}

  static formatter(isMetric: boolean): QuickFmt {
    return new QuickFmt(isMetric);
  }

  setIsMetric(isMetric: boolean): void {
    this.isMetric = isMetric;
  }

  speed(avg: number, max: number, key: SpeedUnitKey, isMetric = this.isMetric): AverageAndMaximum {
    // The formatter is shared, which works because the average is written to a string before the
    // maximum is set. For 10 m/s in statute units the result is 36 km/h, then 22.37 mph, then "22
    // mph".
    return writeBoth(avg, max, (mps) => this.speedFormat.set(mps).speed(key, { isMetric }));
  }

  distance(meters: number, key: DistanceUnitKey, isMetric = this.isMetric): string {
    return this.distanceFormat.set(meters).distance(key, { isMetric });
  }

  hr(avg: number, max: number, withUnit = true): AverageAndMaximum {
    // Zero is written as "0 bpm" here, not as the placeholder.
    return writeBoth(avg, max, (rate) => rate.toFixed() + (withUnit ? ' bpm' : ''));
  }

  cadence(avg: number, max: number, sport: Sport = 'none'): AverageAndMaximum {
    return writeBoth(avg, max, (cadence) => cadence.toFixed() + this.cadUnits(sport));
  }

  cadUnits(sport: Sport, spaced = true): string {
    if (sport !== 'run') return '';
    return spaced ? ' spm' : 'spm';
  }
}

/**
 * `isMetric` selects only the label, so the seconds must already be for 100 of that unit. 95.6 is
 * rounded to 96 and gives "1:36", and a negative time gives "0:00".
 */
export function swimPaceString(secondsPer100: number, isMetric: boolean, withUnit = true): string {
  const unit = withUnit ? `/100${isMetric ? 'm' : 'yd'}` : '';
  return `${secondsAsMinutes(secondsPer100)} ${unit}`;
}

/** The time per kilometre or mile, without its unit. */
export function speedToPace(mps: number, isMetric: boolean): string {
  // 4 m/s is 250 seconds per kilometre or 402 per mile, hence "6:42" in statute units. Below 0.01
  // m/s the pace is 0 and the placeholder appears.
  return Format.speed(Speed.fromMps(mps, isMetric)).speed('sec-per-km-mi');
}

/** The number alone, in kilometres or miles per hour. */
export function formatSpeed(kph: number | null | undefined, isMetric: boolean): string {
  if (kph === null || kph === undefined) return MISSING;
  // Unlike the `toFixed` texts above, this follows the active language's decimal mark. 30 km/h in
  // miles is 18.64, written "18.6" in English.
  return writeNumber(isMetric ? kph : kilometersToMiles(kph), 1);
}

/** A sensor's reading as a whole number. Zero is a reading too. */
export function formatNullableNumber(reading: number | null | undefined): string {
  return reading === null || reading === undefined ? MISSING : reading.toFixed();
}

export function falsyDashes<Value>(value: Value | null | undefined): Value | string {
  // `||` also replaces zero, an empty string, false and NaN, so a reading whose zero matters needs
  // `formatNullableNumber`.
  return value || MISSING;
}

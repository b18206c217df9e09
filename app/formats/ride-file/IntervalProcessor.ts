import { calculateTss } from '@app/core/training/trainingStress';

/** One second of a ride as the analysis sees it. Entry n is for the second that ends at tick n. */
export interface RideDataEntry {
  readonly watts: number | null;
  readonly cadence: number | null;
  readonly heartRate: number | null;
  readonly speed: number | null;
  readonly targetPower: number | null;
  /** The target without the rider's changes of intensity. */
  readonly originalTargetPower: number | null;
}

export interface IntervalStats {
  readonly startTick: number;
  readonly endTick: number;
  readonly kJ: number;
  readonly averageCadence: number;
  readonly averageHeartRate: number;
  readonly averagePower: number;
  readonly averageWorkoutPower: number;
  readonly averageOriginalTargetPower: number;
  readonly normalizedPower: number;
  readonly iF: number;
  readonly tss: number;
}

const ROLLING_SECONDS = 30;

/** Computes the figures that are saved with a ride. Those shown during the ride follow other rules on purpose. */
export class IntervalProcessor {
  private readonly rollingFourthPowers: readonly number[];

  /** The entries are indexed by tick, from 0 and without a gap. */
  constructor(
    private readonly settings: { readonly ftp: number },
    private readonly rideData: readonly RideDataEntry[],
  ) {
    if (rideData.length === 0) throw new Error('rideData is empty.');
    this.rollingFourthPowers = rollingFourthPowers(rideData);
  }

  buildSummaryStats(startTick: number, endTick: number): IntervalStats {
    const entries = this.rideData.slice(startTick + 1, endTick + 1);
    const valuesOf = (field: keyof RideDataEntry) => entries.flatMap((entry) => entry[field] ?? []);
    const watts = valuesOf('watts');
    const activeSeconds = entries.filter(isActive).length || endTick - startTick;
    const fourthPowers = sum(this.rollingFourthPowers.slice(startTick + 1, endTick + 1));
    const normalizedPower = watts.length && Math.floor(truncate(fourthPowers / watts.length) ** 0.25);
    const iF = normalizedPower && normalizedPower / this.settings.ftp;
    return {
      startTick,
      endTick,
      normalizedPower,
      iF,
      tss: Math.round(calculateTss(iF, watts.length)),
      kJ: Math.round(sum(watts) / 1000),
      averagePower: average(watts, activeSeconds),
      averageWorkoutPower: average(valuesOf('targetPower'), activeSeconds),
      averageCadence: average(valuesOf('cadence').filter((cadence) => cadence > 0)),
      averageHeartRate: average(valuesOf('heartRate').filter((heartRate) => heartRate > 0)),
      averageOriginalTargetPower: average(valuesOf('originalTargetPower')),
    };
  }
}

/**
 * For each entry with a power reading, the fourth power of the mean of the readings in the last 30 entries; 0 until there
 * are 30. The sum is divided by the number of readings, so an entry without one must not add to it.
 */
function rollingFourthPowers(entries: readonly RideDataEntry[]): number[] {
  let total = 0;
  let readings = 0;
  return entries.map(({ watts }, index) => {
    const leaving = entries[index - ROLLING_SECONDS]?.watts ?? null;
    total += (watts || 0) - (leaving || 0);
    readings += Number(watts !== null) - Number(leaving !== null);
    if (index < ROLLING_SECONDS - 1 || watts === null) return 0;
    return truncate(truncate(total / readings) ** 4);
  });
}

function isActive({ speed, cadence, watts, targetPower }: RideDataEntry): boolean {
  return Math.abs(speed ?? 0) > 0.1 || (cadence ?? 0) > 0 || (watts ?? 0) > 0 || targetPower !== null;
}

const truncate = (value: number) => Math.floor(100 * value) / 100;

const sum = (values: readonly number[]) => values.reduce((total, value) => total + (value || 0), 0);

const average = (values: readonly number[], count = values.length) => count && Math.round(sum(values) / count);

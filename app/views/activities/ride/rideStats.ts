/*
 * Condenses a ride's recorded points into averages and maxima, and combines these with the figures
 * stored on the ride into the entries of a stats grid. calculateStats does the first step and
 * getRideStatEntries the second, so the stats passed in must come from the same ride. An entry
 * that has no figure stays in the list with empty data, and leaving it out is up to the caller.
 */
import { mean, roundDecimal } from '@app/core/tools/numbers';
import { tStr } from '@app/core/translation/tStr';
import { writeNumber } from '@app/core/translation/writeNumber';
import { durationAsTime } from '@app/core/units/clockTexts';
import { kilometersToMiles, metersToFeet } from '@app/core/units/conversions';
import type { WorkoutRecord } from '@app/domain/rides/WorkoutRecord';
import type { WorkoutDataPoint } from '@app/formats/ride-file/CyclingData';
import { computeAverageGradient } from '@app/formats/ride-file/rideAnalysis';
import type { StatEntry } from '../StatsGrid';

/** A figure is missing if no point has its reading. */
export interface RideStats {
  readonly averageCadence?: number;
  readonly maxCadence?: number;
  readonly averageHeartRate?: number;
  readonly maxHeartRate?: number;
  readonly averagePower?: number;
  readonly maxPower?: number;
  /** In percent. */
  readonly averageGradient?: number;
}

/**
 * Nulls are removed first, so they do not pull the average down. The early return is needed
 * because reduce without a starting value throws on an empty list.
 */
function summarise(readings: readonly (number | null)[]): { readonly average?: number; readonly max?: number } {
  const known = readings.filter((reading) => reading !== null);
  if (known.length === 0) return {};
  return {
    average: Math.round(mean(known)),
    max: known.reduce((most, each) => Math.max(most, each)),
  };
}

/** A cadence or heart rate of 0 is no reading, but a power of 0 is. */
export function calculateStats(points: readonly WorkoutDataPoint[]): RideStats {
  // Turning 0 into null keeps coasting out of the average: 0, 90 and 95 give 93, where counting
  // the zero would give 62.
  const cadence = summarise(points.map((point) => point.cadence || null));
  const heartRate = summarise(points.map((point) => point.heartRate || null));
  const power = summarise(points.map((point) => point.power));
  // Takes the greatest distance of all points, so the gradient still has a length when the last
  // point has none.
  const distance = summarise(points.map((point) => point.distance)).max;
  return {
    averageCadence: cadence.average,
    maxCadence: cadence.max,
    averageHeartRate: heartRate.average,
    maxHeartRate: heartRate.max,
    averagePower: power.average,
    maxPower: power.max,
    averageGradient: computeAverageGradient(points[0]?.altitude, points.at(-1)?.altitude, distance),
  };
}

/** As "72 / 80": what was done, and what the workout asked, if it asked for anything. */
function outOf(done: number | string | null, asked: number | string | null): string | null {
  // Without a result there is no text, even if a target is known. A result of 0 is kept, as in "0
  // / 80", while a target of 0 is left out.
  return done === null ? null : [done, asked || null].filter((each) => each !== null).join(' / ');
}

const whole = (value: number | null) => (value === null ? null : Math.round(value));
/**
 * Unlike whole, this also turns 0 into null, so an intensity factor of 0 is not shown.
 */
const twoDecimals = (value: number | null) => (value ? writeNumber(value, 2) : null);

export function getRideStatEntries(ride: WorkoutRecord, stats: RideStats, isMetric: boolean): StatEntry[] {
  const { isOutside } = ride;
  const intensityFactor = ride.lazyPartialWorkout || ride.hasPowerData ? twoDecimals(ride.intensityFactor) : null;
  // Gives null for indoor rides. Conversion comes before rounding, so 50 km become 31.07 miles.
  // Callers add `|| null` where a 0 means that nothing was measured; distance does not, so a
  // stored 0 is shown.
  const outdoors = (value: number | null, decimals: number, toImperial = kilometersToMiles) =>
    isOutside && value !== null ? roundDecimal(isMetric ? value : toImperial(value), decimals) : null;
  const speedUnit = isMetric ? tStr('kph') : tStr('mph');
  // A missing gradient counts as 0 and so falls under the threshold of 1 percent below, which
  // hides the entry.
  const { averageGradient = 0 } = stats;
  return [
    { label: tStr('Duration'), data: durationAsTime(ride.displayDuration) },
    { label: tStr('TSS'), data: outOf(whole(ride.tss), whole(ride.potentialTss)) },
    { label: tStr('IF'), data: outOf(intensityFactor, isOutside ? null : twoDecimals(ride.potentialIntensityFactor)) },
    { label: tStr('kJ(CAL)'), data: outOf(whole(ride.kj) || null, ride.potentialKj) },
    { label: tStr('NP'), data: whole(ride.normalizedPower) },
    { label: tStr('Power'), data: whole(ride.averagePower) },
    { label: tStr('Max Power'), data: stats.maxPower },
    { label: tStr('HR'), data: stats.averageHeartRate },
    { label: tStr('Max HR'), data: stats.maxHeartRate },
    { label: tStr('Cadence'), data: stats.averageCadence },
    { label: tStr('Max Cad'), data: stats.maxCadence },
    { label: tStr('Recommended FTP'), data: ride.recommendedFtp },
    { label: tStr('Speed'), data: outdoors(ride.outsideSpeedAvg, 1) || null, unit: speedUnit },
    { label: tStr('Max Speed'), data: outdoors(ride.outsideSpeedMax, 1) || null, unit: speedUnit },
    { label: tStr('Distance'), data: outdoors(ride.distance, 2), unit: isMetric ? tStr('km') : tStr('miles') },
    { label: `Avg ${tStr('Grade')}`, data: Math.abs(averageGradient) >= 1 ? averageGradient : null, percent: true },
    {
      label: `Elev ${tStr('Gain')}`,
      data: outdoors(ride.outsideElevationGain, 0, metersToFeet) || null,
      unit: isMetric ? tStr('m') : tStr('ft'),
    },
  ];
}

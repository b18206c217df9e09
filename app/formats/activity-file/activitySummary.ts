import { mean } from '@app/core/tools/numbers';
import { WorkoutPointModelStatus } from '../ride-file/CyclingData';
import { type ActivityPoint, changeOver, highest } from './ActivityFileModel';

/** Both are 0 if no point has the reading. */
export interface AverageAndMaximum {
  readonly avg: number;
  readonly max: number;
}

/** In metres, and metres per second. The averages and maxima of the other readings are whole numbers. */
export interface ActivitySummary extends Record<'power' | 'heartRate' | 'cadence' | 'speed', AverageAndMaximum> {
  readonly distance: number;
  readonly elevationGain: number;
  /** The rise from the start to the end, as a fraction of the distance. */
  readonly avgGrade: number;
  /** In seconds, without pauses. If all are marked as paused, those between the first and the last point count. */
  readonly activeDuration: number;
  /** In seconds. */
  readonly totalDuration: number;
}

/** Over fewer seconds, a satellite's distances are too coarse to give a speed. */
const SECONDS_FOR_SPEED_FROM_DISTANCE = 59;
/** An altitude is the mean of up to this many readings. */
const SMOOTHING = 10;
/** In metres. A smaller change of the smoothed altitude counts as noise. */
const SMALLEST_CLIMB = 1;

export function summarizeActivity(points: readonly ActivityPoint[]): ActivitySummary {
  // Each point begins a second, so the last one only tells where the activity ended.
  const seconds = points.slice(0, -1);
  const measure = (key: 'power' | 'heartRate' | 'cadence' | 'speed') => ({
    avg: mean(seconds.flatMap((point) => point[key] ?? [])),
    max: highest(seconds, key),
  });
  const distance = changeOver(points, 'distance');
  const speed = measure('speed');
  const active = seconds.filter(({ status }) => status !== WorkoutPointModelStatus.Paused).length;
  const isByDistance = seconds.length >= SECONDS_FOR_SPEED_FROM_DISTANCE && active > 0 && distance > 0;
  return {
    power: rounded(measure('power')),
    heartRate: rounded(measure('heartRate')),
    cadence: rounded(measure('cadence')),
    speed: isByDistance ? { ...speed, avg: distance / active } : speed,
    distance,
    elevationGain: elevationGainOf(seconds.flatMap(({ altitude }) => altitude ?? [])),
    avgGrade: distance > 0 ? changeOver(points, 'altitude') / distance : 0,
    activeDuration: active || Math.max(0, points.length - 2),
    totalDuration: (points.at(-1)?.ticks ?? 0) - (points[0]?.ticks ?? 0),
  };
}

const rounded = ({ avg, max }: AverageAndMaximum) => ({ avg: Math.round(avg), max: Math.round(max) });

function elevationGainOf(altitudes: readonly number[]): number {
  let level = mean(altitudes.slice(0, SMOOTHING));
  let gain = 0;
  for (let end = SMOOTHING + 1; end <= altitudes.length; end++) {
    const change = mean(altitudes.slice(end - SMOOTHING, end)) - level;
    if (Math.abs(change) < SMALLEST_CLIMB) continue;
    level += change;
    gain += Math.max(0, change);
  }
  return gain;
}

import { secondsToMilliseconds } from '@app/core/units/conversions';
import type { CyclingData, WorkoutDataPoint } from '@app/formats/ride-file/CyclingData';
import type { TimeRange } from './Chart';
import type { SeriesPoint } from './series';

/** The scale of a ride that was recorded without an FTP. */
const TYPICAL_FTP = 200;
/** In metres below the lowest and above the highest point, so that a flat ride looks flat. */
const ELEVATION_MARGIN = 25;

export interface RideSeries {
  readonly time: TimeRange;
  /** The value in the middle of the power scale. */
  readonly scale: number;
  readonly course: readonly SeriesPoint[];
  /** In the units of the power scale, which it fills. */
  readonly elevation: readonly SeriesPoint[];
  readonly target: readonly SeriesPoint[];
  readonly cadence: readonly SeriesPoint[];
  readonly heartRate: readonly SeriesPoint[];
  readonly power: readonly SeriesPoint[];
}

/** The lines of a recorded ride. The time runs to the end of the course or of the recording, whichever is later. */
export function makeRideSeries({ workoutData, sparseCourseData, intervalData }: CyclingData, ftp: number): RideSeries {
  const scale = ftp > 0 ? ftp : TYPICAL_FTP;
  const lastCourseTick = sparseCourseData.at(-1)?.seconds ?? intervalData.at(-1)?.end ?? 0;
  const seriesOf = (read: (point: WorkoutDataPoint) => number | null) =>
    workoutData.map((point) => ({ x: secondsToMilliseconds(point.ticks), y: read(point) }));
  return {
    time: { from: 0, to: secondsToMilliseconds(Math.max(lastCourseTick, workoutData.at(-1)?.ticks ?? 0)) },
    scale,
    course: sparseCourseData.map(({ seconds, ftpPercent }) => ({
      x: secondsToMilliseconds(seconds),
      y: (scale * ftpPercent) / 100,
    })),
    elevation: elevationBand(workoutData, 2 * scale),
    target: seriesOf(({ targetPower }) => targetPower).filter(isCorner),
    cadence: seriesOf(({ cadence }) => cadence),
    heartRate: seriesOf(({ heartRate }) => heartRate || null),
    power: seriesOf(({ power }) => power),
  };
}

const isCorner = ({ y }: SeriesPoint, index: number, all: readonly SeriesPoint[]) =>
  y !== all[index - 1]?.y || y !== all[index + 1]?.y;

/** A device without an altimeter records an altitude of 0. */
function elevationBand(points: readonly WorkoutDataPoint[], top: number): SeriesPoint[] {
  const known = points.flatMap(({ ticks, altitude }) => (altitude ? { ticks, altitude } : []));
  const lowest = known.reduce((least, { altitude }) => Math.min(least, altitude), Infinity);
  const highest = known.reduce((most, { altitude }) => Math.max(most, altitude), 0);
  const lower = Math.max(lowest - ELEVATION_MARGIN, 0);
  const upper = highest + ELEVATION_MARGIN;
  return known.map(({ ticks, altitude }) => ({
    x: secondsToMilliseconds(ticks),
    y: Math.max(0, (top * (altitude - lower)) / (upper - lower)),
  }));
}

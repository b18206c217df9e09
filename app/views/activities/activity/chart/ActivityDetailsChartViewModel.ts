import { ActivityType } from '@app/core/enumerations';
import { tStr } from '@app/core/translation/tStr';
import { formatClock, secondsAsMinutes } from '@app/core/units/clockTexts';
import { millisecondsToSeconds, secondsToMilliseconds } from '@app/core/units/conversions';
import { Distance, type DistanceUnitKey } from '@app/core/units/Distance';
import { falsyDashes, Format, swimPaceString } from '@app/core/units/Format';
import { Speed } from '@app/core/units/Speed';
import { type ActivityFileModel, type ActivityPoint, highest } from '@app/formats/activity-file/ActivityFileModel';
import { WorkoutPointModelStatus } from '@app/formats/ride-file/CyclingData';
import { calculateGrade, indexAtSecond } from '@app/formats/ride-file/pointReadings';
import type { TimeRange } from '@app/widgets/charts/Chart';
import { type Reading, written, writtenGrade } from '@app/widgets/charts/ReadingsCursor';
import type { SeriesPoint } from '@app/widgets/charts/series';
import { cadenceFactor, isShownMetric, paceUnit } from '../sportUnits';

const READINGS = ['altitude', 'cadence', 'distance', 'heartRate', 'power', 'speed'] as const;
type ReadingKey = (typeof READINGS)[number];

/** These lift a speed in metres per second to about the size of the other readings. */
const RUNNING_PACE_SCALE = 100;
const SWIMMING_PACE_SCALE = 50;
const SCALE_WITHOUT_SPEED = 200;
/** No line rises above this share of the chart. */
const CEILING = 0.95;

export interface ChartedActivity {
  readonly type: ActivityType;
  readonly isExternal: boolean;
  /** The member's choice. */
  readonly isMetric: boolean;
}

/** The lines of a run or a swim, and its readings at any second. A line is empty if nothing measured it. */
export class ActivityDetailsChartViewModel {
  readonly fullDataTimeRange: TimeRange;
  /** The value at the top of the chart. */
  readonly yAxisScale: number;
  readonly series: Readonly<Record<Exclude<ReadingKey, 'distance'>, readonly SeriesPoint[]>>;
  private readonly points: readonly ActivityPoint[];
  private readonly isSwim: boolean;
  private readonly isMetric: boolean;
  private readonly paceScale: number;

  constructor(
    model: ActivityFileModel,
    private readonly activity: ChartedActivity,
  ) {
    this.points = carryForward(model.workoutData, cadenceFactor(activity.type));
    this.isSwim = activity.type === ActivityType.Swimming;
    this.isMetric = isShownMetric(activity.type, model, activity.isMetric);
    this.paceScale = this.isSwim ? SWIMMING_PACE_SCALE : RUNNING_PACE_SCALE;
    this.fullDataTimeRange = { from: 0, to: secondsToMilliseconds(this.points.at(-1)?.ticks ?? 0) };
    this.yAxisScale = 1.5 * this.paceScale * highest(this.points, 'speed') || SCALE_WITHOUT_SPEED;
    this.series = {
      altitude: this.elevationSeries(),
      cadence: this.fittedSeries('cadence'),
      heartRate: this.fittedSeries('heartRate'),
      power: this.fittedSeries('power'),
      speed: this.seriesOf('speed', (speed) => speed * this.paceScale),
    };
  }

  has(reading: keyof typeof this.series): boolean {
    return this.series[reading].length > 0;
  }

  /** The pace that a value on the vertical axis stands for. */
  readonly axisLabel = (value: number): string => {
    const pace = secondsAsMinutes(this.paceOf(value / this.paceScale));
    return this.isSwim ? pace : `${pace} ${paceUnit(this.isMetric)}`;
  };

  /** The rows of the tooltip at a time in milliseconds. */
  readonly readingsAt = (time: number): Reading[] => {
    const { isSwim } = this;
    const index = indexAtSecond(this.points, Math.round(millisecondsToSeconds(time)));
    const valueOf = (key: ReadingKey | 'targetPower') => this.points[index]?.[key] ?? 0;
    const power = [valueOf('power'), valueOf('targetPower') || []].flat().map(Math.round).join('/');
    const moves = this.activity.isExternal && this.has('speed');
    const climbs = this.activity.isExternal && this.has('altitude');
    return [
      { label: tStr('Time'), value: formatClock(time, 'hh:mm:ss') },
      (this.has('power') || valueOf('targetPower') > 0) && { label: tStr('Power'), value: power },
      moves && { label: tStr('Pace'), value: this.paceText(valueOf('speed')) },
      { label: tStr('HR'), value: String(falsyDashes(Math.round(valueOf('heartRate')))) },
      this.has('cadence') && {
        label: isSwim ? tStr('Stroke Rate') : tStr('Cadence'),
        value: written(valueOf('cadence')) + (isSwim ? '' : ' spm'),
      },
      climbs && { label: tStr('Elevation'), value: this.lengthText(valueOf('altitude'), 'm-ft', 0) },
      climbs && { label: tStr('Grade'), value: writtenGrade(calculateGrade(this.points, index) ?? 0) },
      moves && { label: tStr('Distance'), value: this.lengthText(valueOf('distance'), isSwim ? 'm-yd' : 'km-mi', 2) },
    ].filter((reading) => reading !== false);
  };

  private paceOf(mps: number): number {
    return Speed.fromMps(mps, this.isMetric).speed(this.isSwim ? 'sec-per-m-y' : 'sec-per-km-mi');
  }

  private paceText(mps: number): string {
    const pace = this.paceOf(mps);
    return this.isSwim ? swimPaceString(pace, this.isMetric) : `${secondsAsMinutes(pace)} ${paceUnit(this.isMetric)}`;
  }

  private lengthText(metres: number, key: DistanceUnitKey, decimals: number): string {
    const length = Distance.fromMeters(metres, this.isMetric).distance(key);
    return `${written(length, decimals)} ${Format.distanceUnit(key, this.isMetric)}`;
  }

  private seriesOf(key: ReadingKey, scale: (reading: number) => number): SeriesPoint[] {
    if (highest(this.points, key) === 0) return [];
    return this.points.map(({ ticks, [key]: reading }) => ({
      x: secondsToMilliseconds(ticks),
      y: reading === null ? null : scale(reading),
    }));
  }

  /** The axis shows paces only, so a line that would leave the chart, as a swimmer's pulse would, is shrunk to fit. */
  private fittedSeries(key: ReadingKey): SeriesPoint[] {
    const factor = Math.min(1, (CEILING * this.yAxisScale) / highest(this.points, key));
    return this.seriesOf(key, (reading) => reading * factor);
  }

  private elevationSeries(): SeriesPoint[] {
    const top = highest(this.points, 'altitude') + 1;
    const bottom = this.points.reduce((least, { altitude }) => Math.min(least, altitude ?? least), top) - 1;
    return this.seriesOf('altitude', (altitude) => (this.yAxisScale * (altitude - bottom)) / (top - bottom));
  }
}

/** A watch leaves out readings that have not changed. A pause has none at all, so that the lines break there. */
function carryForward(points: readonly ActivityPoint[], cadenceScale: number): ActivityPoint[] {
  const none = { altitude: null, cadence: null, distance: null, heartRate: null, power: null, speed: null };
  const last: Record<ReadingKey, number | null> = { ...none };
  return points.map((point) => {
    if (point.status === WorkoutPointModelStatus.Paused) return { ...point, ...none };
    for (const key of READINGS) last[key] = point[key] ?? last[key];
    return { ...point, ...last, cadence: last.cadence && last.cadence * cadenceScale };
  });
}

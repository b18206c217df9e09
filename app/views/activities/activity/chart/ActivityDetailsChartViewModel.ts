/*
 * Prepares a recording for the chart. The constructor first fills gaps in the points, then fixes
 * the scale of the vertical axis, and finally turns each reading into a line that fits this scale.
 * The cursor's rows come from the filled points and not from the lines, so they show real values
 * even where a line was scaled. Paces set the scale for runs and swims, the FTP for rides, and a
 * constant for the rest.
 */
import { ActivityType } from '@app/core/enumerations';
import { tStr } from '@app/core/translation/tStr';
import { writeNumber } from '@app/core/translation/writeNumber';
import { formatClock, secondsAsMinutes } from '@app/core/units/clockTexts';
import { millisecondsToSeconds, secondsToMilliseconds } from '@app/core/units/conversions';
import { Distance, type DistanceUnitKey } from '@app/core/units/Distance';
import { falsyDashes, Format, swimPaceString } from '@app/core/units/Format';
import { Speed } from '@app/core/units/Speed';
import { type ActivityFileModel, type ActivityPoint, highest } from '@app/formats/activity-file/ActivityFileModel';
import { WorkoutPointModelStatus } from '@app/formats/ride-file/CyclingData';
import { calculateGrade, indexAtSecond } from '@app/formats/ride-file/pointReadings';
import type { CoursePoint } from '@app/formats/workout-file/WorkoutFile';
import type { TimeRange } from '@app/widgets/charts/Chart';
import { type Reading, writtenGrade } from '@app/widgets/charts/ReadingsCursor';
import type { SeriesPoint } from '@app/widgets/charts/series';
import { findFtpPercentAtTime } from '@app/widgets/workout-details/courseReadings';
import { cadenceFactor, isShownMetric, paceUnit } from '../sportUnits';

/**
 * The readings that carryForward fills in. A key added here must also be added to its list of
 * nulls. targetPower is left out on purpose of this list, so its gaps stay gaps.
 */
const READINGS = ['altitude', 'cadence', 'distance', 'heartRate', 'power', 'speed'] as const;
type ReadingKey = (typeof READINGS)[number];

/** Factors that bring a speed in metres per second to about the size of the other readings. */
const PACE_SCALES: { readonly [type in ActivityType]?: number } = {
  [ActivityType.Running]: 100,
  [ActivityType.Swimming]: 50,
};
/**
 * The top of the chart when neither paces nor an FTP give one, which includes a run without any
 * recorded speed.
 */
const SCALE_OF_OTHERS = 200;
/** No line rises above this share of the chart. */
const CEILING = 0.95;

export interface ChartedActivity {
  readonly type: ActivityType;
  /**
   * Governs rows of the cursor only: speed or pace, distance, elevation and grade appear for
   * external activities. The lines are drawn either way.
   */
  readonly isExternal: boolean;
  /** The member's choice. */
  readonly isMetric: boolean;
  /** Of a ride. */
  readonly ftp?: number;
}

/** The lines of an activity, and its readings at any second. A line is empty if nothing measured it. */
export class ActivityDetailsChartViewModel {
  /**
   * In milliseconds, from 0 to the time of the last point; it ends at 0 if there are no points.
   */
  readonly fullDataTimeRange: TimeRange;
  /** The value at the top of the chart. */
  readonly yAxisScale: number;
  /**
   * Distance is missing because it has no line; the cursor reads it from the points.
   */
  readonly series: Readonly<Record<Exclude<ReadingKey, 'distance'> | 'course' | 'targetPower', readonly SeriesPoint[]>>;
  /** The FTP to which the percentages of a ride's course refer; 0 for every other sport. */
  readonly ftp: number;
  /**
   * The points after carryForward: gaps are filled and cadence is already multiplied for the
   * sport, so it must not be scaled again.
   */
  private readonly points: readonly ActivityPoint[];
  private readonly course: readonly CoursePoint[];
  private readonly isSwim: boolean;
  private readonly isMetric: boolean;
  private readonly paceScale: number;
  /**
   * The highest recorded speed in metres per second, before any scaling.
   */
  private readonly topSpeed: number;

  /**
   * The order matters. The points come first, since topSpeed and the time range are read from
   * them, and yAxisScale must be set before the series, because fittedSeries and elevationSeries
   * divide or multiply by it.
   */
  constructor(
    model: ActivityFileModel,
    private readonly activity: ChartedActivity,
  ) {
    this.points = carryForward(model.workoutData, cadenceFactor(activity.type));
    this.isSwim = activity.type === ActivityType.Swimming;
    this.isMetric = isShownMetric(activity.type, model, activity.isMetric);
    const isRide = activity.type === ActivityType.Cycling;
    // Emptied for all sports but rides, as is the FTP below, so later code need not ask for the
    // sport again.
    this.course = (isRide && model.sparseCourseData) || [];
    this.ftp = (isRide && activity.ftp) || 0;
    this.paceScale = PACE_SCALES[activity.type] ?? 1;
    this.topSpeed = highest(this.points, 'speed');
    this.fullDataTimeRange = { from: 0, to: secondsToMilliseconds(this.points.at(-1)?.ticks ?? 0) };
    // The factor 1.5 puts the fastest moment at two thirds of the height. A run with a top speed
    // of 4 m/s gets an axis of 1.5 * 100 * 4 = 600, and its line peaks at 400.
    const paceAxis = this.hasPaces ? 1.5 * this.paceScale * this.topSpeed : 0;
    // The first value above 0 wins: paces, then twice the FTP, then the constant. An FTP of 250
    // gives 500.
    this.yAxisScale = paceAxis || 2 * this.ftp || SCALE_OF_OTHERS;
    this.series = {
      course: this.course.map(({ seconds, ftpPercent }) => ({
        x: secondsToMilliseconds(seconds),
        y: (this.ftp * ftpPercent) / 100,
      })),
      targetPower: isRide ? this.seriesOf('targetPower', (watts) => watts) : [],
      altitude: this.elevationSeries(),
      cadence: this.fittedSeries('cadence'),
      heartRate: this.fittedSeries('heartRate'),
      power: this.fittedSeries('power'),
      speed: isRide ? [] : this.seriesOf('speed', (speed) => speed * this.paceScale),
    };
  }

  /** Runners and swimmers count in paces, all others in speeds. */
  get hasPaces(): boolean {
    return this.activity.type in PACE_SCALES;
  }

  /**
   * Tells whether a line is drawn, not whether something was recorded: the speed of a ride has no
   * line, so this is false even if there are readings.
   */
  has(reading: keyof typeof this.series): boolean {
    return this.series[reading].length > 0;
  }

  /** The pace that a value on the vertical axis stands for. */
  readonly axisLabel = (value: number): string => {
    // Undoes the scaling of the speed line first: at 400 on a run's axis, 400 / 100 is 4 m/s, or
    // 250 seconds per kilometre.
    const pace = secondsAsMinutes(this.paceOf(value / this.paceScale));
    return this.isSwim ? pace : `${pace} ${paceUnit(this.isMetric)}`;
  };

  /** The rows of the tooltip at a time in milliseconds. */
  readonly readingsAt = (time: number): Reading[] => {
    const { isSwim, hasPaces } = this;
    const isRun = this.activity.type === ActivityType.Running;
    const index = indexAtSecond(this.points, Math.round(millisecondsToSeconds(time)));
    // A missing point and the nulls of a pause both read as 0 here.
    const valueOf = (key: ReadingKey | 'targetPower') => this.points[index]?.[key] ?? 0;
    // An absent target becomes an empty array, which flat() removes. 180.4 W with a target of 200
    // W gives "180/200", and without a target just "180".
    const power = [valueOf('power'), valueOf('targetPower') || []].flat().map(Math.round).join('/');
    const target = Math.round(findFtpPercentAtTime(this.course, time));
    // Asks topSpeed instead of has('speed'), which is false for every ride.
    const moves = this.activity.isExternal && this.topSpeed > 0;
    const climbs = this.activity.isExternal && this.has('altitude');
    // A row whose condition fails is left as false and filtered out at the end. The filter
    // compares with false itself, so a condition must yield a real boolean; a 0 or an empty string
    // would slip through as a row.
    return [
      { label: tStr('Time'), value: formatClock(time, 'hh:mm:ss') },
      target > 0 && { label: tStr('Target'), value: `${target}%` },
      (this.has('power') || valueOf('targetPower') > 0) && { label: tStr('Power'), value: power },
      moves && hasPaces && { label: tStr('Pace'), value: this.paceText(valueOf('speed')) },
      moves && !hasPaces && { label: tStr('Speed'), value: this.speedText(valueOf('speed')) },
      { label: tStr('HR'), value: String(falsyDashes(Math.round(valueOf('heartRate')))) },
      this.has('cadence') &&
        this.activity.type <= ActivityType.Swimming && {
          label: isSwim ? tStr('Stroke Rate') : tStr('Cadence'),
          value: writeNumber(valueOf('cadence')) + (isRun ? ' spm' : ''),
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

  private speedText(mps: number): string {
    const speed = Speed.fromMps(mps, this.isMetric).speed('kph-mph');
    return `${writeNumber(speed, 1)} ${Format.speedUnit('kph-mph', this.isMetric)}`;
  }

  /**
   * The key names a pair of units and isMetric picks one of the two. Both calls get the same
   * arguments, so number and unit agree.
   */
  private lengthText(metres: number, key: DistanceUnitKey, decimals: number): string {
    const length = Distance.fromMeters(metres, this.isMetric).distance(key);
    return `${writeNumber(length, decimals)} ${Format.distanceUnit(key, this.isMetric)}`;
  }

  /**
   * A reading that never rises above 0 gives an empty line, which has() then reports as absent.
   * Null is kept as null instead of being scaled, because null * factor would be 0 and draw a drop
   * where the line should break.
   */
  private seriesOf(key: ReadingKey | 'targetPower', scale: (reading: number) => number): SeriesPoint[] {
    if (highest(this.points, key) === 0) return [];
    return this.points.map(({ ticks, [key]: reading }) => ({
      x: secondsToMilliseconds(ticks),
      y: reading === null ? null : scale(reading),
    }));
  }

  /** The axis shows paces only, so a line that would leave the chart, as a swimmer's pulse would, is shrunk to fit. */
  private fittedSeries(key: ReadingKey): SeriesPoint[] {
    // A swim with a top speed of 1.5 m/s has an axis of 112.5, so the ceiling is 106.875; a pulse
    // peaking at 150 is multiplied by 0.7125. Lines that fit keep the factor 1. If the highest
    // reading is 0, the division gives Infinity, the minimum is 1, and seriesOf returns an empty
    // line.
    const factor = Math.min(1, (CEILING * this.yAxisScale) / highest(this.points, key));
    return this.seriesOf(key, (reading) => reading * factor);
  }

  private elevationSeries(): SeriesPoint[] {
    // One metre of margin above and below keeps the divisor at 2 or more, even on flat ground.
    // Altitudes from 100 to 149 m give a bottom of 99 and a top of 150, so the lowest point lies
    // at 1/51 of the height and the highest at 50/51.
    const top = highest(this.points, 'altitude') + 1;
    const bottom = this.points.reduce((least, { altitude }) => Math.min(least, altitude ?? least), top) - 1;
    return this.seriesOf('altitude', (altitude) => (this.yAxisScale * (altitude - bottom)) / (top - bottom));
  }
}

/** A watch leaves out readings that have not changed. A pause has none at all, so that the lines break there. */
function carryForward(points: readonly ActivityPoint[], cadenceScale: number): ActivityPoint[] {
  const none = { altitude: null, cadence: null, distance: null, heartRate: null, power: null, speed: null };
  // Kept across pauses: pulses of 140, none, a pause and none again come out as 140, 140, null and
  // 140.
  const last: Record<ReadingKey, number | null> = { ...none };
  return points.map((point) => {
    if (point.status === WorkoutPointModelStatus.Paused) return { ...point, ...none };
    for (const key of READINGS) last[key] = point[key] ?? last[key];
    // Cadence is multiplied in the copy only. Stored in last, it would be multiplied again at each
    // point that has no reading of its own. A cadence of null or 0 passes through unchanged, and
    // the model's points are not modified.
    return { ...point, ...last, cadence: last.cadence && last.cadence * cadenceScale };
  });
}

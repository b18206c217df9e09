// These averages are the ones on the screen. They count an interval from its start tick on, whereas the figures that
// are saved with the ride count the seconds that end inside it, so the two may differ by a watt.

import { isWorkoutInterval } from '@app/formats/workout-file/courseIntervals';
import type { CourseReader } from '@app/formats/workout-file/CourseReader';
import type { CourseInterval } from '@app/formats/workout-file/WorkoutFile';
import { type Observable, Subject } from 'rxjs';
import { positionOfTick, type RecordedTick, ticksBetween } from './RecordedTick';

/** An average is a whole number, or null while the interval has no such reading. */
export interface LiveIntervalSummary {
  readonly name: string;
  readonly startTick: number;
  readonly endTick: number;
  readonly averageTargetPower: number | null;
  readonly averagePower: number | null;
  readonly averageHeartRate: number | null;
  readonly averageCadence: number | null;
  /** The interval is neither a filler nor the whole workout. */
  readonly isCourseInterval: boolean;
  readonly isFake: boolean;
}

/** The interval that holds the tick. Of nested intervals it is the outer one. */
export function primaryInterval(course: CourseReader, tick: number, isEndInclusive: boolean): CourseInterval | null {
  const holding = course.intervals
    .filter(({ start, end }) => start <= tick && (isEndInclusive ? tick <= end : tick < end))
    .filter((interval) => !isWorkoutInterval(interval));
  return holding.sort((one, other) => one.start - other.start || other.end - one.end)[0] ?? null;
}

/** Summarises a finished interval. Its end tick belongs to the next one. */
export function summarizeInterval(
  course: CourseReader,
  interval: CourseInterval,
  recorded: readonly RecordedTick[],
): LiveIntervalSummary {
  const averages = new IntervalAverages(course, interval);
  for (const point of ticksBetween(recorded, interval.start, interval.end - 1)) averages.add(point);
  return averages.summary;
}

/**
 * Summarises the interval that is being ridden. It keeps its sums from one tick to the next, because a free ride is a
 * single interval that lasts for hours.
 */
export class IntervalTracker {
  private averages: IntervalAverages | null = null;

  constructor(
    private readonly course: CourseReader,
    private readonly recorded: readonly RecordedTick[],
  ) {}

  /** Covers the interval from its start up to and including the tick. */
  summaryAt(tick: number): LiveIntervalSummary {
    const interval = this.intervalAt(tick);
    if (this.averages?.interval !== interval || !this.canContinue(this.averages.newest, tick)) {
      this.averages = new IntervalAverages(this.course, interval);
    }
    const { averages } = this;
    const first = averages.newest ? averages.newest.ticks + 1 : interval.start;
    for (const point of ticksBetween(this.recorded, first, tick)) averages.add(point);
    return averages.summary;
  }

  /** The sums are stale when the cursor has moved back, or when their newest second has been ridden again. */
  private canContinue(newest: RecordedTick | null, tick: number): boolean {
    if (!newest) return true;
    return newest.ticks <= tick && this.recorded.at(positionOfTick(this.recorded, newest.ticks)) === newest;
  }

  private intervalAt(tick: number): CourseInterval {
    const { sparsePoints } = this.course;
    const end = sparsePoints.at(-1)?.seconds;
    if (end !== undefined && (tick < 0 || tick > end)) throw new Error(`tick is out of range of the workout: ${tick}`);
    if (sparsePoints.length < 2) throw new Error('course must have at least two points');
    const interval = primaryInterval(this.course, tick, tick === end);
    if (!interval) throw new Error('Current interval not found.');
    return interval;
  }
}

/** Announces each interval on the tick that ends it. */
export class PreviousIntervalSummaries {
  private readonly completed = new Subject<LiveIntervalSummary>();
  readonly intervalCompleted$: Observable<LiveIntervalSummary> = this.completed;

  onTickRecorded(course: CourseReader | null, tick: number, recorded: readonly RecordedTick[]): void {
    if (!course) return;
    const interval = primaryInterval(course, tick, true);
    if (interval?.end === tick) this.completed.next(summarizeInterval(course, interval, recorded));
  }
}

class IntervalAverages {
  newest: RecordedTick | null = null;

  private readonly target = new Mean();
  private readonly power = new Mean();
  private readonly heartRate = new Mean();
  private readonly cadence = new Mean();

  constructor(
    private readonly course: CourseReader,
    readonly interval: CourseInterval,
  ) {}

  add(point: RecordedTick): void {
    this.newest = point;
    // Coasting lowers the average power, but neither the average cadence nor the average heart rate.
    if (point.power !== null) this.power.add(point.power);
    if (point.heartRate) this.heartRate.add(point.heartRate);
    if (point.cadence) this.cadence.add(point.cadence);
    // The target is read from the course, so a change of intensity shows for the whole interval.
    if (point.rightTargetPower !== null) {
      this.target.add(Math.round(this.course.targetPowerAtTickUnrounded(point.ticks).rightWatts ?? 0));
    }
  }

  get summary(): LiveIntervalSummary {
    const { name, start, end, isFake } = this.interval;
    return {
      name,
      startTick: start,
      endTick: end,
      averageTargetPower: this.target.rounded,
      averagePower: this.power.rounded,
      averageHeartRate: this.heartRate.rounded,
      averageCadence: this.cadence.rounded,
      isCourseInterval: !isFake && !isWorkoutInterval(this.interval),
      isFake,
    };
  }
}

class Mean {
  private sum = 0;
  private count = 0;

  add(value: number): void {
    this.sum += value;
    this.count += 1;
  }

  get rounded(): number | null {
    return this.count > 0 ? Math.round(this.sum / this.count) : null;
  }
}

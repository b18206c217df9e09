/*
 * Builds a ramp test while it is being ridden. The course starts as a warm-up with two steps, and
 * each played tick adds steps as the rider nears the end. Creating the cool-down cuts the course
 * at the latest played tick, adds the final segment and stops the growth for good. All of this
 * goes through `change`, so each step and the cut reach subscribers as a new course.
 */
import type { ITaggedLogger } from '@app/core/logging/TaggedLogger';
import { RAMP_TEST_ID } from '@app/core/training/workoutIds';
import { isWorkoutInterval } from '@app/formats/workout-file/courseIntervals';
import type { CourseReader, RampTestCooldown } from '@app/formats/workout-file/CourseReader';
import { makeCourseReaderFromData } from '@app/formats/workout-file/makeCourseReaderFromData';
import type { CourseInterval, CoursePoint } from '@app/formats/workout-file/WorkoutFile';
import { DynamicCourse } from './DynamicCourse';

/** In percent of FTP. */
export const RampWarmupHeight = 46;
export const RampWarmupDurationInSeconds = 300;
const STEP_RISE = 6;
const STEP_SECONDS = 60;
const LOOK_AHEAD_SECONDS = 120;
const COOLDOWN_SECONDS = 300;
/**
 * Percent of the new FTP, unlike the steps, which are in percent of the FTP the course is based
 * on.
 */
const COOLDOWN_PERCENT = { from: 40, to: 30 };
/** In seconds. The interval that spans the workout ends here until the cool-down is added and the real end is known. */
const OPEN_END = 360_000;

/** Adds steps of a minute ahead of the rider, until the cool-down is created. */
export class DynamicRampTestCourse extends DynamicCourse {
  /**
   * Used only to number the names. The field gets its 0 after `super` returns, so no step may be
   * added before that.
   */
  private steps = 0;

  /**
   * Takes just the FTP and the texts from the given course; its points and intervals are left out.
   */
  constructor({ basedOnFtp, workoutTexts }: CourseReader, logger: ITaggedLogger) {
    const warmup = makeCourseReaderFromData({
      sparsePoints: flat(0, RampWarmupDurationInSeconds, RampWarmupHeight),
      intervals: [interval('Workout', 0, OPEN_END), interval('Warmup', 0, RampWarmupDurationInSeconds)],
      basedOnFtp,
      workoutTexts,
      trainerModes: [],
      isRampTest: true,
      workoutId: RAMP_TEST_ID,
      intensity: 100,
    });
    super(warmup, logger);
    this.appendRampStep();
    this.appendRampStep();
  }

  override onPlayerWillTick(tick: number): void {
    super.onPlayerWillTick(tick);
    if (this.course.rampTestCooldown) return;
    // A loop, because a ride may jump ahead: going from 0 to 845 adds steps until the course ends
    // at 1020, the first end beyond 965.
    while (tick + LOOK_AHEAD_SECONDS >= this.course.lastTickToDisplay) this.appendRampStep();
  }

  override onCreateRampTestCooldown(cooldownFtp: number): boolean {
    const { latestTick: tick, course } = this;
    if (tick === undefined) return false;
    // Still answers true, as the course does have a cool-down. False means that no tick has been
    // played.
    if (course.rampTestCooldown) {
      this.logger.logWithIndexing("Can't create ramp test cooldown twice.");
      return true;
    }
    const cooldown = createRampTestCooldown(course.basedOnFtp, cooldownFtp, tick);
    // The interval of the whole workout is left out here, since trimming would end it at the tick.
    // A new one that reaches the end of the cool-down takes first place.
    const ridden = trimIntervals(course.intervals, tick).filter((each) => !isWorkoutInterval(each));
    this.change({
      sparsePoints: [...trimSparsePoints(course.sparsePoints, tick), ...cooldown.sparsePoints],
      intervals: [interval('Workout', 0, cooldown.interval.end), ...ridden, cooldown.interval],
      trainerModes: course.trainerModes.filter((transition) => transition.tick < tick),
      rampTestCooldown: cooldown,
    });
    return true;
  }

  private appendRampStep(): void {
    const { sparsePoints, intervals } = this.course;
    // The new step starts at the second where the last one ends. The two points there make the
    // sudden rise, such as 46 to 52 percent at 300.
    const { seconds: start, ftpPercent } = sparsePoints.at(-1)!;
    const end = start + STEP_SECONDS;
    this.change({
      sparsePoints: [...sparsePoints, ...flat(start, end, ftpPercent + STEP_RISE)],
      intervals: [...intervals, interval(`Step ${++this.steps}`, start, end)],
    });
  }
}

function createRampTestCooldown(basedOnFtp: number, requestedFtp: number, tick: number): RampTestCooldown {
  const cooldownFtp = Math.max(1, requestedFtp);
  // Points are read against the course's FTP, so percentages of the new one are converted. The
  // minimum of 1 prevents a division by zero.
  const scaled = (percent: number) => (percent * cooldownFtp) / Math.max(1, basedOnFtp);
  const end = tick + COOLDOWN_SECONDS;
  return {
    cooldownFtp,
    sparsePoints: [
      { seconds: tick, ftpPercent: scaled(COOLDOWN_PERCENT.from) },
      { seconds: end, ftpPercent: scaled(COOLDOWN_PERCENT.to) },
    ],
    interval: interval('Cooldown', tick, end),
  };
}

/** The course up to the tick, ending in a point at that tick. */
function trimSparsePoints(points: readonly CoursePoint[], tick: number): readonly CoursePoint[] {
  const index = points.findIndex(({ seconds }) => seconds >= tick);
  const next = points[index];
  if (!next) return points;
  const before = points[index - 1];
  // Only a cut at the very first point gets here, such as one at tick 0.
  if (!before) return [next, next];
  // Where two points share the tick, the first is kept: a cut at 300 ends at 46 percent, not at
  // the 52 of the step that was never ridden.
  if (next.seconds === tick) return points.slice(0, index + 1);
  // The point before lies earlier than the tick, so the divisor is above 0.
  const slope = (next.ftpPercent - before.ftpPercent) / (next.seconds - before.seconds);
  return [
    ...points.slice(0, index),
    { seconds: tick, ftpPercent: before.ftpPercent + slope * (tick - before.seconds) },
  ];
}

function trimIntervals(intervals: readonly CourseInterval[], tick: number): CourseInterval[] {
  // An interval that starts at the tick itself would have no length, so it goes too.
  return intervals.filter(({ start }) => start < tick).map((each) => ({ ...each, end: Math.min(each.end, tick) }));
}

function flat(start: number, end: number, ftpPercent: number): CoursePoint[] {
  return [start, end].map((seconds) => ({ seconds, ftpPercent }));
}

function interval(name: string, start: number, end: number): CourseInterval {
  return { name, start, end, isFake: false, isTest: false };
}

/*
 * Wraps course data in a reader that answers what applies at a given second: target, text, trainer
 * mode and whether time may be added. A ramp test borrows target and trainer mode lookups from a
 * regular course and replaces the rest, because its end and its later texts depend on the
 * cool-down.
 */
import { isWorkoutInterval } from './courseIntervals';
import type { CourseData, CourseReader, TargetPowerSample } from './CourseReader';
import { type CoursePoint, isFreeRide, type WorkoutText } from './WorkoutFile';

export function makeCourseReaderFromData(data: CourseData): CourseReader {
  return data.isRampTest ? rampTestCourse(data) : regularCourse(data);
}

function regularCourse(data: CourseData): CourseReader {
  const { sparsePoints, intervals, basedOnFtp, trainerModes, workoutTexts } = data;
  // The whole workout is skipped because it usually starts at 0, which would leave no warm-up to
  // extend.
  const firstEffort = intervals.find((interval) => !interval.isFake && !isWorkoutInterval(interval));
  // Goes by list order, not by time: the whole workout must come first, or its end would be taken
  // for the end of the last effort.
  const lastInterval = intervals.findLast(({ isFake }) => !isFake);
  return {
    ...data,
    isFreeRide: isFreeRide(sparsePoints),
    // As a getter it lets a course without points be built; the error comes only when the end is
    // asked for.
    get lastTick() {
      return lastPoint(sparsePoints).seconds;
    },
    get lastTickToDisplay() {
      return lastPoint(sparsePoints).seconds;
    },
    targetPowerAtTickUnrounded: (tick, points = sparsePoints) => targetAt(tick, points, basedOnFtp),
    workoutTextAtTick: (tick) => textAt(tick, workoutTexts, ({ startTicks }) => startTicks),
    trainerModeTransitionAtTick: (tick) => trainerModes.find((transition) => transition.tick === tick) ?? null,
    isInExtendableWarmupInterval: (tick) => firstEffort !== undefined && tick < firstEffort.start,
    isInExtendableCooldownInterval: (tick) => lastInterval !== undefined && tick >= lastInterval.end,
  };
}

/** Goes on until the rider cannot: it has no end before its cool-down has begun. */
function rampTestCourse(data: CourseData): CourseReader {
  const { sparsePoints, workoutTexts, rampTestCooldown: cooldown } = data;
  const { targetPowerAtTickUnrounded, trainerModeTransitionAtTick } = regularCourse(data);
  const textsOfTest = workoutTexts.filter(({ rampTestCooldownOffset }) => rampTestCooldownOffset === null);
  const textsOfCooldown = workoutTexts.filter(({ rampTestCooldownOffset }) => rampTestCooldownOffset !== null);
  return {
    ...data,
    intensity: 100,
    isFreeRide: false,
    get lastTick() {
      return cooldown && lastPoint(sparsePoints).seconds;
    },
    get lastTickToDisplay() {
      return lastPoint(sparsePoints).seconds;
    },
    targetPowerAtTickUnrounded,
    trainerModeTransitionAtTick,
    workoutTextAtTick(tick) {
      // Without a cool-down each tick counts as part of the test, so texts with an offset stay
      // hidden.
      const cooldownStart = cooldown?.sparsePoints[0]!.seconds ?? Infinity;
      if (tick < cooldownStart) return textAt(tick, textsOfTest, ({ startTicks }) => startTicks);
      // With a cool-down from 200, tick 200 becomes 0 and finds the text with offset 0.
      return textAt(tick - cooldownStart, textsOfCooldown, ({ rampTestCooldownOffset }) => rampTestCooldownOffset!);
    },
    isInExtendableWarmupInterval: () => false,
    isInExtendableCooldownInterval: (tick) => cooldown !== undefined && tick >= cooldown.interval.start,
  };
}

function lastPoint(points: readonly CoursePoint[]): CoursePoint {
  const last = points.at(-1);
  if (!last) throw new Error('The course has no points.');
  return last;
}

function textAt(tick: number, texts: readonly WorkoutText[], startOf: (text: WorkoutText) => number): string | null {
  // The end is exclusive, and where texts overlap the first in the list wins.
  const shown = texts.find((text) => startOf(text) <= tick && tick < startOf(text) + text.durationTicks);
  return shown?.text ?? null;
}

function targetAt(tick: number, points: readonly CoursePoint[], ftp: number): TargetPowerSample {
  const last = lastPoint(points);
  if (tick < 0 || tick > last.seconds)
    return { leftWatts: null, rightWatts: null, leftPercent: null, rightPercent: null };
  // The first point has no partner. The pair lookup below would take the end of the first segment
  // as the right side, such as 100 for a ramp from 50 to 100.
  if (tick === 0) return sample(points[0]!.ftpPercent, points[0]!.ftpPercent, ftp);
  if (tick === last.seconds) return sample(last.ftpPercent, last.ftpPercent, ftp);

  const index = points.findIndex(({ seconds }) => seconds >= tick);
  const next = points[index]!;
  // The first match ends one segment and its partner begins the next: at a step from 100 to 50 the
  // left side is 100 and the right 50. This relies on points coming in pairs.
  if (next.seconds === tick) return sample(next.ftpPercent, points[index + 1]!.ftpPercent, ftp);
  const before = points[index - 1];
  if (!before) throw new Error('The course does not begin at its first second.');
  // The tick lies strictly between both points here, so the divisor is not zero. From 50 at 0 to
  // 100 at 60, second 30 gives 50 + 50 / 60 * 30 = 75.
  const slope = (next.ftpPercent - before.ftpPercent) / (next.seconds - before.seconds);
  const percent = before.ftpPercent + slope * (tick - before.seconds);
  return sample(percent, percent, ftp);
}

function sample(leftPercent: number, rightPercent: number, ftp: number): TargetPowerSample {
  return { leftWatts: (leftPercent / 100) * ftp, rightWatts: (rightPercent / 100) * ftp, leftPercent, rightPercent };
}

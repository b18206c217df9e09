import type { CourseInterval, CoursePoint, TrainerModeTransition, WorkoutText } from './WorkoutFile';

/** Time that the rider put into the workout, or took back. */
export interface ExtendInterval {
  /** The second of a course point. */
  readonly start: number;
  readonly duration: number;
  /** The course points and intervals at hand include it already. */
  readonly applied: boolean;
  /** Takes back the latest extension that has not been taken back yet. */
  readonly undo: boolean;
}

const shiftOf = ({ duration, undo }: ExtendInterval) => (undo ? -duration : duration);

export function translateTickForExtension(tick: number, extension: ExtendInterval): number {
  return tick < extension.start ? tick : tick + shiftOf(extension);
}

export function regenerateCourseDataWithExtension(
  points: readonly CoursePoint[],
  extension: ExtendInterval,
): readonly CoursePoint[] {
  if (extension.applied) return points;
  const index = points.findIndex(({ seconds }) => seconds >= extension.start);
  const anchor = points[index];
  if (!anchor) throw new Error('No course found after append');

  const move = (point: CoursePoint) => ({ ...point, seconds: point.seconds + shiftOf(extension) });
  const before = points.slice(0, index);
  const after = points.slice(index + 1);
  const endsFlatSegment = before.at(-1)?.ftpPercent === anchor.ftpPercent;
  if (endsFlatSegment) return [...before, move(anchor), ...after.map(move)];
  // After a ramp, the added time is a flat segment of its own.
  if (extension.undo) return [...before, anchor, ...after.slice(2).map(move)];
  return [...before, anchor, anchor, move(anchor), ...after.map(move)];
}

export function regenerateCourseIntervalDataWithExtension(
  intervals: readonly CourseInterval[],
  extension: ExtendInterval,
): readonly CourseInterval[] {
  if (extension.applied) return intervals;
  return intervals.map((interval) => ({
    ...interval,
    start: translateTickForExtension(interval.start, extension),
    end: translateTickForExtension(interval.end, extension),
  }));
}

export function regenerateTrainerModesForExtension(
  transitions: readonly TrainerModeTransition[],
  extension: ExtendInterval,
): readonly TrainerModeTransition[] {
  return transitions.map((transition) => ({
    ...transition,
    tick: translateTickForExtension(transition.tick, extension),
  }));
}

/** What is said in the last seconds of a step announces the next one, and stays just before it. */
const ANNOUNCEMENT = 45;

export function regenerateWorkoutTextForExtension(
  texts: readonly WorkoutText[],
  extension: ExtendInterval,
): readonly WorkoutText[] {
  const moved = { ...extension, start: extension.start - ANNOUNCEMENT };
  return texts.map((text) => ({ ...text, startTicks: translateTickForExtension(text.startTicks, moved) }));
}

/** The extensions that were not taken back. */
export function removeIntervalExtendUndoPairs(extensions: readonly ExtendInterval[]): ExtendInterval[] {
  const standing: ExtendInterval[] = [];
  for (const extension of extensions) {
    if (extension.undo) standing.pop();
    else standing.push(extension);
  }
  return standing;
}

import type { CourseInterval, CoursePoint } from './WorkoutFile';

/** The interval that stands for the workout as a whole. */
export function isWorkoutInterval({ name }: { readonly name: string }): boolean {
  return name.toLowerCase() === 'workout';
}

/** The intervals by time, the whole workout first, with fillers wherever none of the others lies. */
export function foldInFakes(intervals: readonly CourseInterval[], points: readonly CoursePoint[]): CourseInterval[] {
  const last = points.at(-1);
  if (!last) return [];
  const folded: CourseInterval[] = [];
  let covered = 0;
  const fillUpTo = (end: number) => {
    if (end > covered) folded.push({ start: covered, end, name: 'Fake', isFake: true, isTest: false });
  };
  for (const interval of intervals.toSorted((a, b) => a.start - b.start || a.end - b.end)) {
    if (isWorkoutInterval(interval)) {
      folded.unshift(interval);
    } else {
      fillUpTo(interval.start);
      folded.push(interval);
      covered = Math.max(covered, interval.end);
    }
  }
  fillUpTo(last.seconds);
  return folded;
}

export function foldInFakesFromRawIntervals(
  intervals: readonly Omit<CourseInterval, 'isFake'>[],
  points: readonly CoursePoint[],
): CourseInterval[] {
  const real = intervals.map(({ start, end, name, isTest }) => ({ start, end, name, isFake: false, isTest }));
  return foldInFakes(real, points);
}

import { sum } from '@app/core/tools/numbers';
import type { WorkoutDataPoint } from './CyclingData';

type Located = Pick<WorkoutDataPoint, 'altitude' | 'distance'>;

/** A steeper step is a jump of the altimeter, not a road. */
const MAX_ALLOWABLE_GRADE = 0.45;
/** A grade is the mean over this many points on either side. */
const GRADE_REACH = 2;

/** The index of the point of a second, or -1. Ticks may begin at 0 or at 1, and leave out seconds that were skipped. */
export function indexAtSecond(points: readonly Pick<WorkoutDataPoint, 'ticks'>[], second: number): number {
  const index = points.findIndex(({ ticks }) => ticks >= second);
  return index >= 0 && points[index]!.ticks - second <= 1 ? index : -1;
}

/** In percent. Null for a point that has neither an altitude nor a distance. */
export function calculateGrade(points: readonly Located[], index: number): number | null {
  const point = points[index];
  if (!point || (point.altitude === null && point.distance === null)) return null;
  const around = points.slice(Math.max(0, index - GRADE_REACH), index + GRADE_REACH + 1);
  const gradients = around.slice(1).map((to, step) => getGrade(around[step]!, to));
  return gradients.length > 0 ? (100 * sum(gradients)) / gradients.length : null;
}

function getGrade(from: Located, to: Located): number {
  const run = (to.distance ?? 0) - (from.distance ?? 0);
  const gradient = run > 0 ? ((to.altitude ?? 0) - (from.altitude ?? 0)) / run : 0;
  return Math.abs(gradient) < MAX_ALLOWABLE_GRADE ? gradient : 0;
}

/*
 * Turns recorded readings and a course, which may be empty, into the SVG text of a chart. Both
 * exported functions take their coordinates from `chartLines`, wrap them in elements and hand
 * these to `picture`. Shapes are painted in the order of the array, so the readings lie on top of
 * the course.
 */
import type { CoursePoint } from '../workout-file/WorkoutFile';
import {
  type ChartPoint,
  generateActivityLines,
  generateCourseDataLinepoints,
  generateWorkoutRecordLines,
  workoutDuration,
} from './chartLines';
import { element, picture, type PictureSize } from './svgText';

export const chartColors = {
  course: '#27A9E0',
  ftp: '#FFFFFF',
  heartRate: '#ff0000',
  targetPower: '#90ee90',
  power: '#ffff4d',
  speed: '#26E3D2',
} as const;

export interface ChartData {
  readonly sparseCourseData: readonly CoursePoint[];
  readonly workoutData: readonly ChartPoint[];
}

/** What was ridden, over the course that was planned. A ride without a course fills the width by itself. */
export function generateSvg({ sparseCourseData, workoutData }: ChartData, ftp: number, size: PictureSize): string {
  const { width, height } = size;
  // An empty course lasts 0 seconds, so `||` falls back to the ride. Otherwise the course sets the
  // scale: with 200 seconds on 100 pixels, tick 1 lies at x 0.5.
  const durationSeconds = workoutDuration(sparseCourseData) || lastTick(workoutData);
  const lines = generateWorkoutRecordLines({ workoutData, width, height, ftp, durationSeconds });
  const { outline, profile } = course(sparseCourseData, size);
  // The profile follows the FTP line and so covers it wherever the course is above the FTP.
  return picture(size, 'none', [
    outline,
    element('path', { d: `M0,${height / 2} L${width},${height / 2}`, stroke: chartColors.ftp }),
    profile,
    ...(['heartRate', 'targetPower', 'power'] as const).map((name) => line(chartColors[name], lines[name])),
  ]);
}

export function generateActivitySvg({ sparseCourseData, workoutData }: ChartData, size: PictureSize): string {
  const { width, height } = size;
  // These lines hold only L commands, so each path below gets an M that starts it at the bottom
  // left. Without readings just that move is left, which draws nothing.
  const lines = generateActivityLines({ workoutData, width, height, durationSeconds: lastTick(workoutData) });
  const { outline, profile } = course(sparseCourseData, size);
  return picture(size, 'none', [
    outline,
    profile,
    ...(['heartRate', 'power', 'speed'] as const).map((name) => line(chartColors[name], `M0 ${height} ${lines[name]}`)),
  ]);
}

const lastTick = (points: readonly ChartPoint[]) => points.at(-1)?.ticks ?? 0;

function course(points: readonly CoursePoint[], { width, height }: PictureSize) {
  const linePoints = generateCourseDataLinepoints(width, height, points);
  // The two bottom corners close the area under the line. Without a course they are the only
  // points and enclose nothing.
  return {
    outline: element('polyline', { stroke: chartColors.course, 'stroke-linejoin': 'bevel', points: linePoints }),
    profile: element('polygon', { fill: chartColors.course, points: `${width},${height} 0,${height} ${linePoints}` }),
  };
}

function line(stroke: string, d: string): string {
  // `paintDrawing` looks for the width under this spelling first. The style keeps an SVG viewer
  // from filling the path, as it would by default.
  return element('path', { stroke, strokeWidth: '3px', style: 'fill-opacity:0', 'stroke-linejoin': 'bevel', d });
}

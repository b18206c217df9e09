/*
 * Turns a cursor position on a ride's chart into labelled texts, in the member's units. The time
 * selects a recorded point and, independently of it, the target of the planned course. Speed,
 * elevation, grade and distance are added only for outside rides.
 */
import { tStr } from '@app/core/translation/tStr';
import { writeNumber } from '@app/core/translation/writeNumber';
import { formatClock } from '@app/core/units/clockTexts';
import {
  kilometersPerMeter,
  kilometersToMiles,
  metersToFeet,
  millisecondsToSeconds,
} from '@app/core/units/conversions';
import { falsyDashes } from '@app/core/units/Format';
import type { CyclingData } from '@app/formats/ride-file/CyclingData';
import { calculateGrade, indexAtSecond } from '@app/formats/ride-file/pointReadings';
import { type Reading, writtenGrade } from '@app/widgets/charts/ReadingsCursor';
import { findFtpPercentAtTime } from '@app/widgets/workout-details/courseReadings';

/** The rows of the tooltip at a time of the ride, in milliseconds. */
export function rideReadingsAt(
  time: number,
  { workoutData, sparseCourseData }: Pick<CyclingData, 'workoutData' | 'sparseCourseData'>,
  { isOutside, isMetric }: { readonly isOutside: boolean; readonly isMetric: boolean },
): Reading[] {
  // There may be no point at this index, for example after the end of a ride that was cut short,
  // so each reading below has a fallback.
  const index = indexAtSecond(workoutData, Math.round(millisecondsToSeconds(time)));
  const point = workoutData[index];
  // Looked up by time and not through the point, so the target outlasts the recording.
  const target = Math.round(findFtpPercentAtTime(sparseCourseData, time));
  const power = Math.round(point?.power ?? 0);
  const kph = point?.speed ?? 0;
  const altitude = point?.altitude ?? 0;
  const km = (point?.distance ?? 0) * kilometersPerMeter;
  // Stays undefined without a point, so that dashes appear and not a grade of 0.
  const grade = point && writtenGrade(calculateGrade(workoutData, index) ?? 0);
  // A row that does not apply becomes false, and the filter at the end removes it while keeping
  // the order.
  return [
    { label: tStr('Time'), value: formatClock(time, 'hh:mm:ss') },
    target > 0 && { label: tStr('Target'), value: `${target}%` },
    { label: tStr('Power'), value: point?.targetPower ? `${power}/${Math.round(point.targetPower)}` : String(power) },
    isOutside && {
      label: tStr('Speed'),
      value: isMetric ? `${writeNumber(kph)} ${tStr('kph')}` : `${writeNumber(kilometersToMiles(kph))} ${tStr('mph')}`,
    },
    { label: tStr('HR'), value: String(falsyDashes(point?.heartRate)) },
    { label: tStr('Cadence'), value: String(point?.cadence ?? 0) },
    isOutside && {
      label: tStr('Elevation'),
      value: isMetric ? `${writeNumber(altitude)} m` : `${writeNumber(metersToFeet(altitude))} ft`,
    },
    isOutside && { label: tStr('Grade'), value: falsyDashes(grade) },
    isOutside && {
      label: tStr('Distance'),
      value: isMetric ? `${writeNumber(km, 2)} km` : `${writeNumber(kilometersToMiles(km), 2)} mi`,
    },
  ].filter((reading) => reading !== false);
}

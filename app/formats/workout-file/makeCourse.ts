/*
 * Gathers the data for a course reader, either from a workout file alone or from a workout file
 * and the course saved with a ride. In the second case points and intervals come from the ride,
 * while trainer modes and texts still carry the times of the workout file and are shifted by each
 * extension that concerns them.
 */
import { RAMP_TEST_ID } from '@app/core/training/workoutIds';
import { foldInFakes } from './courseIntervals';
import type { CourseReader } from './CourseReader';
import {
  type ExtendInterval,
  regenerateTrainerModesForExtension,
  regenerateWorkoutTextForExtension,
} from './extensions';
import { makeCourseReaderFromData } from './makeCourseReaderFromData';
import type { CourseInterval, CoursePoint, ParsedWorkoutFile, WorkoutText } from './WorkoutFile';

/** In the order of the workout file. */
type Translations = readonly { readonly text: string }[];

/** The course that a ride file holds; its points and intervals include the extensions. */
export interface RiddenCourse {
  readonly sparseCourseData: readonly CoursePoint[];
  readonly courseIntervalData: readonly CourseInterval[];
  /**
   * Applied one after another in this order, so each start refers to the course as the earlier
   * ones left it.
   */
  readonly extendIntervals: readonly ExtendInterval[];
}

/** The course of a new ride. */
export function makeCourseFromWorkoutFile(
  file: ParsedWorkoutFile,
  workoutId: number,
  ftp: number,
  translations?: Translations,
): CourseReader {
  return makeCourseReaderFromData({
    sparsePoints: file.sparsePoints,
    intervals: foldInFakes(file.realIntervals, file.sparsePoints),
    trainerModes: file.trainerModes,
    workoutTexts: translate(file.workoutTexts, translations),
    isRampTest: workoutId === RAMP_TEST_ID,
    intensity: 100,
    basedOnFtp: ftp,
    workoutId,
  });
}

/** The course of a ride that is resumed or repaired. */
export function makeCourseFromRideFile(
  file: ParsedWorkoutFile,
  workoutId: number,
  ride: RiddenCourse,
  ftp: number,
  translations?: Translations,
): CourseReader {
  const course = {
    sparsePoints: ride.sparseCourseData,
    intervals: ride.courseIntervalData,
    trainerModes: ride.extendIntervals.reduce(regenerateTrainerModesForExtension, file.trainerModes),
    workoutTexts: file.workoutTexts,
    isRampTest: workoutId === RAMP_TEST_ID,
    intensity: 100,
    basedOnFtp: ftp,
    workoutId,
  };
  // A longer cool-down left its texts where they were.
  const { isInExtendableCooldownInterval } = makeCourseReaderFromData(course);
  // The shift ignores `applied`, which speaks of points and intervals only. In a ramp test the
  // filter drops nothing, as this course has no cool-down yet.
  const texts = ride.extendIntervals
    .filter(({ start }) => !isInExtendableCooldownInterval(start))
    .reduce(regenerateWorkoutTextForExtension, file.workoutTexts);
  return makeCourseReaderFromData({ ...course, workoutTexts: translate(texts, translations) });
}

function translate(texts: readonly WorkoutText[], translations: Translations = []): readonly WorkoutText[] {
  // Matching is by position, so the steps before this must keep the order and number of texts. A
  // text without a translation keeps its own words.
  return texts.map((text, index) => ({ ...text, text: translations[index]?.text ?? text.text }));
}

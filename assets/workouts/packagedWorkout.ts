import { durationOf, fromMilliseconds } from '@app/core/dates/DateTime';
import { ClientSupportLevel, type ProgressionId } from '@app/core/enumerations';
import { sum } from '@app/core/tools/numbers';
import { calculateTss } from '@app/core/training/trainingStress';
import { RAMP_TEST_ID } from '@app/core/training/workoutIds';
import type { RowOf } from '@app/data/tables/DatabaseTable';
import type { workoutTable } from '@app/data/tables/workoutTables';
import { isWorkoutInterval } from '@app/formats/workout-file/courseIntervals';
import { getFilterIntervalData } from '@app/formats/workout-file/intervalLengths';
import {
  type CourseInterval,
  type CoursePoint,
  isFreeRide,
  type WorkoutText,
} from '@app/formats/workout-file/WorkoutFile';
import { writeWorkoutFile } from '@app/formats/workout-file/writeWorkoutFile';
import type { Course, TimedText } from './composeCourse';
import { intensityFactorOf, levelsOf, targetsOf } from './rateCourse';
import { type OutsideVersion, type Workout, WorkoutType } from './readCatalogue';

export type WorkoutRow = RowOf<typeof workoutTable>;

export interface PackagedWorkout {
  readonly row: WorkoutRow;
  /** The level in every zone that the workout trains. */
  readonly levels: ReadonlyMap<ProgressionId, number>;
  /** The text of the workout file. Nobody plays an outside version, so it has none. */
  readonly file: string | null;
  readonly comesInstalled: boolean;
}

/** The member who stands for the catalogue itself. */
export const CATALOGUE = 1;
/** When the catalogue was last changed. Rows of the web service that are newer replace the packaged ones. */
export const CATALOGUE_UPDATED = fromMilliseconds(Date.UTC(2026, 11, 29, 14, 0));

/** How riders get home, in percent of FTP. */
const EASY_PACE = 60;
const RECOVERY_PACE = 45;

/** The workout as it is packaged, then its outside version, if it has one. */
export function packageWorkout(workout: Workout, profileId: number): PackagedWorkout[] {
  const { course, type, comesInstalled } = workout;
  const targets = targetsOf(course.points);
  const levels = levelsOf(targets);
  const level = levels.get(workout.zone) ?? 1;
  // Whatever picks workouts or counts them as training goes by their zone.
  const isRated = type !== WorkoutType.Test && !isFreeRide(course.points);
  const intervals = [wholeWorkout(course), ...course.intervals];
  const row: WorkoutRow = {
    id: workout.id,
    name: workout.name,
    type,
    profileId,
    progressionId: isRated ? workout.zone : null,
    rungmark: isRated ? level : null,
    description: paragraphs(workout.remark, workout.about),
    alternateDescription: null,
    goals: paragraphs(workout.goals),
    ftpMultiplier: workout.ftpMultiplier,
    clientSupportLevel: workout.id === RAMP_TEST_ID ? ClientSupportLevel.RampTest : ClientSupportLevel.Default,
    ...figuresOf(targets),
    coursePoints: pointsText(course.points),
    intervals: intervals.map(({ start, end, name }) => ({ start, end, name })),
    // The interval that spans the whole workout is left out. With it, every workout would count as one of long
    // intervals.
    ...getFilterIntervalData(intervals.filter((interval) => !isWorkoutInterval(interval))),
    hasText: course.texts.length > 0,
    outsideEquivalentId: workout.outside?.id ?? null,
    externalProviderType: null,
    externalWorkoutId: null,
    creatorId: CATALOGUE,
    isActive: true,
    created: CATALOGUE_UPDATED,
    updated: CATALOGUE_UPDATED,
  };
  const packaged = {
    row,
    levels: isRated ? new Map([...levels, [workout.zone, level]]) : new Map(),
    file: fileOf(workout, intervals),
    comesInstalled,
  };
  return workout.outside ? [packaged, packageOutside(workout.outside, packaged, course)] : [packaged];
}

function packageOutside(
  outside: OutsideVersion,
  inside: PackagedWorkout,
  { duration, points }: Course,
): PackagedWorkout {
  const ftpPercent = inside.row.type === Number(WorkoutType.Recovery) ? RECOVERY_PACE : EASY_PACE;
  const wayHome =
    outside.duration > duration ? [duration, outside.duration].map((seconds) => ({ seconds, ftpPercent })) : [];
  const outsidePoints = [...points, ...wayHome];
  const row: WorkoutRow = {
    ...inside.row,
    id: outside.id,
    name: `${inside.row.name} Outside`,
    type: WorkoutType.Outside,
    clientSupportLevel: ClientSupportLevel.Outside,
    description: paragraphs(outside.byPower),
    alternateDescription: paragraphs(outside.byFeel),
    ...figuresOf(targetsOf(outsidePoints)),
    coursePoints: pointsText(outsidePoints),
    hasText: false,
    outsideEquivalentId: null,
  };
  return { ...inside, row, file: null, comesInstalled: false };
}

function figuresOf(targets: readonly number[]) {
  const intensityFactor = Math.round(intensityFactorOf(targets) * 1000) / 1000;
  const work = sum(targets);
  return {
    duration: durationOf(targets.length * 1000),
    intensityFactor,
    tss: Math.round(calculateTss(intensityFactor, targets.length)),
    // Readers multiply it by the rider's FTP, divide by 100, and show the result as kilojoules.
    averageFtpPercent: Math.round(work / 100) / 10,
  };
}

const wholeWorkout = ({ duration }: Course): CourseInterval => ({
  start: 0,
  end: duration,
  name: 'Workout',
  isFake: false,
  isTest: false,
});

const pointsText = (points: readonly CoursePoint[]) =>
  points.map(({ seconds, ftpPercent }) => `${seconds},${ftpPercent}`).join(';');

const paragraphs = (...texts: string[]) => texts.map((text) => `<p>${text}</p>`).join('');

function fileOf({ id, course }: Workout, intervals: readonly CourseInterval[]): string {
  const cooldownTextStart = id === RAMP_TEST_ID ? course.points.at(-2)!.seconds : null;
  return writeWorkoutFile({
    sparsePoints: course.points,
    realIntervals: intervals,
    trainerModes: course.trainerModes,
    workoutTexts: course.texts.map((text) => displayed(text, cooldownTextStart)),
    cooldownTextStart,
  });
}

const READING_SPEED = 10;
const SHORTEST_DISPLAY = 8;

/** Seconds that a rider who is working hard needs to read a text. */
export const displayTimeOf = (text: string) => Math.max(SHORTEST_DISPLAY, Math.ceil(text.length / READING_SPEED));

function displayed({ start, text }: TimedText, cooldownTextStart: number | null): WorkoutText {
  const isOfCooldown = cooldownTextStart !== null && start >= cooldownTextStart;
  return {
    startTicks: start,
    durationTicks: displayTimeOf(text),
    text,
    rampTestCooldownOffset: isOfCooldown ? start - cooldownTextStart : null,
  };
}

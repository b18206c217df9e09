import type { TrainerMode } from '@app/core/enumerations';

// Times are whole seconds from the start of the workout.

/** A corner of the target line. After the first, points come in pairs: where a segment ends and where the next begins. */
export interface CoursePoint {
  readonly seconds: number;
  readonly ftpPercent: number;
}

/** There is no target at all, and the rider just rides. */
export const isFreeRide = (points: readonly CoursePoint[]): boolean =>
  points.every(({ ftpPercent }) => ftpPercent === 0);

export interface CourseInterval {
  readonly start: number;
  readonly end: number;
  readonly name: string;
  /** Fills time that no interval of the workout covers. */
  readonly isFake: boolean;
  readonly isTest: boolean;
}

/** Exactly one of the two kinds of data is set. */
export interface TrainerModeTransition {
  readonly tick: number;
  readonly type: TrainerMode;
  readonly ergModeData: { readonly power: number } | null;
  readonly standardModeData: { readonly level: number } | null;
}

export interface WorkoutText {
  readonly startTicks: number;
  readonly durationTicks: number;
  readonly text: string;
  /** Only for a text in the cool-down of a ramp test: the seconds from the start of the cool-down. */
  readonly rampTestCooldownOffset: number | null;
}

export interface ParsedWorkoutFile {
  readonly sparsePoints: readonly CoursePoint[];
  readonly realIntervals: readonly CourseInterval[];
  readonly trainerModes: readonly TrainerModeTransition[];
  readonly workoutTexts: readonly WorkoutText[];
  readonly cooldownTextStart: number | null;
}

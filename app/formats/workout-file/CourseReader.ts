import type { CourseInterval, CoursePoint, TrainerModeTransition, WorkoutText } from './WorkoutFile';

/** The cool-down after a ramp test. It is made when the test ends. */
export interface RampTestCooldown {
  readonly cooldownFtp: number;
  readonly sparsePoints: readonly CoursePoint[];
  readonly interval: CourseInterval;
}

export interface CourseData {
  readonly sparsePoints: readonly CoursePoint[];
  /** With fillers and the interval of the whole workout. */
  readonly intervals: readonly CourseInterval[];
  /** Watts that 100 percent stands for. */
  readonly basedOnFtp: number;
  readonly trainerModes: readonly TrainerModeTransition[];
  readonly isRampTest: boolean;
  readonly rampTestCooldown?: RampTestCooldown;
  readonly workoutId: number;
  readonly workoutTexts: readonly WorkoutText[];
  /** Percent; 100 unless the rider changed it. */
  readonly intensity: number;
}

/** The target just before a second and from it on. They differ at a step only. */
export interface TargetPowerSample {
  readonly leftWatts: number | null;
  readonly rightWatts: number | null;
  readonly leftPercent: number | null;
  readonly rightPercent: number | null;
}

/** A workout as it is ridden. It never changes: a change of course makes a new one. */
export interface CourseReader extends CourseData {
  readonly isFreeRide: boolean;
  /** Undefined while the end of the ride is unknown. */
  readonly lastTick: number | undefined;
  readonly lastTickToDisplay: number;
  targetPowerAtTickUnrounded(tick: number, points?: readonly CoursePoint[]): TargetPowerSample;
  workoutTextAtTick(tick: number): string | null;
  trainerModeTransitionAtTick(tick: number): TrainerModeTransition | null;
  isInExtendableWarmupInterval(tick: number): boolean;
  isInExtendableCooldownInterval(tick: number): boolean;
}

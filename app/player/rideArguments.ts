import type { CyclingData } from '@app/formats/ride-file/CyclingData';
import type { CourseReader } from '@app/formats/workout-file/CourseReader';

export interface GroupSessionInfo {
  readonly id: string;
}

export interface MockRideOptions {
  /** The simulated power is the target times this number. */
  readonly multiplier: number;
}

/** Asks for a new ride. */
export interface WorkoutArgs {
  readonly workoutId: number;
  readonly basedOnFtp: number;
  readonly plannedActivityIdToAssociate?: string | null;
  readonly groupSessionInfo?: GroupSessionInfo;
  /** Ignored unless the member is an administrator. */
  readonly shouldMockRide?: MockRideOptions;
}

/** Asks to resume a ride. */
export interface WorkoutRecordArgs {
  readonly workoutRecordId: string;
}

export type RideArgs = WorkoutArgs | WorkoutRecordArgs;

export function isWorkoutArgs(args: RideArgs): args is WorkoutArgs {
  return !('workoutRecordId' in args && args.workoutRecordId);
}

/** The member as they were when the ride was loaded. */
export interface MemberSnapshot {
  readonly id: number;
  readonly ftp: number;
  readonly username: string;
}

export interface WorkoutInfo {
  readonly workoutId: number;
  /** 0 when the workout has none. */
  readonly ftpMultiplier: number;
  readonly name: string;
  readonly isRampTest: boolean;
  readonly isTest: boolean;
}

/** A ride that is ready to be played. */
export interface RideInitResult {
  readonly guid: string;
  readonly course: CourseReader;
  readonly workout: WorkoutInfo;
  readonly plannedActivityIdToAssociate?: string | null;
  readonly groupSessionInfo?: GroupSessionInfo;
  /** Only a resumed ride has this and the two FTPs. */
  readonly previouslyRecordedData?: CyclingData;
  readonly ftp?: number;
  readonly originalFtp?: number;
  /** The rider has saved the ride before. Discarding it then takes back only what was added since it was resumed. */
  readonly hasSavedPart?: boolean;
}

/*
 * Produces the starting state of a ride from the database and the files on the device. New and
 * resumed rides take separate paths, but both look up the workout, parse its file and end in the
 * same result type. A resumed ride also claims its record first, checks it, reads the recorded
 * data and gives the claim back if anything fails after the record was found. The result leaves
 * out the recorded data and both FTP values for a new ride, which is how later code can tell the
 * two apart.
 */
import { inject } from '@app/core/container/inject';
import { RAMP_TEST_ID } from '@app/core/training/workoutIds';
import { FileSystem } from '@app/data/files/FileSystem';
import { WorkoutRecordRepository } from '@app/data/repositories/WorkoutRecordRepository';
import { WorkoutRepository } from '@app/data/repositories/WorkoutRepository';
import type { DbWorkoutRecord } from '@app/data/tables/activityTables';
import { relativeRideFilePath } from '@app/domain/rides/rideFilePaths';
import { readRideFile } from '@app/domain/rides/RideFileRewriter';
import type { Workout } from '@app/domain/workouts/Workout';
import { IWorkoutServiceType } from '@app/domain/workouts/WorkoutService';
import { splitLines } from '@app/formats/textFields';
import { isWorkoutInterval } from '@app/formats/workout-file/courseIntervals';
import { makeCourseFromRideFile, makeCourseFromWorkoutFile } from '@app/formats/workout-file/makeCourse';
import { parseWorkoutFile } from '@app/formats/workout-file/parseWorkoutFile';
import type { ParsedWorkoutFile } from '@app/formats/workout-file/WorkoutFile';
import { atIntensity, lastIntensity } from './course/intensity';
import { EarlierPart } from './recording/EarlierPart';
import { isWorkoutArgs, type RideArgs, type RideInitResult, type WorkoutArgs, type WorkoutInfo } from './rideArguments';

/** Loads and checks what a new or a resumed ride needs. */
export class RideInitialiser {
  static readonly singleton = true;

  constructor(
    private readonly workoutService = inject(IWorkoutServiceType),
    private readonly workoutRepository = inject(WorkoutRepository),
    private readonly recordRepository = inject(WorkoutRecordRepository),
    private readonly fileSystem = inject(FileSystem),
    private readonly earlierPart = inject(EarlierPart),
  ) {}

  /** A resumed ride's record stays marked as in use until its player has ended. */
  initFromWorkoutOrRideAndAcquireDatabaseRecord(args: RideArgs, memberId: number): Promise<RideInitResult> {
    // The id is put in lower case here, so the record lookup, the file path and the resulting guid
    // share one spelling.
    return isWorkoutArgs(args) ? this.newRide(args) : this.resumedRide(args.workoutRecordId.toLowerCase(), memberId);
  }

  /** Gives the ride file of a record, and the course with the changes that the rider has made to it. */
  async readRide({ id, originalFtp }: DbWorkoutRecord, workout: Workout) {
    const workoutFile = await this.readWorkoutFile(workout.id);
    const data = await readRideFile(this.fileSystem, relativeRideFilePath(id));
    const texts = await translatedTexts(workout);
    // The course needs both files, and it is built with the record's original FTP, not with its
    // current one.
    return { data, course: makeCourseFromRideFile(workoutFile, workout.id, data, originalFtp, texts) };
  }

  /**
   * Marks no record as in use, unlike the path for a resumed ride. The guid is new, and no FTP is
   * returned, so the calculations fall back to the member's own.
   */
  private async newRide(args: WorkoutArgs): Promise<RideInitResult> {
    const workout = await this.getWorkout(args.workoutId);
    const workoutFile = await this.readWorkoutFile(workout.id);
    return {
      guid: crypto.randomUUID(),
      course: makeCourseFromWorkoutFile(workoutFile, workout.id, args.basedOnFtp, await translatedTexts(workout)),
      workout: toWorkoutInfo(workout),
      plannedActivityIdToAssociate: args.plannedActivityIdToAssociate,
      groupSessionInfo: args.groupSessionInfo,
    };
  }

  /** The record is marked before it is read, so that a synchronisation leaves its file alone from then on. */
  private async resumedRide(guid: string, memberId: number): Promise<RideInitResult> {
    await this.recordRepository.markInUse(guid);
    // Read only after the mark is set, so the checks below see the record as it stands once it is
    // claimed.
    const record = await this.recordRepository.find(guid);
    if (!record) throw new Error(`WorkoutRecord does not exist ${guid}`);
    try {
      // A workout id of 0 is refused just like a missing one.
      if (!record.workoutId) throw new Error(`WorkoutRecord has no workoutId ${guid}`);
      if (record.isOutside) throw new Error(`WorkoutRecord is an outside ride ${guid}`);
      // The id in the message is that of the member who asks, not that of the record's owner.
      if (record.memberId !== memberId)
        throw new Error(`WorkoutRecord belongs to a different member ${memberId} ${guid}`);
      if (record.isDeleted) throw new Error(`WorkoutRecord is deleted ${guid}`);
      const workout = await this.getWorkout(record.workoutId);
      // Compares the same id that sets `isRampTest` below, so that flag is false in the result of
      // each resumed ride.
      if (workout.id === RAMP_TEST_ID) throw new Error("Can't resume ramp tests.");
      const { data, course } = await this.readRide(record, workout);
      // The intensity is worked out from the recorded points and applied to the course before
      // anyone else gets it, so the ride goes on at the level where it was left.
      return {
        guid,
        course: atIntensity(course, lastIntensity(course, data.workoutData)),
        workout: toWorkoutInfo(workout),
        previouslyRecordedData: data,
        ftp: record.ftp,
        originalFtp: record.originalFtp,
        hasSavedPart: this.earlierPart.isSaved(guid),
      };
    } catch (error) {
      // Success keeps the mark. On failure it is awaited before the error is passed on, so the
      // record is free again by the time the caller learns of it.
      await this.recordRepository.markNotInUse(guid);
      throw error;
    }
  }

  /**
   * Turns a missing workout into an error, so callers need no check of their own.
   */
  private async getWorkout(workoutId: number): Promise<Workout> {
    const workout = await this.workoutService.get(workoutId);
    if (!workout) throw new Error(`Workout is not in the database. WorkoutID ${workoutId}`);
    return workout;
  }

  /**
   * New and resumed rides both read the workout through here, so neither can miss the added
   * interval.
   */
  private async readWorkoutFile(workoutId: number): Promise<ParsedWorkoutFile> {
    return withWholeWorkout(parseWorkoutFile(splitLines(await this.workoutRepository.readData(workoutId))));
  }
}

/** Adds the interval that spans the workout if the file lacks it. Without it, the figures of a ride cannot be saved. */
function withWholeWorkout(file: ParsedWorkoutFile): ParsedWorkoutFile {
  // A file that has the interval is returned as the same object.
  if (file.realIntervals.some(isWorkoutInterval)) return file;
  // Takes the last point as the end, which relies on the points being in order of time. A last
  // point at 3600 gives an interval from 0 to 3600; a file without points gives one from 0 to 0.
  const end = file.sparsePoints.at(-1)?.seconds ?? 0;
  // Builds a new object with the interval in first place, and leaves the parsed file unchanged.
  return {
    ...file,
    realIntervals: [{ name: 'Workout', start: 0, end, isFake: false, isTest: false }, ...file.realIntervals],
  };
}

/**
 * Renames the field to the spelling that the course makers take, and drops the others.
 */
async function translatedTexts(workout: Workout) {
  return (await workout.loadTextData()).map(({ Text }) => ({ text: Text }));
}

/**
 * A missing multiplier becomes 0 and a missing name an empty text, so readers of the result never
 * meet null in these two.
 */
function toWorkoutInfo({ id, ftpMultiplier, name, isTest }: Workout): WorkoutInfo {
  return {
    workoutId: id,
    ftpMultiplier: ftpMultiplier ?? 0,
    name: name ?? '',
    isRampTest: id === RAMP_TEST_ID,
    isTest,
  };
}

import { inject } from '@app/core/container/inject';
import { durationOf } from '@app/core/dates/DateTime';
import type { ClientSupportLevel } from '@app/core/enumerations';
import { LoggerFactory } from '@app/core/logging/LoggerFactory';
import { FileSystem } from '@app/data/files/FileSystem';
import type { DbWorkoutRecord } from '@app/data/tables/activityTables';
import { computeWorkoutDistanceFromSpeed, type CyclingData } from '@app/formats/ride-file/CyclingData';
import { parseRideFile } from '@app/formats/ride-file/parseRideFile';
import { summarizeRide } from '@app/formats/ride-file/rideAnalysis';
import { asLines } from '@app/formats/ride-file/serializeRideFile';
import { splitLines } from '@app/formats/textFields';
import { isWorkoutInterval } from '@app/formats/workout-file/courseIntervals';
import type { CourseReader } from '@app/formats/workout-file/CourseReader';
import { relativeRideFilePath } from './rideFilePaths';

/** Turns the file that a ride appended to, second by second, into the file that is kept. */
export class RideFileRewriter {
  static readonly singleton = true;

  constructor(
    private readonly loggerFactory = inject(LoggerFactory),
    private readonly fileSystem = inject(FileSystem),
  ) {}

  /** Needs no backup: the file system replaces a file as a whole or not at all. Nothing may append meanwhile. */
  async rewriteRideFile(id: string, course: CourseReader, ftp: number): Promise<CyclingData> {
    const path = relativeRideFilePath(id);
    const logger = this.loggerFactory.makeTaggedLogger('rewriteRideFile');
    logger.logWithoutIndexing(`Rewriting ride file ${path}`);
    const recorded = await readRideFile(this.fileSystem, path);
    logger.logWithoutIndexing('Calculating interval summaries.', {
      rideGuid: id,
      usingFtp: ftp,
      workoutId: course.workoutId,
    });
    const data = summarizeRide(recorded, course, ftp);
    try {
      await this.fileSystem.write(path, asLines(data));
    } catch (error) {
      logger.logWithIndexing('Error rewriting ride file. Error', error);
      throw error;
    }
    return data;
  }
}

/** Reads the file of a ride that was recorded on this device. */
export async function readRideFile(files: Pick<FileSystem, 'read'>, path: string): Promise<CyclingData> {
  return parseRideFile(splitLines(withoutTornLine(await files.read(path))));
}

/** A line that was cut short must not be read: "2→12", cut from tick 1234, would rewind the ride to tick 12. */
function withoutTornLine(text: string): string {
  return text.slice(0, text.lastIndexOf('\n') + 1);
}

/** Fills in the figures of a finished ride, and marks it as ready for the upload. */
export function populateStats(
  record: DbWorkoutRecord,
  { intervalData, workoutData }: CyclingData,
  clientSupportLevel: ClientSupportLevel,
): void {
  const workout = intervalData.find(isWorkoutInterval);
  if (!workout) throw new Error('Workout interval is missing');
  const riddenPoints = workoutData.filter(({ targetPower }) => targetPower !== null).length;
  record.activeDuration = durationOf(1000 * Math.max(0, riddenPoints - 1));
  record.duration = durationOf(1000 * (workoutData.at(-1)?.ticks ?? 0));
  record.averagePower = workout.averagePower;
  record.kj = workout.kilojoules;
  record.normalizedPower = workout.normalizedPower;
  record.tss = workout.trainingStressScore;
  record.clientSupportLevel = clientSupportLevel;
  record.distance = computeWorkoutDistanceFromSpeed(workoutData);
  record.isStable = true;
  record.isSynchronized = false;
}

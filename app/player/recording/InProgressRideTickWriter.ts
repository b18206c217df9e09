import type { FileSystem } from '@app/data/files/FileSystem';
import { relativeRideFilePath, WorkoutRecordsDir } from '@app/domain/rides/rideFilePaths';
import type { SharedTickData } from '@app/domain/surveys/IWorkoutClassificationService';
import {
  type CyclingData,
  emptyDataPoint,
  recordPoint,
  type WorkoutDataPoint,
} from '@app/formats/ride-file/CyclingData';
import { asLines, serializeExtendInterval, serializeWorkoutData } from '@app/formats/ride-file/serializeRideFile';
import type { CourseReader } from '@app/formats/workout-file/CourseReader';
import type { ExtendInterval } from '@app/formats/workout-file/extensions';

/**
 * Holds a ride in memory and appends it to the ride file. A line is kept until it has been written, so a write that
 * fails loses nothing. The caller runs one file operation at a time.
 */
export class InProgressRideTickWriter {
  readonly tickData: SharedTickData;
  private readonly unwritten: string[] = [];
  private isFileCreated = false;

  constructor(
    private readonly rideId: string,
    private readonly previouslyRecordedData: CyclingData | undefined,
    private readonly fileSystem: FileSystem,
  ) {
    this.tickData = {
      mostRecentRealTick: null,
      workoutData: [...(previouslyRecordedData?.workoutData ?? [])],
      sparseCourseData: previouslyRecordedData?.sparseCourseData ?? [],
      extendIntervals: [...(previouslyRecordedData?.extendIntervals ?? [])],
    };
  }

  /** A jump forward is bridged by an empty point at each end of the gap. A jump back replaces what came after it. */
  appendWorkoutData(point: WorkoutDataPoint): void {
    const expected = (this.tickData.workoutData.at(-1)?.ticks ?? -1) + 1;
    if (point.ticks > expected) this.addPoint(emptyDataPoint(expected));
    if (point.ticks > expected + 1) this.addPoint(emptyDataPoint(point.ticks - 1));
    this.addPoint(point);
    this.tickData.mostRecentRealTick = point;
  }

  appendExtendInterval(record: ExtendInterval): void {
    this.tickData.extendIntervals.push(record);
    this.unwritten.push(serializeExtendInterval(record));
  }

  /** A resumed ride's file is written anew: a half-written last line would make the next line unreadable too. */
  async createFile({ sparsePoints, intervals }: CourseReader): Promise<void> {
    if (this.isFileCreated) return;
    const head = this.previouslyRecordedData ?? {
      sparseCourseData: sparsePoints,
      courseIntervalData: intervals,
      workoutData: [],
    };
    this.tickData.sparseCourseData = head.sparseCourseData;
    await this.fileSystem.mkdir(WorkoutRecordsDir);
    await this.fileSystem.write(relativeRideFilePath(this.rideId), asLines({ ...head, intervalData: [] }));
    this.isFileCreated = true;
  }

  async flush(): Promise<void> {
    const count = this.unwritten.length;
    if (count === 0) return;
    await this.fileSystem.append(relativeRideFilePath(this.rideId), `${this.unwritten.join('\n')}\n`);
    this.unwritten.splice(0, count);
  }

  /** Gives a resumed ride the file with which it was loaded. */
  async restoreFile(): Promise<void> {
    const earlier = this.previouslyRecordedData;
    if (earlier && this.isFileCreated) await this.fileSystem.write(relativeRideFilePath(this.rideId), asLines(earlier));
  }

  async deleteFile(): Promise<void> {
    const path = relativeRideFilePath(this.rideId);
    if (await this.fileSystem.exists(path)) await this.fileSystem.delete(path);
  }

  private addPoint(point: WorkoutDataPoint): void {
    recordPoint(this.tickData.workoutData, point);
    this.unwritten.push(serializeWorkoutData(point));
  }
}

import type { ITaggedLogger } from '@app/core/logging/TaggedLogger';
import type { PlayerStageType } from '@app/core/training/playerStage';
import type { CourseData, CourseReader } from '@app/formats/workout-file/CourseReader';
import {
  type ExtendInterval,
  regenerateCourseDataWithExtension,
  regenerateCourseIntervalDataWithExtension,
  regenerateTrainerModesForExtension,
  regenerateWorkoutTextForExtension,
} from '@app/formats/workout-file/extensions';
import { makeCourseReaderFromData } from '@app/formats/workout-file/makeCourseReaderFromData';
import type { CoursePoint } from '@app/formats/workout-file/WorkoutFile';
import { BehaviorSubject, type Observable, Subject } from 'rxjs';
import type { ExtendIntervalRequest, IntensityChangeRequest } from '../messages';
import { canExtendInterval, isRunningOrPaused } from './courseRules';
import { atIntensity } from './intensity';

type Stage = PlayerStageType | undefined;

/** The top of the endurance zone, in percent of FTP, at the intensity of 100 percent. */
const EASY = 75;

/** The course of one ride, which the rider changes while riding it. A request that does not fit the course is ignored. */
export abstract class DynamicCourse {
  readonly course$: Observable<CourseReader>;
  readonly didCommitExtendInterval$: Observable<ExtendInterval>;
  /** Undefined until the first tick is played. */
  protected latestTick: number | undefined;
  private readonly courses: BehaviorSubject<CourseReader>;
  private readonly commits = new Subject<ExtendInterval>();
  private readonly extendIntervalsNotUndone: ExtendInterval[] = [];

  constructor(
    course: CourseReader,
    protected readonly logger: ITaggedLogger,
  ) {
    this.course$ = this.courses = new BehaviorSubject(course);
    this.didCommitExtendInterval$ = this.commits;
  }

  get course(): CourseReader {
    return this.courses.value;
  }

  onPlayerWillTick(tick: number): void {
    this.latestTick = tick;
  }

  onIntensityChangeRequest(_request: IntensityChangeRequest): void {}

  /** Returns whether the course has a ramp test's cool-down now. */
  onCreateRampTestCooldown(_cooldownFtp: number): boolean {
    return false;
  }

  onExtendIntervalOrUndoRequested(request: ExtendIntervalRequest, stage: Stage): void {
    if (this.latestTick === undefined) return;
    if (request.undo) this.undoExtendInterval(request.requestedAtTick, this.latestTick, stage);
    else this.extendInterval(request, stage);
  }

  protected change(changes: Partial<CourseData>): void {
    this.courses.next(makeCourseReaderFromData({ ...this.course, ...changes }));
  }

  private extendInterval({ requestedAtTick: tick, duration, isWarmupExtendable }: ExtendIntervalRequest, stage: Stage) {
    if (!canExtendInterval(this.course, tick, stage, isWarmupExtendable)) {
      return this.logger.logWithIndexing("Can't extend interval.", { tick, stage: stage ?? null });
    }
    // At the first tick of a phase, the segment that ends there belongs to the previous phase and must not be extended.
    const isFirstTick = tick === 0 || !canExtendInterval(this.course, tick - 1, stage, isWarmupExtendable);
    const from = isFirstTick ? Math.min(tick + 1, this.course.lastTickToDisplay) : tick;
    const endOfSegment = this.findEndOfSegment(from);
    if (!endOfSegment) return this.logger.logWithIndexing('startOfNextInterval is undefined. This should not happen.');
    const extension = { start: endOfSegment.seconds, duration, undo: false, applied: false };
    this.extendIntervalsNotUndone.push(extension);
    this.commit([extension], tick);
  }

  /** Whoever asks for a longer warm-up wants easy minutes. So a hard step stays as it is, and the next easy one grows. */
  private findEndOfSegment(from: number) {
    const { sparsePoints, intensity, isInExtendableWarmupInterval, targetPowerAtTickUnrounded } = this.course;
    const ends = sparsePoints.filter(({ seconds }) => seconds >= from);
    const isEasyWarmup = ({ seconds }: CoursePoint) =>
      isInExtendableWarmupInterval(seconds - 1) &&
      (targetPowerAtTickUnrounded(seconds - 1).rightPercent ?? Infinity) <= (EASY * intensity) / 100;
    return ends.find(isEasyWarmup) ?? ends[0];
  }

  private undoExtendInterval(requestedAtTick: number, latestTick: number, stage: Stage) {
    if (!isRunningOrPaused(stage))
      return this.logger.logWithIndexing(`Can't extend interval in stage ${stage ?? null}`);
    const extension = this.extendIntervalsNotUndone.at(-1);
    if (!extension) return this.logger.logWithIndexing('No extend interval to undo');
    if (latestTick >= extension.start + extension.duration) {
      return this.logger.logWithIndexing("Can't undo extend interval after the interval has ended.");
    }
    // The part of the extension that was ridden already stays in the course, and takes its place among the extensions.
    const ridden =
      requestedAtTick > extension.start ? [{ ...extension, duration: requestedAtTick - extension.start }] : [];
    this.extendIntervalsNotUndone.splice(-1, 1, ...ridden);
    this.commit([{ ...extension, undo: true }, ...ridden], requestedAtTick);
  }

  private commit(records: readonly ExtendInterval[], requestedAtTick: number): void {
    const { sparsePoints, intervals, trainerModes, workoutTexts } = this.course;
    const changes = {
      sparsePoints: records.reduce(regenerateCourseDataWithExtension, sparsePoints),
      intervals: records.reduce(regenerateCourseIntervalDataWithExtension, intervals),
      trainerModes: records.reduce(regenerateTrainerModesForExtension, trainerModes),
      workoutTexts: this.course.isInExtendableCooldownInterval(requestedAtTick)
        ? workoutTexts
        : records.reduce(regenerateWorkoutTextForExtension, workoutTexts),
    };
    for (const record of records) this.commits.next(record);
    this.change(changes);
  }
}

export class DynamicRegularCourse extends DynamicCourse {
  override onIntensityChangeRequest({ value }: IntensityChangeRequest): void {
    this.change(atIntensity(this.course, value));
  }
}

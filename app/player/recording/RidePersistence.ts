import { INoticeServiceType } from '@app/api/INoticeService';
import { inject } from '@app/core/container/inject';
import { clockCorrection, presentTime } from '@app/core/dates/clock';
import { utcNow } from '@app/core/dates/DateTime';
import { ClientSupportLevel } from '@app/core/enumerations';
import { ITaggedLoggerType } from '@app/core/logging/TaggedLogger';
import { MessageBus } from '@app/core/messages/MessageBus';
import { MessageTypes } from '@app/core/messages/MessageTypes';
import { StorageType, TimerFactoryType } from '@app/core/system/platformTokens';
import { type PlayerStageState, WorkoutCompletionType } from '@app/core/training/playerStage';
import { tStr } from '@app/core/translation/tStr';
import { FileSystem } from '@app/data/files/FileSystem';
import { RideFileRewriter } from '@app/domain/rides/RideFileRewriter';
import { RidesUnderWay } from '@app/domain/rides/RidesUnderWay';
import { PlannedActivityMatch } from '@app/domain/scheduling/PlannedActivityMatch';
import type { SharedTickData } from '@app/domain/surveys/IWorkoutClassificationService';
import { type CyclingData, emptyDataPoint } from '@app/formats/ride-file/CyclingData';
import type { CourseReader } from '@app/formats/workout-file/CourseReader';
import type { ExtendInterval } from '@app/formats/workout-file/extensions';
import { isDiskFull } from '@platform/storage/isDiskFull';
import { runInAction } from 'mobx';
import { toRedIvePrecision } from '../course/courseRules';
import type { FtpPromptResponse } from '../messages';
import type { PlayerDeviceState } from '../PlayerDeviceState';
import type { MemberSnapshot, RideInitResult } from '../rideArguments';
import { EarlierPart } from './EarlierPart';
import { InProgressRideTickWriter } from './InProgressRideTickWriter';
import { PostRideSteps } from './PostRideSteps';
import { RideRecords, type RideStart } from './RideRecords';
import { WriteQueue, type WriteStep } from './WriteQueue';

const SYNC_AFTER_RELEASE_MS = 2000;

const presentStart = (): RideStart => ({ dateTime: utcNow(), correction: clockCorrection() });

export interface RecordedRide {
  readonly initResult: RideInitResult;
  readonly memberSnapshot: MemberSnapshot;
  readonly initialFtpForCalculations: number;
  readonly currentCourse: () => CourseReader;
}

export class RidePersistenceFactory {
  static readonly singleton = true;

  constructor(
    readonly storage = inject(StorageType),
    readonly fileSystem = inject(FileSystem),
    readonly rewriter = inject(RideFileRewriter),
    readonly records = inject(RideRecords),
    readonly plannedActivityMatch = inject(PlannedActivityMatch),
    readonly earlierPart = inject(EarlierPart),
    readonly postRideSteps = inject(PostRideSteps),
    readonly messageBus = inject(MessageBus),
    readonly notices = inject(INoticeServiceType),
    readonly ridesUnderWay = inject(RidesUnderWay),
    readonly timers = inject(TimerFactoryType),
    readonly logger = inject(ITaggedLoggerType, 'RidePersistence'),
  ) {}

  makeRidePersistence(ride: RecordedRide): RidePersistence {
    return new RidePersistence(ride, this);
  }
}

/**
 * Keeps one ride safe while it is ridden, and finishes it afterwards. No method waits for the disk or throws: the work
 * goes to a queue, which outlives the player.
 */
export class RidePersistence {
  private readonly guid: string;
  private readonly writer: InProgressRideTickWriter;
  private readonly queue: WriteQueue;
  private startedAt: RideStart | null = null;
  /** The course at the head of the file. Null while there is no file; a ramp test gets its file with its cool-down. */
  private courseInFile: CourseReader | null = null;
  private isRecordStored = false;
  /** A rewritten file marks its extensions as applied, and the reader then takes every later one as applied too. */
  private wasRewritten: boolean;
  private ending: 'completed' | 'abandoned' | null = null;
  private isPlayerGone = false;
  private powerSource: string | null = null;
  /** In milliseconds, that of the latest second. */
  private time: number;
  private ftpPromptResponse: FtpPromptResponse | null = null;
  private takeBackNotice: (() => void) | null = null;

  constructor(
    private readonly ride: RecordedRide,
    private readonly services: RidePersistenceFactory,
  ) {
    const { guid, previouslyRecordedData } = ride.initResult;
    this.guid = guid;
    this.time = previouslyRecordedData?.workoutData.findLast(({ time }) => time)?.time?.valueOf() ?? 0;
    this.writer = new InProgressRideTickWriter(guid, previouslyRecordedData, services.fileSystem);
    const events = {
      onEmpty: () => this.onAllWritten(),
      onKeepsFailing: (error: unknown) => {
        // Once the ride has ended, only a failure to save it concerns the rider, and that step tells them itself.
        if (!this.ending) this.tellRider(error);
      },
    };
    this.queue = new WriteQueue(() => this.catchUp(), events, services.timers, services.logger);
    this.wasRewritten = Boolean(previouslyRecordedData?.extendIntervals.length);
  }

  get tickData(): SharedTickData {
    return this.writer.tickData;
  }

  /** Resolves when everything so far has been written, or has failed and waits for another attempt. */
  get idle(): Promise<void> {
    return this.queue.idle;
  }

  onWorkoutStartedFirstTime(): void {
    this.startedAt = presentStart();
    runInAction(() => this.services.ridesUnderWay.unsaved.add(this.guid));
    const { course } = this.ride.initResult;
    if (course.isRampTest) {
      this.log('onWorkoutStartedFirstTime not starting ride file because ride is a ramp test');
    } else {
      this.courseInFile = course;
      this.queue.run();
    }
  }

  onTick(tick: number, { cadence, heartRate, instantaneousPower, speed, powerSource }: PlayerDeviceState): void {
    const target = toRedIvePrecision(this.ride.currentCourse().targetPowerAtTickUnrounded(tick));
    this.powerSource = powerSource ?? this.powerSource;
    // Of two copies that differ, the one that ends later is kept. So time never goes back, even if a clock was wrong. It
    // goes on by a second, because the ride file holds no shorter times.
    const now = presentTime();
    this.time = now > this.time ? now : this.time + 1000;
    this.writer.appendWorkoutData({
      ...emptyDataPoint(tick),
      cadence,
      heartRate,
      power: instantaneousPower,
      speed,
      targetPower: target.rightWatts,
      startTargetPower: target.leftWatts,
      time: new Date(this.time),
    });
    this.queue.run();
  }

  onExtendIntervalCommitted(record: ExtendInterval): void {
    this.writer.appendExtendInterval(record);
    if (this.wasRewritten) this.afterRewrite(async () => {});
    else this.queue.run();
  }

  onRampTestCooldownCreated(): void {
    this.log('Flushing ramp test workout datas to ride file.');
    this.afterRewrite(async () => {});
  }

  onUserRespondedToFtpPrompt({ accept, recommendedFtp }: FtpPromptResponse): void {
    this.ftpPromptResponse = { accept, recommendedFtp };
    if (!accept) return;
    this.log('onUserRespondedToFtpPrompt', this.ftpPromptResponse);
    const { records, postRideSteps } = this.services;
    // Every test but the ramp test yields its FTP only when the ride is complete.
    const isAfterCompletion = this.ending === 'completed';
    const save = async (data: CyclingData) => {
      const plainLevel = this.ride.initResult.course.isRampTest
        ? ClientSupportLevel.RampTest
        : ClientSupportLevel.Default;
      const record = await records.saveFigures(this.guid, data, levelOfExtended(data) ?? plainLevel, {
        ...this.summary(),
        postRideFtp: recommendedFtp,
        recommendedFtp,
        // A crash during the cool-down must still lead to a repair.
        isStable: isAfterCompletion,
      });
      if (isAfterCompletion) await postRideSteps.runAgainForNewFtp(record, data);
    };
    this.afterRewrite(save, recommendedFtp);
  }

  onWorkoutCompleted(stage: PlayerStageState): void {
    this.log(`onWorkoutCompleted stage ${JSON.stringify(stage)} guid ${this.guid}`);
    if (this.ending) return;
    this.ending = 'completed';
    const { records, postRideSteps, earlierPart, messageBus, storage } = this.services;
    const { initResult, initialFtpForCalculations: ftp, memberSnapshot } = this.ride;
    if (!this.startedAt && !initResult.previouslyRecordedData) {
      void messageBus.publish({ type: MessageTypes.WorkoutRecordProcessingComplete, workoutRecordId: this.guid });
      return;
    }
    const response = this.ftpPromptResponse;
    const endedEarly = stage.completionType === WorkoutCompletionType.UserRequested;
    const save = async (data: CyclingData) => {
      if (initResult.previouslyRecordedData) await earlierPart.onWholeSaved(this.guid);
      const supportLevel = (endedEarly ? levelOfExtended(data) : null) ?? ClientSupportLevel.Default;
      const record = await records.saveFigures(this.guid, data, supportLevel, {
        ...this.summary(),
        ...(response && { recommendedFtp: response.recommendedFtp }),
        postRideFtp: response?.accept ? response.recommendedFtp : ftp,
      });
      // The rider may close the application as soon as it says that the ride is saved.
      await storage.lookUpFiles();
      this.matchWithPlannedActivity();
      await postRideSteps.run(record, data, memberSnapshot, response?.accept ?? false);
    };
    this.afterRewrite(save, ftp, { isEssential: true, onHeldUp: (error) => this.tellRider(error) });
  }

  onPlayerDiscarded(): void {
    this.abandon(() => (this.ride.initResult.hasSavedPart ? this.takeBack() : this.delete()));
  }

  /** A ride that was ridden and neither saved nor discarded is finished at the next start. */
  onPlayerDisposed(): void {
    this.isPlayerGone = true;
    const isUntouched = !this.startedAt && !this.ending;
    if (isUntouched && this.ride.initResult.previouslyRecordedData) this.abandon(() => this.leaveAsItIs());
    else this.queue.run();
  }

  /** The synchronisation has passed the ride over while it was in use, so another one follows. */
  private abandon(release: () => Promise<void>): void {
    this.ending = 'abandoned';
    this.queue.clear();
    const { messageBus, timers } = this.services;
    const run = async () => {
      await release();
      timers.setTimeout('sync-after-release', SYNC_AFTER_RELEASE_MS, () => {
        void messageBus.publish({ type: MessageTypes.SyncExecuteFull });
      });
    };
    this.queue.add({ isEssential: true, run });
  }

  private async leaveAsItIs(): Promise<void> {
    await this.services.earlierPart.onAccepted(this.guid);
    await this.takeBack();
  }

  /** The record has not changed, since figures are stored only at the end of a ride. */
  private async takeBack(): Promise<void> {
    await this.writer.restoreFile();
    await this.services.records.release(this.guid);
  }

  private async delete(): Promise<void> {
    const { records, plannedActivityMatch } = this.services;
    // The record is marked first. If only its file were deleted, it would be a ride that cannot be repaired.
    await records.markForDeletion(this.guid);
    await this.writer.deleteFile().catch((error: unknown) => {
      this.log('Discard player -- error deleting ride file. Error', error);
    });
    plannedActivityMatch.unmatch(this.guid);
  }

  private onAllWritten(): void {
    this.takeBackNotice?.();
    this.takeBackNotice = null;
    if (this.ending !== null || this.isPlayerGone)
      runInAction(() => this.services.ridesUnderWay.unsaved.delete(this.guid));
  }

  /** Brings the file and the database up to what is in memory. */
  private async catchUp(): Promise<void> {
    if (!this.courseInFile || this.ending === 'abandoned') return;
    await this.writer.createFile(this.courseInFile);
    try {
      if (!this.isRecordStored) await this.storeRecord();
    } finally {
      await this.writer.flush();
    }
  }

  private async storeRecord(): Promise<void> {
    const { initResult, memberSnapshot } = this.ride;
    await this.services.records.findOrCreate(initResult, memberSnapshot.id, this.startedAt ?? presentStart());
    this.isRecordStored = true;
    this.matchWithPlannedActivity();
  }

  private matchWithPlannedActivity(): void {
    const { plannedActivityIdToAssociate: activityId } = this.ride.initResult;
    if (activityId) this.services.plannedActivityMatch.match(this.guid, activityId);
  }

  /** The course is read when the step runs: an undo may complete the ride while its new course is being published. */
  private afterRewrite(
    save: (data: CyclingData) => Promise<void>,
    ftp = this.ride.initialFtpForCalculations,
    options?: Omit<WriteStep, 'run'>,
  ): void {
    if (this.ending === 'abandoned') return;
    this.courseInFile ??= this.ride.currentCourse();
    this.wasRewritten = true;
    const run = async () =>
      save(await this.services.rewriter.rewriteRideFile(this.guid, this.ride.currentCourse(), ftp));
    this.queue.add({ run, ...options });
  }

  /** A resumed ride that gets no further reading keeps the power source that it had. */
  private summary() {
    return { ftp: this.ride.initialFtpForCalculations, ...(this.powerSource && { powerSource: this.powerSource }) };
  }

  private tellRider(error: unknown): void {
    this.takeBackNotice?.();
    this.takeBackNotice = this.services.notices.show({
      title: tStr('Your ride is not saved yet'),
      message: isDiskFull(error)
        ? tStr('This device is out of space. Keep Velantor open and free some space, and your ride will be saved.')
        : tStr('Something went wrong while saving. Keep Velantor open while it tries again.'),
      primaryLabel: tStr('OK'),
      isPatient: true,
    });
  }

  private log(...values: unknown[]): void {
    this.services.logger.logWithoutIndexing(...values);
  }
}

function levelOfExtended({ extendIntervals }: CyclingData): ClientSupportLevel | null {
  return extendIntervals.length > 0 ? ClientSupportLevel.ExtendIntervalsAdded : null;
}

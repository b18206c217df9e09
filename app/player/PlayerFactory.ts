/*
 * Turns the arguments of a ride into a running set of objects in two steps. The asynchronous step
 * checks who is signed in, brings a resumed ride up to date and lets the initialiser load it; its
 * result is the only input of the second, synchronous step, which wires the player. The parts
 * built there share one dynamic course, one ride object and the tick data of the persistence. A
 * refresh that fails uses the same wait for the synchronisation to stop that is also open to
 * callers.
 */
import { inject } from '@app/core/container/inject';
import { LoggerFactory } from '@app/core/logging/LoggerFactory';
import { ITaggedLoggerType } from '@app/core/logging/TaggedLogger';
import { MessageBus } from '@app/core/messages/MessageBus';
import { GetNow, TimerFactoryType } from '@app/core/system/platformTokens';
import { MemberService } from '@app/domain/member/MemberService';
import { SIMULATING_ROLES } from '@app/domain/member/Roles';
import { IWorkoutClassificationServiceType } from '@app/domain/surveys/WorkoutClassificationService';
import { ISyncServiceType, SyncState } from '@app/domain/sync/ISyncService';
import type { CourseReader } from '@app/formats/workout-file/CourseReader';
import { when } from 'mobx';
import { ActiveDeviceSubject } from './ActiveDeviceSubject';
import { type DynamicCourse, DynamicRegularCourse } from './course/DynamicCourse';
import { DynamicRampTestCourse } from './course/DynamicRampTestCourse';
import { InProcessPlayer } from './InProcessPlayer';
import { type RecordedRide, RidePersistenceFactory } from './recording/RidePersistence';
import {
  isWorkoutArgs,
  type MemberSnapshot,
  type MockRideOptions,
  type RideArgs,
  type RideInitResult,
} from './rideArguments';
import { RideClassification } from './RideClassification';
import { RideInitialiser } from './RideInitialiser';
import { TrainerControlFactory } from './trainer-control/TrainerControl';
import { WorkoutPlayerClock } from './WorkoutPlayerClock';
import { WorkoutPlayerLogger } from './WorkoutPlayerLogger';

/**
 * Reaching this limit does not end the wait. It only triggers one more cancel request.
 */
const PATIENCE_WITH_SYNC_MS = 5000;
/**
 * Handed on to the synchronisation service. No timer in this class enforces it.
 */
const PATIENCE_WITH_REFRESH_MS = 10_000;

/**
 * Carries the result of the asynchronous step to the synchronous one. The member is a copy of
 * three fields, so a later change of the signed-in member does not reach a ride that is already
 * prepared.
 */
export interface PreparedRide {
  readonly initResult: RideInitResult;
  readonly memberSnapshot: MemberSnapshot;
  /**
   * Undefined for a resumed ride, and for a member without a simulating role even if the arguments
   * ask for it.
   */
  readonly shouldMockRide?: MockRideOptions;
}

/** Puts the engine of a ride together. */
export class PlayerFactory {
  static readonly singleton = true;

  constructor(
    private readonly memberService = inject(MemberService),
    private readonly initialiser = inject(RideInitialiser),
    private readonly persistenceFactory = inject(RidePersistenceFactory),
    private readonly trainerControlFactory = inject(TrainerControlFactory),
    private readonly devices = inject(ActiveDeviceSubject),
    private readonly classificationService = inject(IWorkoutClassificationServiceType),
    private readonly syncService = inject(ISyncServiceType),
    private readonly timers = inject(TimerFactoryType),
    private readonly getNow = inject(GetNow),
    private readonly messageBus = inject(MessageBus),
    private readonly loggerFactory = inject(LoggerFactory),
    private readonly playerLogger = inject(WorkoutPlayerLogger),
    private readonly logger = inject(ITaggedLoggerType, 'WorkoutPlayerControllerFactory'),
  ) {}

  /**
   * Rejects if nobody is signed in or if the initialiser cannot load the ride. A failed refresh
   * does not make it reject.
   */
  async prepareRide(args: RideArgs): Promise<PreparedRide> {
    const member = this.memberService.current;
    if (!member) throw new Error('Nobody is signed in.');
    const { id, ftp, username } = member;
    const maySimulate = this.memberService.roles.any(SIMULATING_ROLES);
    // Has to finish before the initialiser runs, because that reads the ride file which the
    // refresh may replace. A new workout has no record yet, so there is nothing to refresh.
    if (!isWorkoutArgs(args)) await this.refreshRide(args.workoutRecordId.toLowerCase());
    return {
      initResult: await this.initialiser.initFromWorkoutOrRideAndAcquireDatabaseRecord(args, id),
      memberSnapshot: { id, ftp, username },
      shouldMockRide: maySimulate && isWorkoutArgs(args) ? args.shouldMockRide : undefined,
    };
  }

  /** The ride counts as loaded from here until the player gets its `Dispose` message. */
  makeInProcessPlayer({ initResult, memberSnapshot, shouldMockRide }: PreparedRide): InProcessPlayer {
    this.logger.logWithoutIndexing('creating in process player');
    const { messageBus, loggerFactory } = this;
    const dynamicCourse = this.makeDynamicCourse(initResult.course);
    // Persistence and classification get this same object. Its FTP is the one stored with a
    // resumed record, otherwise the member's: a ride recorded at 240 keeps 240 although the member
    // now has 250, while a new ride has no FTP in its result and takes 250.
    const ride: RecordedRide = {
      initResult,
      memberSnapshot,
      initialFtpForCalculations: initResult.ftp ?? memberSnapshot.ftp,
      // A function, so that each call reads the course held at that moment and not the one the
      // ride began with.
      currentCourse: () => dynamicCourse.course,
    };
    // Made before the player because the classification needs its tick data, the same object that
    // the persistence exposes.
    const persistence = this.persistenceFactory.makeRidePersistence(ride);
    const clockLogger = loggerFactory.makeTaggedLogger('WorkoutPlayerClock');
    // The clock is not started here, but its constructor already subscribes to the message bus,
    // and only disposing the clock ends that subscription.
    return new InProcessPlayer({
      initResult,
      shouldMockRide,
      dynamicCourse,
      persistence,
      messageBus,
      clock: new WorkoutPlayerClock(this.timers, this.getNow, messageBus, clockLogger),
      classification: new RideClassification(
        ride,
        persistence.tickData,
        this.classificationService,
        this.memberService,
      ),
      deviceState$: this.devices.deviceState$,
      trainerControlFactory: this.trainerControlFactory,
      logger: this.playerLogger,
    });
  }

  /** Loading the ride has cancelled the synchronisation already. Rejects only when the signal aborts the wait. */
  async waitForSyncToStop(signal?: AbortSignal): Promise<void> {
    const { syncService, logger } = this;
    logger.logWithoutIndexing(
      `in process player created waiting on sync to be finished or 5 sec timeout whichever is first. current sync service state: ${syncService.state}`,
    );
    // If the state is still not stopped after five seconds, the service is asked to cancel again
    // and the wait simply goes on.
    const patience = this.timers.setTimeout('wait-for-sync', PATIENCE_WITH_SYNC_MS, () => {
      logger.logWithoutIndexing('reached timeout - issuing another cancel request');
      syncService.cancel('starting workout - second cancel request');
      logger.logWithoutIndexing('awaiting sync service done - might not happen if there is a bug');
    });
    try {
      // Resolves without delay if the state is stopped already. With no signal, only that state
      // can end the wait.
      await when(() => syncService.state === SyncState.Stopped, { signal });
    } finally {
      // Also runs when the signal aborts the wait, so that no cancel request goes out later on
      // behalf of a caller that has given up.
      patience.dispose();
    }
    logger.logWithoutIndexing('sync stopped; continuing with workout player process...');
  }

  /** Fetches what the rider has ridden on another device since. If that fails, the copy on this device is resumed. */
  private async refreshRide(id: string): Promise<void> {
    // Ends whatever synchronisation is under way before this single ride is requested.
    this.syncService.cancel(`ride ${id} is about to be resumed`);
    try {
      await this.syncService.refreshRide(id, PATIENCE_WITH_REFRESH_MS);
    } catch (failure) {
      // The failure is logged and not thrown on, so a ride can be resumed without a connection.
      this.logger.log('The ride may be out of date:', failure);
      // A late answer must not replace the file that the player is about to read and continue.
      this.syncService.cancel(`ride ${id} is resumed as it is`);
      // No signal is passed, so preparing the ride continues only once the service has really
      // stopped.
      await this.waitForSyncToStop();
    }
  }

  /**
   * The kind is fixed for the whole ride by the course as loaded. Each kind logs under its own
   * tag.
   */
  private makeDynamicCourse(course: CourseReader): DynamicCourse {
    return course.isRampTest
      ? new DynamicRampTestCourse(course, this.loggerFactory.makeTaggedLogger('DynamicRampTestCourse'))
      : new DynamicRegularCourse(course, this.loggerFactory.makeTaggedLogger('DynamicRegularCourse'));
  }
}

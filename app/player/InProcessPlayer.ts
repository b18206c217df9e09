/*
 * Runs one ride from loading to disposal. Control messages become events, `raise` turns each event
 * into a stage, and the stage starts or pauses the clock. The clock in turn drives `playTick`,
 * which passes the second to the course, the recording, the trainer, the controller and the
 * classification. Reaching the last tick raises an event again, which closes the circle.
 * Everything the controller learns leaves through one merged stream of messages, and the rest of
 * the application is told over the message bus.
 */
import { sendError } from '@app/core/logging/errorReports';
import type { MessageBus } from '@app/core/messages/MessageBus';
import { MessageTypes } from '@app/core/messages/MessageTypes';
import { clamp } from '@app/core/tools/numbers';
import { type PlayerStageState, PlayerStageType } from '@app/core/training/playerStage';
import type { CourseReader } from '@app/formats/workout-file/CourseReader';
import { type BehaviorSubject, concat, EMPTY, map, merge, type Observable, of, Subject, takeUntil } from 'rxjs';
import type { DynamicCourse } from './course/DynamicCourse';
import { getTicksBeforeCooldown, writeMockRideData } from './course/mockRide';
import {
  type OutputPayloads,
  type PlayedTick,
  type WorkoutPlayerControlMessage,
  WorkoutPlayerControlMessageType as Control,
  type WorkoutPlayerOutputMessage,
  WorkoutPlayerOutputMessageType as Output,
} from './messages';
import type { PlayerDeviceState } from './PlayerDeviceState';
import type { RidePersistence } from './recording/RidePersistence';
import type { MockRideOptions, RideInitResult } from './rideArguments';
import type { RideClassification } from './RideClassification';
import { InternalEventType, nextStage } from './stages';
import type { ITrainerControlFactory, TrainerControl } from './trainer-control/TrainerControl';
import type { WorkoutPlayerClock } from './WorkoutPlayerClock';
import { asMinutesAndSeconds, type WorkoutPlayerLogger } from './WorkoutPlayerLogger';

/**
 * The clock must belong to this ride alone, because the player disposes of it. The device state
 * has to be a subject with a current value, as each tick reads it at once instead of waiting for a
 * reading.
 */
export interface PlayerParts {
  readonly initResult: RideInitResult;
  readonly shouldMockRide?: MockRideOptions;
  readonly clock: WorkoutPlayerClock;
  readonly dynamicCourse: DynamicCourse;
  readonly persistence: RidePersistence;
  readonly classification: RideClassification;
  readonly deviceState$: BehaviorSubject<PlayerDeviceState>;
  readonly trainerControlFactory: ITrainerControlFactory;
  readonly messageBus: MessageBus;
  readonly logger: WorkoutPlayerLogger;
}

const STAGE_LABELS: Partial<Record<PlayerStageType, string>> = {
  [PlayerStageType.Running]: 'Workout Started',
  [PlayerStageType.Paused]: 'Workout Stopped',
  [PlayerStageType.WorkoutComplete]: 'Workout Completed',
  [PlayerStageType.Discarded]: 'Workout Discarded',
};

/**
 * The engine of one ride. It pairs each tick of the clock with the latest readings and hands the pair, synchronously and
 * in a fixed order, to everything that acts on that second.
 */
export class InProcessPlayer {
  readonly deviceState$: Observable<PlayerDeviceState>;
  readonly messages$: Observable<WorkoutPlayerOutputMessage>;
  /** Fires once, when the player ends. */
  readonly disposer$: Observable<void>;

  private readonly disposer = new Subject<void>();
  /**
   * Keeps no value for late subscribers, so `outputMessages` puts the initial stage in front.
   */
  private readonly stages = new Subject<PlayerStageType | undefined>();
  private readonly playerWillTick$ = new Subject<PlayedTick>();
  private readonly trainerControl: TrainerControl;
  /**
   * Guards what may happen only once in a ride. A resumption after a pause reaches Running again
   * without starting the recording a second time.
   */
  private readonly stagesReached = new Set<PlayerStageType | undefined>();
  private state: PlayerStageState = {};
  /**
   * Undefined until the clock has played a tick. Simulated seconds do not count.
   */
  private lastEmittedTick: number | undefined;
  private isDisposed = false;

  constructor(private readonly parts: PlayerParts) {
    const { initResult, shouldMockRide, clock, dynamicCourse, persistence } = parts;
    this.deviceState$ = parts.deviceState$;
    this.disposer$ = this.disposer;
    // Comes first, so that the application knows of the ride before a simulation or a tick can
    // take place.
    this.announceRide(initResult);

    // One past the last recorded tick: 42 after 41, and 0 when nothing was recorded.
    const firstTick = (initResult.previouslyRecordedData?.workoutData.at(-1)?.ticks ?? -1) + 1;
    // A ride may have been finished on another device since the rider chose to resume it.
    clock.seek(Math.min(firstTick, this.course.lastTick ?? Infinity));
    clock.tick$.subscribe((tick) => this.playTick(tick));
    // A clock that has stalled is treated like a rider who presses Pause, so the stage, the log
    // and the controller all follow.
    clock.stalled$.subscribe(() => this.raise(InternalEventType.PAUSE_REQUESTED));
    // The end can also be reached by shortening the course. Before the first tick this check does
    // nothing.
    dynamicCourse.course$.subscribe((course) => this.checkEndAfterChange(course));
    dynamicCourse.didCommitExtendInterval$.subscribe((record) => persistence.onExtendIntervalCommitted(record));
    // Has to run before `outputMessages`, which reads the stage that the simulation leaves behind.
    if (shouldMockRide) this.mockRide(shouldMockRide);
    // Made in the constructor, before anybody outside can subscribe to the messages. The order of
    // subscribers in `playTick` rests on this.
    this.trainerControl = parts.trainerControlFactory.makeTrainerControl(
      dynamicCourse.course$,
      clock.nextTick$,
      this.playerWillTick$,
      this.disposer$,
    );
    this.messages$ = this.outputMessages();
  }

  /** Resolves when everything that was ridden so far has been written, or has failed and waits for another attempt. */
  get written(): Promise<void> {
    return this.parts.persistence.idle;
  }

  onControlMessage(message: WorkoutPlayerControlMessage): void {
    if (this.isDisposed) return;
    const { dynamicCourse, persistence, logger } = this.parts;
    switch (message.type) {
      case Control.Play:
        return this.raise(InternalEventType.PLAY_REQUESTED);
      case Control.Pause:
        return this.raise(InternalEventType.PAUSE_REQUESTED);
      case Control.Save:
        logger.log('Save requested');
        return this.raise(InternalEventType.SAVE_REQUESTED);
      case Control.Discard:
        logger.log('Discard requested');
        return this.raise(InternalEventType.DISCARD_REQUESTED);
      case Control.Dispose:
        return this.dispose();
      case Control.Seek:
        return this.seek(message.tick);
      case Control.ExtendIntervalRequested:
        return dynamicCourse.onExtendIntervalOrUndoRequested(message, this.state.stage);
      case Control.IntensityChangeRequested:
        return dynamicCourse.onIntensityChangeRequest(message);
      case Control.CreateRampTestCooldown:
        // A refused cool-down changes nothing. Otherwise the recording is told before the stage
        // changes.
        if (!dynamicCourse.onCreateRampTestCooldown(message.cooldownFtp)) return;
        persistence.onRampTestCooldownCreated();
        return this.raise(InternalEventType.RAMP_TEST_COOLDOWN_CREATED);
      case Control.FtpPromptResponse:
        return persistence.onUserRespondedToFtpPrompt(message);
    }
  }

  private get course(): CourseReader {
    return this.parts.dynamicCourse.course;
  }

  /**
   * The order matters. The course may change first, then the second is recorded, then it is
   * published with the targets of the changed course. The end is checked last, so the final second
   * is stored and shown before the ride completes.
   */
  private playTick(tick: number): void {
    const { dynamicCourse, persistence, classification } = this.parts;
    const deviceState = this.parts.deviceState$.value;
    // Set before the course is told, so that a change it makes during this tick is checked against
    // this tick and not the one before.
    this.lastEmittedTick = tick;
    // A course without a last tick has no end, and the ride goes on until something else stops it.
    // A tick past the end is reported and not recorded.
    if (tick > (this.course.lastTick ?? Infinity)) {
      return this.reportBug("Trying to play a tick that's beyond the end of the course.");
    }
    dynamicCourse.onPlayerWillTick(tick);
    persistence.onTick(tick, deviceState);
    // Trainer control subscribed first, so it gets the tick before the controller does.
    this.playerWillTick$.next({
      tick,
      deviceState,
      targetWatts: this.course.targetPowerAtTickUnrounded(tick),
      workoutText: this.course.workoutTextAtTick(tick),
    });
    // Needs the recording and the trainer control to have handled the tick, since it joins the
    // point of the one with the notes of the other.
    this.logTrainerControl();
    classification.onTickPlayed(tick, this.course);
    if (tick >= (this.course.lastTick ?? Infinity)) {
      this.parts.logger.logWithoutIndexing('End of workout');
      this.raise(InternalEventType.END_TICK_REACHED);
    }
  }

  private checkEndAfterChange({ lastTick }: CourseReader): void {
    if (lastTick === undefined || this.lastEmittedTick === undefined) return;
    // With tick 35 played, a new end at 35 completes the ride now, as the clock would next play
    // 36, which is beyond the end. An end at 36 or later lets it continue, and one at 34 should
    // not occur.
    if (this.lastEmittedTick === lastTick) this.raise(InternalEventType.END_TICK_REACHED);
    else if (this.lastEmittedTick > lastTick) {
      this.reportBug('The course changed, and now the end tick is behind the last-played tick.');
    }
  }

  private seek(tick: number): void {
    const { isRampTest, lastTickToDisplay } = this.course;
    // Only moves the clock: nothing is played or recorded here, and the stage stays. With 30 as
    // the last tick to display, 45 becomes 30 and -5 becomes 0. In a ramp test the request is
    // ignored.
    if (!isRampTest) this.parts.clock.seek(clamp(tick, 0, lastTickToDisplay));
  }

  /** Every event is announced, also one that leaves the stage as it is. */
  private raise(event: InternalEventType): void {
    // Needed besides the check in `onControlMessage`, because the clock and the course raise
    // events too.
    if (this.isDisposed) return;
    const { clock, logger, messageBus } = this.parts;
    const previous = this.state;
    // Only noted in the log. The event still goes to `nextStage`, which decides what becomes of
    // it.
    if (event === InternalEventType.END_TICK_REACHED && previous.stage !== PlayerStageType.Running) {
      logger.logWithIndexing(`Error: player performed end tick while in stage: ${previous.stage ?? null}`);
    }
    // Stored before any effect, so that whatever runs below sees the new stage. The comparison is
    // by identity: the clock is touched only when `nextStage` returns another object.
    const state = (this.state = nextStage(previous, event));
    if (state !== previous) {
      if (state.stage === PlayerStageType.Running) clock.start();
      else clock.pause();
    }
    if (!this.stagesReached.has(state.stage)) {
      this.stagesReached.add(state.stage);
      this.onFirstReached(state);
    }
    if (state.stage !== undefined) {
      // The bus is not told of a discarded ride. It hears that no ride is loaded when the player
      // is disposed of; the controller and the log do get the stage.
      if (state.stage !== PlayerStageType.Discarded) {
        void messageBus.publish({ type: MessageTypes.RideStageChanged, stage: state });
      }
      this.logStage(state.stage);
    }
    // Comes last, so the recording has been told of the stage before the controller reacts to it.
    this.stages.next(state.stage);
  }

  /**
   * Pausing has no effect of this kind. On completion the recording is told first, and only then
   * is the ride reported as unloaded, which makes room for synchronisation.
   */
  private onFirstReached(state: PlayerStageState): void {
    const { initResult, persistence, classification, messageBus } = this.parts;
    if (state.stage === PlayerStageType.Running) {
      persistence.onWorkoutStartedFirstTime();
      void messageBus.publish({ type: MessageTypes.RideStarted, workoutRecordId: initResult.guid });
    } else if (state.stage === PlayerStageType.WorkoutComplete) {
      persistence.onWorkoutCompleted(state);
      this.announceRide(null);
      classification.onWorkoutCompleted();
    } else if (state.stage === PlayerStageType.Discarded) {
      persistence.onPlayerDiscarded();
    }
  }

  private dispose(): void {
    // Set first, so that nothing the following steps set off can raise another event. The stage is
    // left alone: a ride that was running is not completed by this and can be resumed from its
    // record.
    this.isDisposed = true;
    this.parts.clock.dispose();
    // Ends the merged messages, whereupon the controller receives DISPOSED as the last one.
    this.disposer.next();
    this.disposer.complete();
    this.playerWillTick$.complete();
    this.parts.persistence.onPlayerDisposed();
    this.announceRide(null);
  }

  /** The simulated seconds reach the ride file, but neither the trainer nor the controller. */
  private mockRide(options: MockRideOptions): void {
    const { dynamicCourse, persistence } = this.parts;
    // Raised before the first simulated second, because the first start also tells the recording
    // that the ride has begun.
    this.raise(InternalEventType.PLAY_REQUESTED);
    // The same order as in `playTick`: the course first, then the recording.
    writeMockRideData(options, this.course, (tick, deviceState) => {
      dynamicCourse.onPlayerWillTick(tick);
      persistence.onTick(tick, deviceState);
    });
    // The clock goes on from the tick that was found for the cool-down, or from 0 if the course
    // has none.
    this.seek(getTicksBeforeCooldown(this.course) ?? 0);
  }

  /** A new subscriber gets at once, in this order, what it needs before the first tick. */
  private outputMessages(): Observable<WorkoutPlayerOutputMessage> {
    const { initResult, clock, dynamicCourse } = this.parts;
    const { workout: workoutInfo, guid, previouslyRecordedData: earlier } = initResult;
    // The last tick already behind the rider: 41 when 42 comes next, and undefined when nothing
    // has been ridden. Like the first stage below, it is read once, when the player is built.
    const currentTick = clock.nextTick === 0 ? undefined : clock.nextTick - 1;
    const as = <Type extends keyof OutputPayloads>(type: Type, payloads: Observable<OutputPayloads[Type]>) =>
      payloads.pipe(map((payload): WorkoutPlayerOutputMessage<Type> => ({ type, payload })));
    // `merge` subscribes in the order of the list, and sources that have a value deliver it at
    // once. Moving a line therefore changes what the controller receives first.
    const whileAlive = merge(
      as(Output.WORKOUT_LOADED, of({ workoutInfo, currentTick, guid })),
      as(Output.TICK, this.playerWillTick$),
      // A simulated ride is running already.
      as(Output.STAGE, concat(of(this.state.stage), this.stages)),
      as(Output.COURSE_CHANGED, dynamicCourse.course$),
      as(Output.EXTEND_INTERVAL_COMMITTED, dynamicCourse.didCommitExtendInterval$),
      as(Output.GUID_CREATED, of(guid)),
      as(Output.PREVIOUSLY_RECORDED_DATA, earlier ? of(earlier.workoutData) : EMPTY),
      as(Output.NEXT_TICK, clock.nextTick$),
    );
    return concat(whileAlive.pipe(takeUntil(this.disposer$)), as(Output.DISPOSED, of(undefined)));
  }

  /** Tells the rest of the application which ride is loaded, if any. Nothing is synchronised while there is one. */
  private announceRide(ride: RideInitResult | null): void {
    const { messageBus } = this.parts;
    // Without a ride all ids are null. Subscribers may hear this twice, on completion and on
    // disposal.
    const ids = { workoutRecordId: ride?.guid ?? null, workoutId: ride?.workout.workoutId ?? null };
    void messageBus.publish({ type: MessageTypes.PreviewRideIsLoaded, ...ids });
    void messageBus.publish({ type: MessageTypes.RideIsLoaded, ...ids, workoutName: ride?.workout.name ?? null });
  }

  private logStage(stage: PlayerStageType): void {
    const { guid, workout } = this.parts.initResult;
    const ids = stage === PlayerStageType.Running ? workout.workoutId : `${workout.workoutId},${guid}`;
    const time = asMinutesAndSeconds(this.lastEmittedTick ?? 0);
    this.parts.logger.logWithoutIndexing(
      `${STAGE_LABELS[stage]}. Workout: ${workout.name} (${ids}), WorkoutRecordId: ${guid}, Total Time: ${time}`,
    );
  }

  private logTrainerControl(): void {
    const point = this.parts.persistence.tickData.mostRecentRealTick;
    const { mostRecentPowerMeterAndTrainerDifferencesLog, mostRecentWattlinkLog } = this.trainerControl;
    for (const text of [mostRecentPowerMeterAndTrainerDifferencesLog, mostRecentWattlinkLog]) {
      // Either may be missing: there is no point before the first recorded second, and no text
      // when the trainer control has nothing to tell.
      if (point && text) this.parts.logger.logTickData(point, text);
    }
  }

  /**
   * Logs and sends the error but does not throw, so the caller has to return by itself, as
   * `playTick` does.
   */
  private reportBug(what: string): void {
    const message = `${what} This indicates a bug. Failing fast.`;
    this.parts.logger.logWithIndexing(message);
    sendError(new Error(message));
  }
}

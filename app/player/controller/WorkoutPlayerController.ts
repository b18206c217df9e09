/*
 * Keeps the state of one ride for the screen and joins the player, the modes and the prompts
 * around it. Player messages enter through listenToPlayer and change observable fields or go on to
 * the part that handles their topic, while commands leave through send as control messages. The
 * active ModeBehavior decides whether play, pause and requestSeek are let through. The playerStage
 * field tells whether the ride waits, runs or has ended, and seeking, close blocking and the shown
 * stage follow from it. The constructor starts the watchers, and dispose ends them.
 */
import type { ProgressionId } from '@app/core/enumerations';
import type { ITaggedLogger } from '@app/core/logging/TaggedLogger';
import { MessageTypes } from '@app/core/messages/MessageTypes';
import { mapify } from '@app/core/tools/collections';
import { clamp } from '@app/core/tools/numbers';
import { PlayerMode, PlayerStageType } from '@app/core/training/playerStage';
import { isIntroId, isTestId, RAMP_TEST_ID } from '@app/core/training/workoutIds';
import type { CourseReader } from '@app/formats/workout-file/CourseReader';
import type { CourseInterval } from '@app/formats/workout-file/WorkoutFile';
import { action, autorun, computed, makeObservable, observable, observableRef, reaction, runInAction } from 'mobx';
import { type Observable, Subject, Subscription, timer } from 'rxjs';
import { LiveFigures } from '../figures/LiveFigures';
import type { LiveIntervalSummary } from '../figures/liveIntervals';
import { fixLeftTargetPowerTicks, fromDataPoint, fromPlayedTick, type RecordedTick } from '../figures/RecordedTick';
import {
  WorkoutPlayerControlMessageType as Control,
  WorkoutPlayerOutputMessageType as Output,
  type PlayedTick,
  UIPlayerStageType,
  type WorkoutPlayerControlMessage,
  type WorkoutPlayerOutputMessage,
} from '../messages';
import type { ModeBehavior, RideMode } from '../modes/ModeBehavior';
import { PlayPause } from '../play-pause/PlayPause';
import { onCountdown, onPauseProposed, onPlayProposed } from '../play-pause/proposals';
import { RideCountdown } from '../play-pause/RideCountdown';
import { NO_READINGS, type PlayerDeviceState } from '../PlayerDeviceState';
import { EndWorkoutPrompt } from '../prompts/EndWorkoutPrompt';
import { FtpPrompt } from '../prompts/FtpPrompt';
import { NoPowerWarning } from '../prompts/NoPowerWarning';
import { PromptModal } from '../prompts/PromptModal';
import { RampTestPrompts } from '../prompts/RampTestPrompts';
import type { WorkoutInfo } from '../rideArguments';
import type { AppCloseStore, ControllerServices } from './ControllerServices';
import { IntervalExtensions } from './IntervalExtensions';
import type { MemberServiceWrapper } from './MemberServiceWrapper';
import { PlayerLayout } from './PlayerLayout';
import { RideDisplay } from './RideDisplay';
import { Seek } from './Seek';
import { type PlayerText, WorkoutPlayerTextController } from './WorkoutPlayerTextController';

/**
 * Both bounds are in percent and allowed themselves. A step that would pass one is dropped by
 * intensityChange, not shortened to fit.
 */
export const LOWEST_INTENSITY = 1;
export const HIGHEST_INTENSITY = 999;
/** A cursor that is dragged passes many places. The trainer hears of one in this many milliseconds. */
const DRAGGING_DELAY = 250;

/**
 * The Record type makes the compiler demand an entry for each player stage.
 * UIPlayerStageType.FtpPrompt is no target here, because it comes from a prompt and not from the
 * player.
 */
const SCREEN_STAGES: Record<PlayerStageType, UIPlayerStageType> = {
  [PlayerStageType.Running]: UIPlayerStageType.Running,
  [PlayerStageType.Paused]: UIPlayerStageType.Paused,
  [PlayerStageType.WorkoutComplete]: UIPlayerStageType.WorkoutComplete,
  [PlayerStageType.Disposed]: UIPlayerStageType.Disposed,
  [PlayerStageType.Discarded]: UIPlayerStageType.Discarded,
};

export interface ControllerOptions {
  /** The member's FTP when the ride was opened. */
  readonly memberFtp: number;
  readonly workoutId: number | null;
  /** Only a resumed ride has this. */
  readonly workoutRecordId?: string | null;
  /** Discarding leaves the part of the ride that the rider has saved before. */
  readonly hasSavedPart?: boolean;
  readonly progressionId?: ProgressionId | null;
  /**
   * Without a mode the ride starts in 'default'. One of the behaviour factories must make the
   * chosen mode, or the constructor throws.
   */
  readonly mode?: RideMode;
}

/**
 * The observable model of one ride, which the player's screen reads and commands. It turns the player's messages into
 * state and the rider's commands into control messages. The first fields are objects that handle a topic each.
 */
export class WorkoutPlayerController {
  readonly display: RideDisplay;
  readonly figures: LiveFigures;
  readonly layout: PlayerLayout;
  readonly extensions: IntervalExtensions;
  readonly seekLogic: Seek;
  readonly countdown = new RideCountdown();
  readonly playPause: PlayPause;
  readonly textController: WorkoutPlayerTextController;
  readonly modal: PromptModal;
  readonly noPowerWarning: NoPowerWarning;
  readonly rampTest: RampTestPrompts;
  readonly ftpPrompt: FtpPrompt;
  readonly ending: EndWorkoutPrompt;

  readonly member: MemberServiceWrapper;
  readonly context: AppCloseStore;
  readonly logger: ITaggedLogger;
  readonly workoutId: number | null;
  readonly progressionId: ProgressionId | null;
  readonly isResumedRide: boolean;
  readonly hasSavedPart: boolean;

  /** Changes when the rider accepts the result of a test. */
  ftp: number;
  /**
   * Null until GUID_CREATED arrives. The message that a record has been saved is matched against
   * it.
   */
  rideGuid: string | null = null;
  /**
   * Null until WORKOUT_LOADED arrives, and stage messages are dropped while it is null.
   */
  workoutInfo: WorkoutInfo | null = null;
  /**
   * Observed by reference: observers react when COURSE_CHANGED brings another reader, not when
   * something inside the present one changes.
   */
  course: CourseReader | null = null;
  /** Null before the first play. */
  playerStage: PlayerStageType | null = null;
  /**
   * Set by played ticks only. The tick at which a workout is loaded goes to seekLogic instead.
   */
  lastPlayedTick: number | null = null;
  reportedNextTick: number | null = null;
  deviceState = NO_READINGS;
  /** The record of the completed ride has been saved. */
  isProcessingComplete = false;
  /**
   * The active entry of the behaviors map. It is replaced through setMode, which also inactivates
   * the old one.
   */
  behavior: ModeBehavior;
  /** The rider only watches a group's ramp test. */
  isSpectating = false;
  canLeaveGroupRampTest = false;

  /**
   * Every mode's behaviour is made once in the constructor and kept, so returning to a mode gives
   * the same object with whatever state it holds.
   */
  private readonly behaviors: Map<RideMode, ModeBehavior>;
  /**
   * A plain Subject keeps no past messages. Whatever is sent before someone subscribes to
   * controlMessages, such as during the constructor, reaches nobody.
   */
  private readonly controlMessagesSubject = new Subject<WorkoutPlayerControlMessage>();
  readonly controlMessages: Observable<WorkoutPlayerControlMessage> = this.controlMessagesSubject;
  /**
   * Holds all that must end with the ride. Its closed flag also marks the controller as disposed,
   * and anything added after that is unsubscribed at once.
   */
  private readonly subscriptions = new Subscription();

  /**
   * The order matters. The plain options come first because the parts receive a controller that is
   * still being built, and while they are constructed behavior is still undefined. The behaviours
   * follow, then the observables, and only then the watchers, which read both as soon as they
   * start.
   */
  constructor(
    options: ControllerOptions,
    private readonly services: ControllerServices,
  ) {
    this.member = services.member;
    this.context = services.context;
    this.logger = services.loggerFactory.makeTaggedLogger('WorkoutPlayerController');
    this.workoutId = options.workoutId;
    this.progressionId = options.progressionId ?? null;
    this.isResumedRide = Boolean(options.workoutRecordId);
    this.hasSavedPart = options.hasSavedPart ?? false;
    this.ftp = options.memberFtp;

    this.display = new RideDisplay(this);
    // The id is compared here because isRampTest reads the course, which is still null at this
    // point and would give false for a ramp test too.
    this.figures = new LiveFigures(this, services, this.workoutId === RAMP_TEST_ID);
    this.layout = new PlayerLayout(this);
    this.extensions = new IntervalExtensions(this, services);
    this.seekLogic = new Seek(this);
    this.playPause = new PlayPause(services.getNow);
    this.textController = new WorkoutPlayerTextController(services.messageBus);
    this.modal = new PromptModal(services.modalService);
    this.noPowerWarning = new NoPowerWarning(this, services.bottomSheetService);
    this.rampTest = new RampTestPrompts(this);
    this.ftpPrompt = new FtpPrompt(this, services);
    this.ending = new EndWorkoutPrompt(this);

    const behaviors = services.behaviorFactories.map((factory) => factory.create(this));
    this.behaviors = mapify(behaviors, ({ mode }) => mode);
    this.behavior = this.behaviorOf(options.mode ?? 'default');

    // The second type argument lets the private onPlayerMessage be listed. Getters that are left
    // out are not cached, but an observer that reads them still tracks the observables beneath.
    makeObservable<this, 'onPlayerMessage'>(this, {
      ftp: observable,
      rideGuid: observable,
      workoutInfo: observableRef,
      course: observableRef,
      playerStage: observable,
      lastPlayedTick: observable,
      reportedNextTick: observable,
      deviceState: observableRef,
      isProcessingComplete: observable,
      behavior: observableRef,
      isSpectating: observable,
      canLeaveGroupRampTest: observable,
      stage: computed,
      isInPausableState: computed,
      isPowerAvailable: computed,
      isRampTest: computed,
      intensity: computed,
      audioVolume: computed,
      play: action,
      pause: action,
      respondToSeekDataLossPrompt: action,
      setMode: action,
      onDeviceStateChanged: action,
      onPlayerMessage: action,
    });
    // The watchers start before the first activation, so that they already see whatever the
    // behaviour changes when it is activated.
    this.watch();
    this.behavior.activate();
  }

  /**
   * The FTP prompt hides the player's own stage. While it shows after a completed test, this gives
   * FtpPrompt although playerStage is WorkoutComplete.
   */
  get stage(): UIPlayerStageType | null {
    if (this.ftpPrompt.isShowingFtpPrompt) return UIPlayerStageType.FtpPrompt;
    return this.playerStage === null ? null : SCREEN_STAGES[this.playerStage];
  }

  /** The ride has not started or is paused. */
  get isWaitingToPlay(): boolean {
    return this.playerStage === null || this.playerStage === PlayerStageType.Paused;
  }

  /**
   * A countdown counts as well: the player is not running yet, but the coming start can still be
   * called off.
   */
  get isInPausableState(): boolean {
    return this.stage === UIPlayerStageType.Running || this.countdown.isCountingDown;
  }

  /**
   * True for WorkoutComplete, Disposed and Discarded. It reads playerStage and not stage, so an
   * open FTP prompt does not make an ended ride look unfinished.
   */
  get isWorkoutEndedByAnyMeans(): boolean {
    return !this.isWaitingToPlay && this.playerStage !== PlayerStageType.Running;
  }

  /** Follows the cursor, so it differs from the last played tick while a seek is pending. */
  get tickToDisplay(): number | null {
    return this.seekLogic.apparentCurrentTick;
  }

  get recordedTicks(): readonly RecordedTick[] {
    return this.figures.recordedTicks;
  }

  get currentIntervalSummary(): LiveIntervalSummary | null {
    return this.figures.currentIntervalSummary;
  }

  get text(): PlayerText | null {
    return this.textController.workoutText;
  }

  /** The FTP with which the ride began. The percentages of its course refer to it. */
  get originalFtp(): number {
    // The fallback serves until the first course arrives. Afterwards an accepted test result
    // changes ftp but not this value, as long as the course keeps its basis.
    return this.course?.basedOnFtp ?? this.ftp;
  }

  get workoutName(): string | null {
    return this.workoutInfo?.name ?? null;
  }

  get intervals(): readonly CourseInterval[] {
    return this.course?.intervals ?? [];
  }

  /** In percent. */
  get intensity(): number {
    return this.course?.intensity ?? 100;
  }

  get isRampTest(): boolean {
    return this.course?.isRampTest ?? false;
  }

  /**
   * Decided by the id alone, so it is right before the course has arrived, whereas isRampTest is
   * false until then.
   */
  get isFTPTest(): boolean {
    return isTestId(this.workoutId);
  }

  get isIntroRide(): boolean {
    return isIntroId(this.workoutId);
  }

  get isGroupWorkout(): boolean {
    return this.behavior.mode === 'group';
  }

  get isPowerAvailable(): boolean {
    return this.deviceState.isPowerAvailable;
  }

  /** Still gives the trainer after it has disconnected. */
  get lastActiveTrainer() {
    const { deviceDiscoveryModel, trainerModeConfigurationSession: session } = this.services;
    const trainer = deviceDiscoveryModel.lastActiveTrainer;
    return trainer && { config: session.getUserConfiguration(trainer), isConnected: trainer.isConnected };
  }

  get isWorkoutIntervalSoundEnabled(): boolean {
    return this.member.settings.isWorkoutIntervalSoundEnabled;
  }

  get isWorkoutTextSoundEnabled(): boolean {
    return this.behavior.isWorkoutTextSoundEnabled;
  }

  /**
   * A stored volume of 1.4 is logged and given as 1. Being computed, the value is cached while
   * something observes it, so the log entry is not repeated with each read.
   */
  get audioVolume(): number {
    const { audioVolume } = this.member.settings;
    const valid = clamp(audioVolume, 0, 1);
    if (valid !== audioVolume) {
      this.logger.logWithIndexing('Member audio volume is invalid. Clamping to valid range.', audioVolume);
    }
    return valid;
  }

  /**
   * Does not start the player itself. The mode and the seek logic must both agree, then playPause
   * is told, and its proposals come back through the subscription to wantsToPlayPause$ in watch.
   */
  play(ignoreNoPowerWarning = false): void {
    if (!this.behavior.isPlayAllowed || !this.seekLogic.isPlayAllowed) return;
    this.logger.logWithoutIndexing(`Play: ${JSON.stringify({ ignoreNoPowerWarning })}`);
    // Comes before onManualPlay, so that whatever the manual play sets off finds the warning
    // ignored already.
    if (ignoreNoPowerWarning) this.noPowerWarning.ignore();
    this.playPause.onManualPlay();
  }

  /**
   * The rider's way to pause, which the mode can refuse. Code that must pause regardless calls
   * pauseInternal.
   */
  pause(): void {
    if (!this.behavior.isPauseAllowed) return;
    this.logger.logWithoutIndexing('Pause');
    this.pauseInternal();
  }

  /** Pauses whether or not the mode lets the rider do so. */
  pauseInternal(payload?: string): void {
    this.logger.logWithoutIndexing(`PauseInternal payload: ${payload ?? 'none'}`);
    this.playPause.onManualPause(payload);
  }

  /**
   * A seek is passed on only before the first play or during a pause. While the ride runs, the
   * request is logged and dropped.
   */
  requestSeek(tick: number, suppressWarning = false): void {
    if (!this.behavior.isSeekAllowed) return;
    this.logger.logWithoutIndexing(`requestSeek ${tick}`);
    if (this.isWaitingToPlay) this.seekLogic.onClick(tick, suppressWarning);
  }

  rewind(): void {
    this.logger.logWithoutIndexing('rewind');
    // The cursor stays put while the prompt is open, because accepting it deletes the recorded
    // ticks after the place the cursor shows.
    if (!this.seekLogic.showPrompt) this.seekLogic.rewind();
    else this.logger.logWithoutIndexing('rewind is not allowed while the data loss prompt is shown.');
  }

  /**
   * The seek logic hears the answer first, and the cursor is read only afterwards. If it then
   * stands at 300, deleteTicksAfter(300) is called. A refusal deletes nothing here.
   */
  respondToSeekDataLossPrompt(accepted: boolean): void {
    this.logger.logWithoutIndexing(`Received response to seek data loss prompt. Accepted: ${accepted}`);
    this.seekLogic.respondToDataLoss(accepted);
    if (accepted && this.tickToDisplay !== null) this.figures.deleteTicksAfter(this.tickToDisplay);
  }

  debugSeekToEnd(): void {
    this.behavior.debugSeekToEnd();
  }

  /**
   * At 100 a delta of 5 sends percentChange 5 and value 105. At 995 a delta of 10 would give 1005,
   * so nothing is sent. The intensity is not written here, since the getter reads it from the
   * course.
   */
  intensityChange(delta: number): void {
    this.logger.logWithoutIndexing(`intensityChange ${delta}`);
    const value = this.intensity + delta;
    if (value < LOWEST_INTENSITY || value > HIGHEST_INTENSITY) return;
    this.send({ type: Control.IntensityChangeRequested, percentChange: delta, value });
  }

  /**
   * The save is not awaited, so the catch keeps a failure from becoming an unhandled rejection.
   */
  toggleIsWorkoutTextHidden(): void {
    this.member
      .setIsWorkoutTextHidden(!this.member.isWorkoutTextHidden)
      .catch((failure: unknown) => this.logger.logWithIndexing('Saving the workout text setting failed.', failure));
  }

  save(): void {
    this.send({ type: Control.Save });
  }

  discard(): void {
    this.logger.logWithoutIndexing('discard');
    this.send({ type: Control.Discard });
  }

  /**
   * The old behaviour is inactivated before the new one is activated, so the two are not active
   * together. Choosing the present mode again does nothing, which avoids a needless restart of its
   * behaviour.
   */
  setMode(mode: RideMode): void {
    if (this.behavior.mode === mode) return;
    this.behavior.inactivate();
    this.behavior = this.behaviorOf(mode);
    this.behavior.activate();
  }

  /** The player acts at once, so its answers have been handled when this returns. */
  send(message: WorkoutPlayerControlMessage): void {
    this.controlMessagesSubject.next(message);
  }

  /** Runs the step on the next turn of the event loop, unless the ride has been closed by then. */
  onNextTurn(step: () => void): void {
    // The action wrapper batches the step's changes, so observers see them together. Dispose
    // cancels a timer that is still pending.
    this.subscriptions.add(timer(0).subscribe(action(step)));
  }

  listenToDevices(deviceState$: Observable<PlayerDeviceState>): void {
    this.subscriptions.add(deviceState$.subscribe((state) => this.onDeviceStateChanged(state)));
  }

  listenToPlayer(messages$: Observable<WorkoutPlayerOutputMessage>): void {
    this.subscriptions.add(messages$.subscribe((message) => this.onPlayerMessage(message)));
  }

  /**
   * Runs for readings from the devices and also for the state that each played tick carries. The
   * stored state gains smoothedPower, while playPause gets the state as it came. The behaviour is
   * called last, so it finds the new deviceState in place.
   */
  onDeviceStateChanged(state: PlayerDeviceState): void {
    const smoothedPower = this.figures.smooth(state.instantaneousPower, this.member.settings.powerSmoothingPeriod);
    this.deviceState = { ...state, smoothedPower };
    this.playPause.onDeviceState(state);
    if (state.isPowerAvailable) this.noPowerWarning.onPowerAvailable();
    this.behavior.onDeviceStateChanged();
  }

  /**
   * A second call returns at once. Unsubscribing first means that the player's answers to Dispose
   * are no longer handled here, but the message still goes out, because the subscription to
   * controlMessages belongs to the subscriber and not to this list.
   */
  dispose(): void {
    if (this.subscriptions.closed) return;
    this.logger.logWithoutIndexing('Dispose');
    this.subscriptions.unsubscribe();
    this.send({ type: Control.Dispose });
    this.countdown.cancelCountdown();
    this.noPowerWarning.close();
    for (const part of [this.textController, this.playPause, this.modal]) part.dispose();
    // This covers all modes and not just the current one, so inactivate must cope with a behaviour
    // that is not active.
    for (const behavior of this.behaviors.values()) behavior.inactivate();
    // Comes after the watchers have ended, so blockClosingWhileRiding cannot block closing again.
    this.context.setCloseBlocked(false);
  }

  private watch(): void {
    const { layout, member, playPause } = this;
    const { messageBus, deviceDiscoveryModel } = this.services;
    const watchers = [
      autorun(() => this.textController.setInstructionalTextEnabled(member.settings.isWorkoutTextEnabled)),
      autorun(() => playPause.onMemberP2pSetting(member.settings.isPedalToPlayEnabled)),
      autorun(() => this.blockClosingWhileRiding()),
      reaction(
        () => (layout.isMinimal ? PlayerMode.Minimal : PlayerMode.Normal),
        (mode) => void messageBus.publish({ type: MessageTypes.MinimalModeToggle, mode }),
        { fireImmediately: true },
      ),
      reaction(
        () => layout.isMinimal && !this.behavior.isMinimalModeAllowed,
        (isForbidden) => isForbidden && layout.toggleMinimalMode(PlayerMode.Normal),
      ),
      // The rider is not to start against the load of the place that the cursor has left.
      reaction(
        () => (this.isWaitingToPlay && this.behavior.isSeekAllowed ? this.behavior.getPlayProposalTick() : null),
        (tick) => tick !== null && this.send({ type: Control.Seek, tick }),
        { delay: DRAGGING_DELAY },
      ),
      reaction(
        () => deviceDiscoveryModel.isAnyDeviceCalibrating,
        (isCalibrating) => isCalibrating && layout.onCalibration(),
      ),
      this.figures.followCurrentInterval((summary) => this.behavior.onUpdateIntervalSummary(summary)),
      // An earlier ride that a full disk has held up may be saved during this one.
      messageBus.subscribe(MessageTypes.WorkoutRecordProcessingComplete, ({ workoutRecordId }) =>
        runInAction(() => void (this.isProcessingComplete ||= workoutRecordId === this.rideGuid)),
      ),
      this.countdown.countdownSubject.subscribe((event) => onCountdown(this, event)),
      playPause.wantsToPlayPause$.subscribe((each) => (each.playPause ? onPlayProposed : onPauseProposed)(this, each)),
      this.modal.answerByPedaling(playPause.wantsToPlayPause$),
      this.context.closeEvents$.subscribe(() => this.ending.handleCloseButtonClicked()),
    ];
    // The list mixes MobX disposers, which are functions, with RxJS subscriptions.
    // Subscription.add takes both.
    for (const watcher of watchers) this.subscriptions.add(watcher);
  }

  /**
   * Has three outcomes: an ended ride unblocks closing, a stage listed by the mode blocks it, and
   * any other stage leaves it as it was. If a mode lists Running but not Paused, a ride that
   * pauses stays blocked.
   */
  private blockClosingWhileRiding(): void {
    if (this.isWorkoutEndedByAnyMeans) this.context.setCloseBlocked(false);
    else if (this.behavior.stagesBlockingAppClose.includes(this.playerStage)) this.context.setCloseBlocked(true);
  }

  private behaviorOf(mode: RideMode): ModeBehavior {
    const behavior = this.behaviors.get(mode);
    if (!behavior) throw new Error(`No behaviour was made for the mode ${mode}`);
    return behavior;
  }

  /**
   * Runs as one action, so observers see the state only after a message has been handled
   * completely.
   */
  private onPlayerMessage({ type, payload }: WorkoutPlayerOutputMessage): void {
    switch (type) {
      case Output.WORKOUT_LOADED:
        this.workoutInfo = payload.workoutInfo;
        return this.seekLogic.onPlayerLoadedToTick(payload.currentTick ?? null);
      case Output.TICK:
        return this.onTick(payload);
      case Output.STAGE:
        return this.onPlayerStageChanged(payload ?? null);
      case Output.PREVIOUSLY_RECORDED_DATA:
        return this.figures.restore(fixLeftTargetPowerTicks(payload.map(fromDataPoint)));
      case Output.EXTEND_INTERVAL_COMMITTED:
        return this.extensions.onExtendIntervalCommitted(payload);
      case Output.COURSE_CHANGED:
        this.course = payload;
        return;
      case Output.GUID_CREATED:
        this.rideGuid = payload;
        return;
      case Output.NEXT_TICK:
        this.reportedNextTick = payload;
        return;
      // Sets the stage directly, so it works even before WORKOUT_LOADED and never offers an FTP
      // result.
      case Output.DISPOSED:
        this.playerStage = PlayerStageType.Disposed;
        return;
      default:
        this.logger.logWithoutIndexing(`Unhandled message type ${String(type)}`);
    }
  }

  /**
   * The readings are stored first, so while the behaviour's onDeviceStateChanged runs,
   * lastPlayedTick still holds the previous tick. The behaviour's onTick comes last, when the seek
   * logic, the text and the figures have all taken in the new tick.
   */
  private onTick(played: PlayedTick): void {
    this.onDeviceStateChanged(played.deviceState);
    this.lastPlayedTick = played.tick;
    this.seekLogic.onTickPlayed(played.tick);
    this.textController.setInstructionalTextForCurrentTick(played.workoutText);
    this.figures.record(fromPlayedTick(played));
    this.behavior.onTick(played.tick);
  }

  /**
   * Needs workoutInfo for the FTP multiplier. A stage that comes too early is logged and not
   * stored.
   */
  private onPlayerStageChanged(stage: PlayerStageType | null): void {
    if (!this.workoutInfo) {
      return this.logger.logWithIndexing('onPlayerStageChanged, but player message WORKOUT_LOADED has not been seen.');
    }
    // The player repeats its stage after every command, and the rider is to be asked only once.
    const hasJustCompleted = stage === PlayerStageType.WorkoutComplete && stage !== this.playerStage;
    // Must run before playerStage is assigned, because hasJustCompleted depends on the old value:
    // Running to WorkoutComplete makes an offer, a repeated WorkoutComplete does not. A ramp test
    // gets no offer here.
    if (hasJustCompleted && !this.isRampTest) this.ftpPrompt.offerResultOfTestIntervals(this.workoutInfo.ftpMultiplier);
    this.playerStage = stage;
  }
}

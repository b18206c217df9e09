/*
 * Adapts the ride to a group by exchanging status with the other riders through a network link.
 * Outwards, observed changes of the ride become a status that the link passes on, and ticks,
 * readings and interval summaries are forwarded to it as they come. Inwards, a status of the
 * master moves this ride's start tick, countdown and stage. Activation sets up both directions,
 * and inactivation takes them down and disposes the link. Spectators take no part in the syncing.
 */
import { inject } from '@app/core/container/inject';
import { PlayerStageType } from '@app/core/training/playerStage';
import { tStr } from '@app/core/translation/tStr';
import { action, autorun } from 'mobx';
import type { WorkoutPlayerController } from '../../controller/WorkoutPlayerController';
import { toRedIvePrecision } from '../../course/courseRules';
import type { LiveIntervalSummary } from '../../figures/liveIntervals';
import { UIPlayerStageType, WorkoutPlayerControlMessageType } from '../../messages';
import { ModeBehavior, type ModeBehaviorFactory, type WorkoutEnd } from '../ModeBehavior';
import type { PlayerStatus } from './groupEvents';
import { type GroupNetworkManager, GroupNetworkManagerStub } from './GroupNetworkManager';

export class GroupModeBehaviorFactory implements ModeBehaviorFactory {
  /**
   * The behaviours made by one factory share this link, and inactivating any of them disposes it.
   */
  constructor(private readonly link: GroupNetworkManager = inject(GroupNetworkManagerStub)) {}

  async init(): Promise<void> {}

  create(controller: WorkoutPlayerController): GroupModeBehavior {
    return new GroupModeBehavior(controller, this.link);
  }
}

/** The ride follows the group's master. Only in a ramp test does each rider stop and resume for themselves. */
export class GroupModeBehavior extends ModeBehavior {
  override readonly mode = 'group';
  override readonly canExtendWarmup = false;
  override readonly isSeekAllowed = false;
  override readonly isMinimalModeAllowed = false;
  override readonly permitRampTestIntro = false;
  /**
   * Null is included, so closing is also held up before the ride has started; closeApp then lifts
   * the block.
   */
  override readonly stagesBlockingAppClose = [null, PlayerStageType.Running, PlayerStageType.Paused];

  constructor(
    ride: WorkoutPlayerController,
    private readonly link: GroupNetworkManager,
  ) {
    super(ride);
  }

  get isMaster(): boolean {
    return this.link.isMaster;
  }

  override get entertainPlayPauseProposal(): boolean {
    return !this.ride.isSpectating;
  }

  /**
   * Without being master a rider can resume a paused ramp test but not start one, since the stage
   * is null before the start.
   */
  override get isPlayAllowed(): boolean {
    return this.isMaster || (this.ride.isRampTest && this.ride.stage === UIPlayerStageType.Paused);
  }

  override get isPauseAllowed(): boolean {
    return this.isMaster || (this.ride.isRampTest && !this.ride.countdown.isCountingDown);
  }

  /**
   * In an ordinary workout the ride goes on when a rider navigates away, except for a master whose
   * countdown is running.
   */
  override get pausesDueToNavigation(): boolean {
    return this.ride.isRampTest || (this.isMaster && this.ride.countdown.isCountingDown);
  }

  override get isWorkoutTextSoundEnabled(): boolean {
    return false;
  }

  override activate(): void {
    const { ride, link, cleanUps } = this;
    // The handler may change several observables. As an action it lets the reactions run once it
    // has finished, not halfway through.
    link.remoteMasterStatusEventListener = action((status) => this.onRemoteMasterStatusEvent(status));
    // Clean-ups run in the order in which they are added, so no status can arrive through this
    // listener while the rest is taken down.
    cleanUps.add(() => {
      link.remoteMasterStatusEventListener = null;
      link.dispose();
    });
    cleanUps.add(autorun(() => ride.playPause.onSpectatorMode(ride.isSpectating)));
    cleanUps.add(() => ride.playPause.onSpectatorMode(false));
    // The status is built inside the autorun, so a change in any observable it reads reports a new
    // one.
    cleanUps.add(autorun(() => link.onPlayerStatusChanged(this.playerStatus)));
    cleanUps.add(autorun(() => ride.layout.setKeyboardInputDisabled(!ride.member.hideGroupWorkoutGuide)));
    ride.playPause.setIsP2pAllowedByBehavior(false);
  }

  /**
   * This is the tick that the status shares as nextTick, so riders compare the same number that
   * the next play starts from.
   */
  override getPlayProposalTick(): number {
    return this.ride.reportedNextTick ?? 0;
  }

  override debugSeekToEnd(): void {
    this.ride.send({ type: WorkoutPlayerControlMessageType.Seek, tick: this.tickBeforeEnd });
  }

  override onEnd(): WorkoutEnd {
    return {
      modalTitle: tStr('Leave Workout'),
      pause: false,
      requiresRampTestEndHandling: !this.ride.isSpectating,
      finalize: () => this.link.requestLeaveWorkout(),
    };
  }

  override closeApp(): void {
    this.link.requestLeaveWorkout();
    // Must come before closing, because a ride that has not started blocks it in this mode.
    this.ride.context.setCloseBlocked(false);
    this.ride.ending.closeApp();
  }

  override onDeviceStateChanged(): void {
    this.link.onDeviceStateChanged(this.ride.deviceState);
  }

  override onTick(tick: number): void {
    const { course } = this.ride;
    // Without a course the link is given null instead of a tick.
    this.link.onTick(course && { tick, target: toRedIvePrecision(course.targetPowerAtTickUnrounded(tick)) });
  }

  override onUpdateIntervalSummary(summary: LiveIntervalSummary): void {
    this.link.onUpdateIntervalSummary(summary);
  }

  /**
   * With other riders present, the first discard turns the rider into a spectator; a second one
   * then lets them leave.
   */
  override onDiscardingIncompleteRampTest(): void {
    if (this.ride.isSpectating || this.link.riders === 0) this.ride.canLeaveGroupRampTest = true;
    else this.ride.isSpectating = true;
  }

  private get playerStatus(): PlayerStatus {
    const { countdown, stage, reportedNextTick, ftpPrompt, figures } = this.ride;
    return {
      countdownSeconds: countdown.seconds,
      hasCountdownCompletedOnce: countdown.hasCompletedOnce,
      isCountingDown: countdown.isCountingDown,
      stage,
      nextTick: reportedNextTick,
      testResult: ftpPrompt.testResult,
      liveFtp: figures.rollingFtpSuggestionCalculator?.suggestedFtp ?? null,
    };
  }

  private onRemoteMasterStatusEvent(master: PlayerStatus | null): void {
    const { ride } = this;
    // A spectator follows nothing, so this also keeps the dialog of spectate from coming up again
    // with the next status.
    if (ride.isSpectating || !master) return;
    // The stage is read once. The checks below use its value from before the countdown is told of
    // the status.
    const { stage, isRampTest, logger } = ride;
    const [ourTick, masterTick] = [ride.reportedNextTick ?? 0, master.nextTick ?? 0];
    // Someone who joins after the test has begun, say with the master at tick 120, must not be
    // moved into the middle of it. Returning here skips the countdown and both syncs.
    if (isRampTest && stage === null && master.stage !== null && masterTick > 0) return this.spectate();

    ride.countdown.onRemoteMasterStatusEvent(master);
    // Ticks are aligned just until this ride starts; a difference that arises later is left alone.
    // With ours at 0 and the master's at 120, the player is told to seek to 120, and this happens
    // before a remote play is passed on.
    if (stage === null && masterTick !== ourTick) {
      logger.logWithoutIndexing(`Sync nextTick with master (us:${ourTick} them:${masterTick}`);
      ride.figures.deleteTicksAfter(master.nextTick ?? -1);
      ride.send({ type: WorkoutPlayerControlMessageType.Seek, tick: masterTick });
    }
    // In a ramp test the master's stage counts until this rider has started. Of the master's
    // stages, Paused and Running have an effect; others are merely logged.
    if (master.stage !== stage && (!isRampTest || stage === null)) {
      logger.logWithoutIndexing(`Sync stage with master (us: ${stage} them:${master.stage})`);
      if (master.stage === UIPlayerStageType.Paused) ride.playPause.onRemotePause();
      if (master.stage === UIPlayerStageType.Running) ride.playPause.onRemotePlay();
    }
  }

  private spectate(): void {
    this.ride.isSpectating = true;
    this.ride.modal.ask({
      title: tStr('Test in Progress'),
      text: tStr(
        "This Ramp Test has already started. You can spectate, but you won't be able to participate in this test.",
      ),
      primaryActionText: tStr('Okay'),
    });
  }
}

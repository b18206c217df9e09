import { BasicTimer } from '@app/core/tools/BasicTimer';
import { makeAutoObservable, reaction } from 'mobx';
import { type Observable, Subject } from 'rxjs';
import { type PlayPauseProposal, PlayPauseReason } from '../messages';
import type { PlayerDeviceState } from '../PlayerDeviceState';

const START_CADENCE = 50;
/** Without a cadence sensor the rider has to hold this power for this long. A short push on a pedal starts no ride. */
const START_WATTS = 20;
const START_WATTS_MILLISECONDS = 3000;
const FORGIVEN_DROPOUT_SECONDS = 2;
/** A coasting flywheel gives power for up to twenty seconds, but pedals that stand still this long have stopped. */
const COASTING_MILLISECONDS = 2000;

/** Turns pedalling, presses on buttons and commands of a group's master into proposals to play or pause. Observable. */
export class PlayPause {
  private readonly proposals = new Subject<PlayPauseProposal>();
  /** Proposals from pedalling repeat with every reading while their condition holds. */
  readonly wantsToPlayPause$: Observable<PlayPauseProposal> = this.proposals;
  isPedalingAboveThreshold = false;

  private isPedaling = false;
  private timePowerMetThreshold: number | null = null;
  /** Null until the pedals have turned: some trainers always report a cadence of 0. */
  private lastTurnAt: number | null = null;
  // While one of these is set, pedalling does not undo what the rider has just chosen with a button.
  private isWaitingForStopPedaling = false;
  private isWaitingForPedaling = false;
  private isP2pEnabledByMember = false;
  private isP2pAllowedByBehavior = true;
  private isSpectatorMode = false;
  private isPedalDevicePresent = false;
  /** Runs while neither power nor cadence is read. */
  private readonly nullTimer = new BasicTimer(FORGIVEN_DROPOUT_SECONDS);
  private readonly stopWatching: () => void;

  constructor(private readonly getNow: () => number) {
    this.stopWatching = reaction(
      () => this.nullTimer.finished,
      (finished) => finished && !this.isWaitingForPedaling && this.pause(PlayPauseReason.Pedaling),
    );
    makeAutoObservable(this, {}, { deep: false });
  }

  get isP2pAllowed(): boolean {
    return this.isP2pAllowedByBehavior && this.isP2pEnabledByMember && !this.isSpectatorMode;
  }

  get isPedalToPlayAvailable(): boolean {
    return this.isP2pAllowed && this.isPedalDevicePresent && !this.isWaitingForStopPedaling;
  }

  onDeviceState(state: PlayerDeviceState): void {
    const { nullTimer } = this;
    const [cadence, now] = [state.cadence ?? 0, this.getNow()];
    if (state.cadence === null) this.lastTurnAt = null;
    else if (cadence > 0) this.lastTurnAt = now;
    const isCoasting = this.lastTurnAt !== null && now - this.lastTurnAt > COASTING_MILLISECONDS;
    const power = isCoasting ? 0 : (state.instantaneousPower ?? 0);
    const isSilent = state.cadence === null && state.instantaneousPower === null;
    this.isPedaling = cadence > 0 || power > 0;
    this.isPedalDevicePresent = state.isPedalingAvailable;

    if (this.isPedaling) nullTimer.reset();
    else if (isSilent && !nullTimer.isCountingDown && !nullTimer.finished) nullTimer.startCountdown();

    if (this.isPedaling) this.isWaitingForPedaling = false;
    else this.isWaitingForStopPedaling = false;

    this.timePowerMetThreshold = power >= START_WATTS ? (this.timePowerMetThreshold ?? now) : null;
    const powerHeldFor = now - (this.timePowerMetThreshold ?? now);
    this.isPedalingAboveThreshold = cadence >= START_CADENCE || powerHeldFor > START_WATTS_MILLISECONDS;

    if (this.isPedalingAboveThreshold && !this.isWaitingForStopPedaling) this.play(PlayPauseReason.Pedaling);
    else if (!this.isPedaling && !this.isWaitingForPedaling && !nullTimer.isCountingDown) {
      this.pause(PlayPauseReason.Pedaling);
    }
  }

  onManualPlay(): void {
    // If the cadence sensor has failed, the ride goes on by power alone.
    this.lastTurnAt = null;
    this.isWaitingForPedaling = !this.isPedaling;
    this.play(PlayPauseReason.Manual);
  }

  onManualPause(payload?: string): void {
    this.isWaitingForStopPedaling = this.isPedaling;
    this.pause(PlayPauseReason.Manual, payload);
  }

  onRemotePlay(): void {
    this.play(PlayPauseReason.RemoteMaster);
  }

  onRemotePause(): void {
    this.pause(PlayPauseReason.RemoteMaster);
  }

  onMemberP2pSetting(isEnabled: boolean): void {
    this.isP2pEnabledByMember = isEnabled;
  }

  onSpectatorMode(isSpectating: boolean): void {
    this.isSpectatorMode = isSpectating;
  }

  setIsP2pAllowedByBehavior(isAllowed: boolean): void {
    this.isP2pAllowedByBehavior = isAllowed;
  }

  doNotRequireCompleteStopBeforePlayingOneTimeOnly(): void {
    this.isWaitingForStopPedaling = false;
  }

  dispose(): void {
    this.stopWatching();
    this.nullTimer.reset();
  }

  private play(reason: PlayPauseReason): void {
    this.propose({ playPause: true, reason });
  }

  private pause(reason: PlayPauseReason, payload?: string): void {
    this.propose({ playPause: false, reason, payload });
  }

  private propose(proposal: PlayPauseProposal): void {
    if (proposal.reason !== PlayPauseReason.Pedaling || this.isP2pAllowed) this.proposals.next(proposal);
  }
}

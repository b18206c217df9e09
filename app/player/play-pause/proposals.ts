// Decides which proposals to play or pause take effect.

import { PlayerStageType } from '@app/core/training/playerStage';
import { tStr } from '@app/core/translation/tStr';
import type { WorkoutPlayerController } from '../controller/WorkoutPlayerController';
import { type PlayPauseProposal, PlayPauseReason, WorkoutPlayerControlMessageType as Control } from '../messages';
import type { CountdownEvent } from './RideCountdown';

/** The payload of a pause that an in-ride page has caused. */
export const PAUSED_BY_NAVIGATION = 'initiated-by-navigation-target-change';

export function onCountdown(ride: WorkoutPlayerController, { second, source }: CountdownEvent): void {
  if (second > 0) {
    if (ride.isWaitingToPlay) ride.textController.showNonInstructionalText(String(second));
  } else if (source === 'local') {
    // The countdown has already been marked complete at this point, so this second pass through
    // onPlayProposed gets as far as Seek and Play if the other checks still hold. A remote zero
    // starts nothing here.
    onPlayProposed(ride, { playPause: true, reason: PlayPauseReason.Manual });
  }
}

export function onPlayProposed(ride: WorkoutPlayerController, proposal: PlayPauseProposal): void {
  const { behavior, countdown, noPowerWarning } = ride;
  const isFromMaster = proposal.reason === PlayPauseReason.RemoteMaster;
  if (!behavior.entertainPlayPauseProposal || !ride.isWaitingToPlay) return;
  if (ride.layout.navigationTarget !== null && !isFromMaster) return;
  // While the new FTP is revealed, neither pedalling nor a key may resume the step that the rider has failed.
  if (ride.ftpPrompt.isShowingFtpPrompt) return;
  if (proposal.reason === PlayPauseReason.Pedaling && !ride.seekLogic.isPlayAllowed) return;
  if (noPowerWarning.hasNoPowerWarning && !isFromMaster) return noPowerWarning.displayNoPowerWarning();

  logAcceptance(ride, proposal);
  // A master's play completes the local countdown at once, so both checks below let it through
  // without a wait.
  if (isFromMaster) countdown.skipCountdown();
  // Pedalling proposes again with every reading. Without this line each proposal would reach
  // startCountdown, which begins again at 6, and steady pedalling would hold back the start.
  if (countdown.isCountingDown) return;
  if (!countdown.hasCompletedOnce) return countdown.startCountdown();
  ride.textController.showNonInstructionalText(tStr('Workout Started'));
  ride.send({ type: Control.Seek, tick: behavior.getPlayProposalTick() });
  ride.send({ type: Control.Play });
}

export function onPauseProposed(ride: WorkoutPlayerController, proposal: PlayPauseProposal): void {
  const { countdown, playerStage, textController } = ride;
  const isFromMaster = proposal.reason === PlayPauseReason.RemoteMaster;
  if (!ride.behavior.entertainPlayPauseProposal) return;
  // Each rider of a group ends a ramp test at their own limit, not at the master's.
  if (isFromMaster && ride.isRampTest && ride.stage !== null) return;

  if (countdown.isCountingDown) textController.clearNonInstructionalText();
  // Comes before the stage check, so that a pause during the countdown stops it even if the ride
  // is not running yet and no Pause is sent.
  countdown.cancelCountdown();
  // A master's pause goes through in every stage but Paused, even before the start. Other pauses
  // need a running ride, which drops the repeated proposals of a rider who stands still.
  if (isFromMaster ? playerStage === PlayerStageType.Paused : playerStage !== PlayerStageType.Running) return;

  logAcceptance(ride, proposal);
  ride.send({ type: Control.Pause });
  textController.showNonInstructionalText(tStr('Workout Paused'), 'pause');
  if (!ride.isRampTest) return;
  // Other pauses of a ramp test, such as pedals that have stopped, ask whether the current phase
  // is over.
  if (proposal.payload !== PAUSED_BY_NAVIGATION) ride.rampTest.handleRampTestEnd();
  else ride.logger.logWithoutIndexing('Not displaying modal because pause was done for a navigation request');
}

function logAcceptance(ride: WorkoutPlayerController, proposal: PlayPauseProposal): void {
  ride.logger.logWithoutIndexing(`Accepting play/pause proposal: ${JSON.stringify(proposal)}`);
}

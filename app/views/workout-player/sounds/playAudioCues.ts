/*
 * Turns ride state into sound through MobX reactions, which fire when a condition changes, not on
 * every tick. Two conditions decide when a cue is due, and handlers then choose or suppress it; a
 * third reaction pauses and resumes the tones with the ride.
 */
import { PlayerStageType } from '@app/core/training/playerStage';
import type { WorkoutPlayerController } from '@app/player/controller/WorkoutPlayerController';
import { UIPlayerStageType } from '@app/player/messages';
import { reaction } from 'mobx';
import type { PlayerServices } from '../model/PlayerServices';
import { CUES } from './cues';

const WARNING_SECONDS = 3;
/** An interval cue is still sounding for this long. */
const INTERVAL_CUE_SPACING_MS = 3500;
/** Instructions that follow each other more closely are one chain, and only the first of them sounds. */
const TEXT_CUE_SPACING_MS = 15_000;

/** Sounds the end of each interval and the start of an instruction, until the returned function is called. */
export function playAudioCues(ride: WorkoutPlayerController, { platform, logger }: PlayerServices): () => void {
  const { tones } = platform;
  let lastIntervalCueAt = -Infinity;
  let lastTextAt = -Infinity;

  const play = (cue: keyof typeof CUES) => {
    try {
      // A sound that fails is logged and must not disturb the ride.
      tones.play(CUES[cue], ride.audioVolume);
    } catch (failure) {
      logger.log('sound effect failed', failure);
    }
  };
  const onIntervalEnding = () => {
    // The final cue ignores the spacing.
    if (ride.display.isOnLastInterval) return play('end');
    if (performance.now() - lastIntervalCueAt <= INTERVAL_CUE_SPACING_MS) return;
    lastIntervalCueAt = performance.now();
    play(ride.display.isNextIntervalIncrease ? 'up' : 'down');
  };
  const onInstruction = () => {
    if (performance.now() - lastTextAt > TEXT_CUE_SPACING_MS) play('text');
    // Updated even when silent, so a chain keeps extending: of instructions at 0, 10 and 20
    // seconds, only the first sounds.
    lastTextAt = performance.now();
  };

  const watchers = [
    reaction(
      () => isIntervalCueDue(ride),
      (isDue) => isDue && onIntervalEnding(),
    ),
    reaction(
      () => isTextCueDue(ride),
      (isDue) => isDue && onInstruction(),
    ),
    reaction(
      () => ride.playerStage === PlayerStageType.Paused,
      (isPaused) => {
        // Leaving the pause for a stage other than running resumes nothing.
        if (isPaused) tones.pause();
        else if (ride.playerStage === PlayerStageType.Running) tones.resume();
      },
    ),
  ];
  return () => {
    for (const stop of watchers) stop();
    tones.release();
  };
}

function isIntervalCueDue(ride: WorkoutPlayerController): boolean {
  const { tickToDisplay, currentIntervalSummary: interval } = ride;
  if (!ride.isWorkoutIntervalSoundEnabled || ride.stage !== UIPlayerStageType.Running) return false;
  // With an end at tick 300, this holds only at tick 297.
  return tickToDisplay !== null && interval?.endTick === tickToDisplay + WARNING_SECONDS;
}

function isTextCueDue({ isWorkoutTextSoundEnabled, text }: WorkoutPlayerController): boolean {
  return isWorkoutTextSoundEnabled && text !== null && text.isInstructionalText && text.text.trim() !== '';
}

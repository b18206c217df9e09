/*
 * Works out the stage of a ride from its present stage and one event. The function keeps no state,
 * so the caller has to hold the result and pass it in again. A stage of undefined stands for a
 * ride that has not begun.
 */
import { type PlayerStageState, PlayerStageType, WorkoutCompletionType } from '@app/core/training/playerStage';

export enum InternalEventType {
  PLAY_REQUESTED = 'PLAY_REQUESTED',
  PAUSE_REQUESTED = 'PAUSE_REQUESTED',
  END_TICK_REACHED = 'END_TICK_REACHED',
  DISCARD_REQUESTED = 'DISCARD_REQUESTED',
  SAVE_REQUESTED = 'SAVE_REQUESTED',
  RAMP_TEST_COOLDOWN_CREATED = 'RAMP_TEST_COOLDOWN_CREATED',
}

const { Running, Paused, WorkoutComplete, Discarded } = PlayerStageType;

/** The stage after an event. An event that changes nothing returns the very same record. */
export function nextStage(current: PlayerStageState, event: InternalEventType): PlayerStageState {
  const { stage } = current;
  switch (event) {
    // Saving and discarding apply from any stage, even a completed one.
    case InternalEventType.SAVE_REQUESTED:
      return { stage: WorkoutComplete, completionType: WorkoutCompletionType.UserRequested };
    case InternalEventType.DISCARD_REQUESTED:
      return { stage: Discarded };
    case InternalEventType.PLAY_REQUESTED:
      return stage === undefined || stage === Paused ? { stage: Running } : current;
    case InternalEventType.PAUSE_REQUESTED:
      return stage === undefined || stage === Running ? { stage: Paused } : current;
    // Only a running ride can reach its end, so a ride already saved keeps its completion type.
    case InternalEventType.END_TICK_REACHED:
      return stage === Running
        ? { stage: WorkoutComplete, completionType: WorkoutCompletionType.EndTickReached }
        : current;
    // The cool-down leaves the stage alone.
    case InternalEventType.RAMP_TEST_COOLDOWN_CREATED:
      return current;
  }
}

export enum PlayerStageType {
  Running = 0,
  Paused = 1,
  WorkoutComplete = 2,
  Disposed = 3,
  Discarded = 4,
}

export enum WorkoutCompletionType {
  EndTickReached = 0,
  UserRequested = 1,
}

export interface PlayerStageState {
  /** A ride has no stage until its first play or pause. */
  readonly stage?: PlayerStageType;
  /** Only a complete workout has this. */
  readonly completionType?: WorkoutCompletionType;
}

/** The layout of the player's screen. */
export enum PlayerMode {
  Normal = 0,
  Minimal = 1,
}

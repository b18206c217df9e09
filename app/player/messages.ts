// The controller and the player share no state. The controller sends control messages; the player answers with output
// messages.

import type { PlayerStageType } from '@app/core/training/playerStage';
import type { WorkoutDataPoint } from '@app/formats/ride-file/CyclingData';
import type { CourseReader, TargetPowerSample } from '@app/formats/workout-file/CourseReader';
import type { ExtendInterval } from '@app/formats/workout-file/extensions';
import type { PlayerDeviceState } from './PlayerDeviceState';
import type { WorkoutInfo } from './rideArguments';

export enum WorkoutPlayerControlMessageType {
  Play = 'PLAY',
  Pause = 'PAUSE',
  Dispose = 'DISPOSE',
  Discard = 'DISCARD',
  Save = 'SAVE',
  ExtendIntervalRequested = 'EXTEND_INTERVAL',
  IntensityChangeRequested = 'INTENSITY_CHANGE',
  CreateRampTestCooldown = 'CREATE_RAMP_TEST_COOLDOWN',
  FtpPromptResponse = 'FTP_PROMPT_RESPONSE',
  Seek = 'SEEK',
}

export interface ExtendIntervalRequest {
  readonly undo: boolean;
  /** In seconds; 0 for an undo. */
  readonly duration: number;
  /** The tick that was shown when the rider asked. */
  readonly requestedAtTick: number;
  readonly isWarmupExtendable: boolean;
}

export interface IntensityChangeRequest {
  readonly percentChange: number;
  /** The new intensity in percent. */
  readonly value: number;
}

export interface FtpPromptResponse {
  readonly accept: boolean;
  readonly recommendedFtp: number;
}

export type WorkoutPlayerControlMessage =
  | { readonly type: WorkoutPlayerControlMessageType.Play }
  | { readonly type: WorkoutPlayerControlMessageType.Pause }
  | { readonly type: WorkoutPlayerControlMessageType.Dispose }
  | { readonly type: WorkoutPlayerControlMessageType.Discard }
  | { readonly type: WorkoutPlayerControlMessageType.Save }
  | ({ readonly type: WorkoutPlayerControlMessageType.ExtendIntervalRequested } & ExtendIntervalRequest)
  | ({ readonly type: WorkoutPlayerControlMessageType.IntensityChangeRequested } & IntensityChangeRequest)
  | { readonly type: WorkoutPlayerControlMessageType.CreateRampTestCooldown; readonly cooldownFtp: number }
  | ({ readonly type: WorkoutPlayerControlMessageType.FtpPromptResponse } & FtpPromptResponse)
  | { readonly type: WorkoutPlayerControlMessageType.Seek; readonly tick: number };

export enum WorkoutPlayerOutputMessageType {
  WORKOUT_LOADED = 'WORKOUT_LOADED',
  TICK = 'TICK',
  STAGE = 'STAGE',
  COURSE_CHANGED = 'COURSE_CHANGED',
  EXTEND_INTERVAL_COMMITTED = 'EXTEND_INTERVAL_COMMITTED',
  GUID_CREATED = 'GUID_CREATED',
  PREVIOUSLY_RECORDED_DATA = 'PREVIOUSLY_RECORDED_DATA',
  NEXT_TICK = 'NEXT_TICK',
  DISPOSED = 'DISPOSED',
}

export interface WorkoutLoaded {
  readonly workoutInfo: WorkoutInfo;
  /** The last tick that was played before the ride was resumed. */
  readonly currentTick: number | undefined;
  readonly guid: string;
}

export interface PlayedTick {
  readonly tick: number;
  /** Not rounded. */
  readonly targetWatts: TargetPowerSample;
  readonly deviceState: PlayerDeviceState;
  readonly workoutText: string | null;
}

export interface OutputPayloads {
  [WorkoutPlayerOutputMessageType.WORKOUT_LOADED]: WorkoutLoaded;
  [WorkoutPlayerOutputMessageType.TICK]: PlayedTick;
  /** The player also pauses by itself, when the device has slept. */
  [WorkoutPlayerOutputMessageType.STAGE]: PlayerStageType | undefined;
  [WorkoutPlayerOutputMessageType.COURSE_CHANGED]: CourseReader;
  [WorkoutPlayerOutputMessageType.EXTEND_INTERVAL_COMMITTED]: ExtendInterval;
  [WorkoutPlayerOutputMessageType.GUID_CREATED]: string;
  [WorkoutPlayerOutputMessageType.PREVIOUSLY_RECORDED_DATA]: readonly WorkoutDataPoint[];
  [WorkoutPlayerOutputMessageType.NEXT_TICK]: number;
  [WorkoutPlayerOutputMessageType.DISPOSED]: undefined;
}

export type WorkoutPlayerOutputMessage<Type extends keyof OutputPayloads = keyof OutputPayloads> = {
  [Each in Type]: { readonly type: Each; readonly payload: OutputPayloads[Each] };
}[Type];

/** The stage as the screen sees it. Group rides exchange these texts. */
export enum UIPlayerStageType {
  Running = 'Running',
  Paused = 'Paused',
  FtpPrompt = 'FtpPrompt',
  WorkoutComplete = 'WorkoutComplete',
  Disposed = 'Disposed',
  Discarded = 'Discarded',
}

export enum PlayPauseReason {
  Pedaling = 0,
  Manual = 1,
  RemoteMaster = 2,
}

export interface PlayPauseProposal {
  /** True asks to play, false to pause. */
  readonly playPause: boolean;
  readonly reason: PlayPauseReason;
  /** A text that the caller of a manual pause may give. It is passed through unchanged. */
  readonly payload?: string;
}

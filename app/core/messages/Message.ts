import type { StoredDay } from '../dates/StoredDay';
import type { Locale } from '../enumerations';
import type { LogInfo } from '../logging/LogInfo';
import type { PlayerMode, PlayerStageState } from '../training/playerStage';
import type { KnownBusValues } from './KnownBusValues';
import type { MessageTypes } from './MessageTypes';

export interface SyncMessageMetadata {
  /** The name of the entity type that is synchronised. */
  readonly name: string;
  readonly isCalendarRelated: boolean;
}

export interface SyncProgress {
  readonly complete: number;
  readonly total: number;
  readonly inProgress: number;
  /** From 0 to 1. */
  readonly percentage: number;
  readonly message?: string | null;
}

/** The fields of each type of message. A type that is not listed has none. */
interface Payloads {
  [MessageTypes.DidLogin]: { id: number };
  [MessageTypes.LocaleChanged]: { locale: Locale };
  [MessageTypes.TrackedAction]: { value: { readonly action: string; readonly value?: unknown } };
  [MessageTypes.BusValue]: { gateName: KnownBusValues; payload: unknown };
  [MessageTypes.AskBusValue]: { gateName: KnownBusValues };

  /** Every field of these two is null when the ride is unloaded. */
  [MessageTypes.PreviewRideIsLoaded]: { workoutRecordId: string | null; workoutId: number | null };
  [MessageTypes.RideIsLoaded]: { workoutRecordId: string | null; workoutId: number | null; workoutName: string | null };
  [MessageTypes.RideStarted]: { workoutRecordId: string };
  [MessageTypes.WorkoutRecordProcessingComplete]: { workoutRecordId: string };
  [MessageTypes.RideStageChanged]: { stage: PlayerStageState };
  [MessageTypes.MinimalModeToggle]: { mode: PlayerMode };
  [MessageTypes.FloatingText]: { text: { readonly text: string } | null | undefined };
  /** The value is true while the survey after a ride is shown. */
  [MessageTypes.ElicitingUserInput]: { value: boolean };
  [MessageTypes.ScheduledActivity]: { scheduledDate: StoredDay };

  [MessageTypes.SyncAction]: { name: string; op: 'Started' | 'Completed' };
  [MessageTypes.SyncStarted]: { metadata: SyncMessageMetadata };
  [MessageTypes.SyncProgress]: { metadata: SyncMessageMetadata; info: SyncProgress };
  [MessageTypes.SyncCompleted]: { metadata: SyncMessageMetadata };
  [MessageTypes.SyncLogs]: { numRetries: number };
  [MessageTypes.SyncAppDataZips]: { numRetries: number };

  [MessageTypes.WriteLog]: { tag: string; message: string; indexWithLogEntries: boolean | null };
  [MessageTypes.StartNewLogFile]: { memberId: number | null };
  [MessageTypes.CompleteLogs]: { logs: readonly LogInfo[] };
  [MessageTypes.ProcessIosLogsPayload]: { paths: readonly string[] };

  [MessageTypes.NativeExternalWorkoutsUpdated]: { data: unknown };
  [MessageTypes.NativeDummyEvent]: { data: unknown };
  [MessageTypes.NativeWorkoutKitAuthStateUpdated]: { data: unknown };
}

type Messages = {
  [Type in MessageTypes]: Readonly<{ type: Type } & (Type extends keyof Payloads ? Payloads[Type] : unknown)>;
};

/** A message of the given type. Without a type it is any message, told apart by its `type` field. */
export type Message<Type extends MessageTypes = MessageTypes> = Messages[Type];

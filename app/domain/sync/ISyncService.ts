import { Token } from '@app/core/container/Token';
import type { DateTime } from '@app/core/dates/DateTime';
import type { SynchronizedMemberSettingKeys } from '../settings/MemberSettingKey';

export enum SyncState {
  Stopped = 0,
  Running = 1,
  /** Some command has found rows to pull, send or delete. */
  Productive = 2,
}

export enum SyncActionName {
  FitnessThreshold = 'FitnessThreshold',
  Full = 'Full',
  ImageGeneration = 'Image Generation',
  Log = 'Logs',
  Member = 'Member',
  MemberSetting = 'Member Setting',
  PostRide = 'Post Ride',
  Prime = 'Prime',
  Rungmark = 'Rungmark',
  PushAppZips = 'PushAppZips',
  ResyncRide = 'Resync Ride',
  ResyncSurveyOptions = 'Resync Survey Options',
  SurveyResponse = 'Survey Responses',
  WorkoutFavorite = 'Workout Favorites',
  Translation = 'Translations',
  Workout = 'Workouts',
  RidegradesRole = 'RidegradesRole',
  CustomPlanPhases = 'CustomPlanPhases',
}

/** Names a row of the web service and tells when it last changed. */
export interface RowStub {
  readonly id: number | string;
  readonly updated: DateTime;
}

/** What the synchronisation is doing. Observable. */
export interface ISyncStatus {
  readonly state: SyncState;
  /** Nothing is synchronised while a ride is loaded. */
  readonly isRiding: boolean;
  readonly currentSyncAction: SyncActionName | null;
  /** The table that last reported progress, and how far it has come in percent. */
  readonly currentSyncMetadata: { readonly name: string; readonly isCalendarRelated: boolean } | null;
  readonly currentSyncPercentage: number;
  /** True once the first, short synchronisation of this launch has ended, even if it failed. */
  readonly isPrimeSyncComplete: boolean;
  readonly isFullSyncInProgress: boolean;
  readonly isCalendarSyncing: boolean;
  readonly isCustomPlanPhasesSyncInProgress: boolean;
  readonly isRidegradesRoleSyncInProgress: boolean;
  readonly isRidegradesRoleSyncComplete: boolean;
}

/**
 * Synchronises this device with the web service, one action at a time. Each call resolves with whether its action
 * ran to its end. A call with a time-out (15 seconds by default) rejects with "timed out", and its action still runs.
 */
export interface ISyncService extends ISyncStatus {
  /** The first call of a launch begins with `syncPrime`. */
  syncFull(): Promise<boolean>;
  /** Fetches the weeks around today ahead of everything else. */
  syncPrime(): Promise<boolean>;
  /** Uploads the ride and, ten seconds later, synchronises everything. */
  syncPostRide(id: string, ftpChanged: boolean, timeout?: number): Promise<boolean>;
  /** Calls that come close together end in one run. All of them resolve with true when its turn is over. */
  syncMember(timezoneUpdated?: boolean): Promise<boolean>;
  syncMemberSetting(key: SynchronizedMemberSettingKeys, highPriority?: boolean): Promise<boolean>;
  /** Sends one ride again, or its deletion. An older copy than the web service's is brought up to date instead. */
  resyncRide(id: string, timeout?: number): Promise<boolean>;
  /** Brings one ride up to date, unless it has changes that are yet to be sent. Resolves with false at once while offline. */
  refreshRide(id: string, timeout?: number): Promise<boolean>;
  syncSurveyResponses(): Promise<boolean>;
  syncWorkoutFavorites(): Promise<boolean>;
  syncRungmarks(): Promise<boolean>;
  syncFitnessThresholds(): Promise<boolean>;
  syncCustomPlanPhases(): Promise<boolean>;
  resyncSurveyOptions(stubs: readonly RowStub[], timeout?: number): Promise<boolean>;
  syncRidegradesRole(): Promise<boolean>;
  syncTranslations(): Promise<boolean>;
  /** Resolves with false also when only one of its tables has failed. */
  syncWorkouts(): Promise<boolean>;
  /** Stops the running action and drops the waiting ones. */
  cancel(reason: string): void;
}

export const ISyncServiceType = Token.for<ISyncService>('ISyncService');

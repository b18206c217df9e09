import { HttpClient } from '@app/api/HttpClient';
import { OnlineService } from '@app/api/OnlineService';
import { inject } from '@app/core/container/inject';
import { MessageTypes } from '@app/core/messages/MessageTypes';
import { onReturn } from '@app/core/messages/onReturn';
import { ICredentialServiceType } from '@app/core/session/ICredentialService';
import { withTimeOut } from '@app/core/tools/timing';
import type { SynchronizedMemberSettingKeys } from '@app/domain/settings/MemberSettingKey';
import { type ISyncService, type RowStub, SyncActionName, SyncState } from '@app/domain/sync/ISyncService';
import { AxiosHeaders, type AxiosResponse } from 'axios';
import { makeObservable, observable, reaction, runInAction } from 'mobx';
import type { ActionSettings } from './commands/Settings';
import { pause, SyncPauses, SyncThrottlingStrategy, SyncThroughputStrategy, type Throughput } from './pacing';
import { Backoff } from './queue/Backoff';
import type { QueueEntry } from './queue/SyncActionQueue';
import { SyncStatus } from './queue/SyncStatus';
import { ThrottledAction } from './queue/ThrottledAction';

const REQUEST_TIME_OUT = 60_000;
const CALLER_TIME_OUT = 15_000;

type LoadAction = QueueEntry['loadAction'];

const load =
  (name: keyof typeof import('./actions')): LoadAction =>
  async () =>
    (await import('./actions'))[name];

/**
 * The one place to ask for a synchronisation. What cannot be sent stays marked in the database, and is tried again for
 * as long as the application runs, and at the next sign-in or start.
 */
export class SyncService extends SyncStatus implements ISyncService {
  static readonly singleton = true;

  private isFirstAppLoad = true;
  private isRoleSyncOwed = false;
  private isRetrying = false;
  /** Of the levels that this device has or is fetching; below zero until the web service has told it. */
  private levelsVersion = -1;
  private readonly memberSync: ThrottledAction<boolean>;

  constructor(
    private readonly client = inject(HttpClient),
    private readonly online = inject(OnlineService),
    private readonly credentials = inject(ICredentialServiceType),
    private readonly throttling = inject(SyncThrottlingStrategy),
    private readonly throughput = inject(SyncThroughputStrategy),
    private readonly pauses = inject(SyncPauses),
  ) {
    super();
    makeObservable<this, 'isRetrying'>(this, { isRetrying: observable });
    this.memberSync = new ThrottledAction(
      (timezoneUpdated) => this.enqueueAction(load('MemberSyncAction'), { timezoneUpdated }, 'Member sync'),
      this.pauses.memberSync,
    );
  }

  /** From now on, synchronises by itself, for instance when the connection returns or a ride has ended. */
  init(): void {
    const { messageBus, runner } = this;
    const retry = new Backoff(() => this.retry(), this.pauses.retry, this.pauses.retry);
    this.client.cachedInstance.defaults.timeout = REQUEST_TIME_OUT;
    this.client.addResponseSniffer((response) => this.logResponse(response));
    this.client.addResponseSniffer((response) => this.followLevels(response));

    onReturn(messageBus, (wasAwayLong) => void this.catchUp(wasAwayLong));
    // For example after a ride was discarded, which may have been uploaded already if it was repaired after a crash.
    messageBus.subscribe(MessageTypes.SyncExecuteFull, () => void this.catchUp(true));
    // The web service may have made the change nevertheless.
    messageBus.subscribe(MessageTypes.ChangeUnanswered, () => {
      runner.isBehind = true;
      retry.request();
    });
    messageBus.subscribe(MessageTypes.ElicitingUserInput, ({ value }) => this.throttling.setWait(value));
    messageBus.subscribe(MessageTypes.RideIsLoaded, ({ workoutRecordId }) => {
      runner.onRideIsLoaded(workoutRecordId);
      if (!runner.isRiding && runner.isWorkLeft) void this.catchUp();
    });
    messageBus.subscribe(MessageTypes.SyncAction, ({ name, op }) => {
      if (name === SyncActionName.Full && op === 'Started') runner.isBehind = false;
    });
    reaction(
      () => this.state === SyncState.Stopped && !this.isRetrying,
      (isIdle) => isIdle && this.isRetryDue && retry.request(),
    );
    // Without the growing waits, a request that breaks the connection each time would cause one run after another.
    const reconnection = new Backoff(() => this.catchUp(), this.pauses.reconnection);
    reaction(
      () => this.online.isOnline,
      (isOnline) => isOnline && this.credentials.isAuthorized && reconnection.request(),
    );
  }

  /** The first one after a start waits in its place in the queue until `begin` has resolved. */
  async syncFull(begin?: Promise<void>): Promise<boolean> {
    this.logger.log('syncFull');
    if (this.isFirstAppLoad) {
      if (!(await this.enqueuePrime(begin))) return false;
      this.isFirstAppLoad = false;
      await this.generatePrimeImages();
    }
    this.setProgress(null, 0);
    const executed = await this.enqueueAction(load('FullSyncAction'), {}, 'Full sync');
    if (executed) void this.generateImages();
    return executed;
  }

  async syncPrime(): Promise<boolean> {
    this.logger.log('syncPrime');
    const executed = await this.enqueuePrime();
    if (executed) void this.generatePrimeImages();
    return executed;
  }

  syncPostRide(id: string, ftpChanged: boolean, timeout = CALLER_TIME_OUT): Promise<boolean> {
    this.logger.log('syncPostRide', { id, ftpChanged, timeout });
    const settings = { entityId: id, ftpChanged };
    return withTimeOut(this.enqueueAction(load('PostRideSyncAction'), settings, 'Post-ride sync', true), timeout);
  }

  syncMember(timezoneUpdated = false): Promise<boolean> {
    this.logger.log('syncMember', { timezoneUpdated });
    return this.memberSync.invoke(timezoneUpdated);
  }

  syncMemberSetting(id: SynchronizedMemberSettingKeys, priority = false): Promise<boolean> {
    this.logger.log('syncMemberSetting', { id });
    return this.enqueueAction(load('MemberSettingSyncAction'), { entityId: id }, 'MemberSetting sync', priority);
  }

  resyncRide(id: string, timeout = CALLER_TIME_OUT): Promise<boolean> {
    this.logger.log('resyncRide', { id, timeout });
    return withTimeOut(this.enqueueAction(load('ReSyncRideAction'), { entityId: id }, 'Re-sync ride'), timeout);
  }

  async refreshRide(id: string, timeout = CALLER_TIME_OUT): Promise<boolean> {
    this.logger.log('refreshRide', { id, timeout });
    if (!this.online.isOnline) return false;
    return withTimeOut(this.enqueueAction(load('RefreshRideAction'), { entityId: id }, 'Refresh ride', true), timeout);
  }

  syncSurveyResponses(): Promise<boolean> {
    this.logger.log('syncSurveyResponses');
    return this.enqueueAction(load('SurveyResponseSyncAction'), {}, 'Survey response sync', true);
  }

  syncWorkoutFavorites(): Promise<boolean> {
    this.logger.log('syncWorkoutFavorites');
    return this.enqueueAction(load('WorkoutFavoriteSyncAction'), {}, 'Workout favorite sync', true);
  }

  syncRungmarks(): Promise<boolean> {
    this.logger.log('syncRungmarks');
    return this.enqueueAction(load('RungmarkSyncAction'), {}, 'Rungmarks sync', true);
  }

  syncFitnessThresholds(): Promise<boolean> {
    this.logger.log('syncFitnessThresholds');
    return this.enqueueAction(load('FitnessThresholdSyncAction'), {}, 'Fitness Thresholds sync', true);
  }

  syncCustomPlanPhases(): Promise<boolean> {
    this.logger.log('syncCustomPlanPhases');
    return this.enqueueAction(load('CustomPlanPhasesSyncAction'), {}, 'Custom Plans Phases sync', true);
  }

  resyncSurveyOptions(stubs: readonly RowStub[], timeout = CALLER_TIME_OUT): Promise<boolean> {
    this.logger.log('resyncSurveyOptions', { stubs, timeout });
    const run = this.enqueueAction(load('ReSyncSurveyOptionsAction'), { stubs }, 'Missing SurveyOption sync');
    return withTimeOut(run, timeout);
  }

  /** Tables have been emptied for this action and caches wait for it, so it is run later if it is refused now. */
  async syncRidegradesRole(): Promise<boolean> {
    this.logger.log('syncRidegradesRole');
    const executed = await this.enqueueAction(load('RidegradesRoleSyncAction'), {}, 'Ridegrades role sync');
    this.isRoleSyncOwed = !executed;
    return executed;
  }

  syncTranslations(): Promise<boolean> {
    this.logger.log('syncTranslations');
    return this.enqueueAction(load('TranslationSyncAction'), {}, 'Translation sync', true);
  }

  syncWorkouts(): Promise<boolean> {
    this.logger.log('syncWorkouts');
    return this.enqueueAction(load('WorkoutSyncAction'), {}, 'Workouts sync', true);
  }

  generateImages(): Promise<boolean> {
    const loadAction = async () => (await import('./pictures/ImageGenerationAction')).ImageGenerationAction;
    return this.enqueueAction(loadAction, {}, 'Image Generation');
  }

  archiveLogs(): Promise<boolean> {
    this.logger.log('archiveLogs');
    const loadAction = async () => (await import('./logs/logActions')).MobileLogsArchiveAction;
    return this.enqueueAction(loadAction, {}, 'Archive Logs');
  }

  uploadArchivedLogs(): Promise<boolean> {
    this.logger.log('uploadLogs');
    const loadAction = async () => (await import('./logs/logActions')).MobileLogsUploadAction;
    return this.enqueueAction(loadAction, {}, 'Upload Archive Logs');
  }

  syncLogs(numRetries = 0): Promise<boolean> {
    this.logger.log('syncLogs');
    const loadAction = async () => (await import('./logs/logActions')).LogsSyncAction;
    return this.enqueueAction(loadAction, { numRetries }, 'Logs sync');
  }

  syncAppDataZips(numRetries = 0): Promise<boolean> {
    this.logger.log('syncAppDataZips');
    const loadAction = async () => (await import('./logs/logActions')).PushAppZipsAction;
    return this.enqueueAction(loadAction, { numRetries }, 'App Data Zips sync');
  }

  cancel(reason: string): void {
    this.logger.log('cancel', { reason });
    this.runner.cancel(reason);
  }

  /** For a tab that has lost the database. What is unsent stays marked there, for the tab that has it now. */
  stop(): void {
    this.runner.stop('another tab has the database');
  }

  setThroughput(level: Throughput): void {
    this.throughput.throughput = level;
  }

  enqueueAction(loadAction: LoadAction, settings: ActionSettings, debugName: string, priority = false) {
    return this.runner.enqueue({ loadAction, settings, debugName }, priority);
  }

  private enqueuePrime(begin?: Promise<void>): Promise<boolean> {
    const loadAction: LoadAction = async () => {
      await begin;
      return load('PrimeSyncAction')();
    };
    return this.enqueueAction(loadAction, {}, 'Prime sync', true);
  }

  private async generatePrimeImages(): Promise<void> {
    await pause(this.pauses.primeImages);
    await this.generateImages();
  }

  /** A full synchronisation follows the member's when one is due, or when earlier work was left undone. */
  private async catchUp(isFullSyncDue = false): Promise<void> {
    await this.syncMember();
    if (this.isRoleSyncOwed) await this.syncRidegradesRole();
    if (isFullSyncDue || this.runner.isBehind) await this.syncFull();
  }

  /** No retry is needed during a ride, while signed out or offline: the end of each of these starts the next run. */
  private get isRetryDue(): boolean {
    return this.runner.isWorkLeft && !this.isRiding && this.credentials.isAuthorized && this.online.isOnline;
  }

  private async retry(): Promise<void> {
    if (!this.isRetryDue) return;
    runInAction(() => (this.isRetrying = true));
    try {
      await this.catchUp();
    } finally {
      runInAction(() => (this.isRetrying = false));
    }
  }

  /**
   * Whatever has moved the levels, on this device or on another, the next answer tells. After a start, the first full
   * synchronisation fetches them.
   */
  private followLevels({ headers }: AxiosResponse): void {
    const version = Number(AxiosHeaders.from(headers as AxiosHeaders).get('Velantor-Levels') ?? -1);
    if (this.isRiding || version <= this.levelsVersion) return;
    const isFirst = this.levelsVersion < 0;
    this.levelsVersion = version;
    if (isFirst) return;
    // An answer that is shared for a moment may still hold the earlier levels.
    this.client.resetCache();
    void this.syncRungmarks();
  }

  private logResponse({ config: { method, url, meta, cache, forceUpdate } }: AxiosResponse): void {
    if (meta?.duration === undefined) return;
    const note = cache && !forceUpdate ? '(response possibly cached locally)' : '';
    this.logger.logWithoutIndexing(method?.toUpperCase(), url, note, `${meta.duration}ms`);
  }
}

import { EndpointService } from '@app/api/environment/EndpointService';
import { Container } from '@app/core/container/Container';
import { inject } from '@app/core/container/inject';
import { TaggedLogger } from '@app/core/logging/TaggedLogger';
import { MessageBus } from '@app/core/messages/MessageBus';
import { MessageTypes } from '@app/core/messages/MessageTypes';
import { ICredentialServiceType } from '@app/core/session/ICredentialService';
import { SecureStoreType } from '@app/core/system/platformTokens';
import { SystemInfoProvider } from '@app/core/system/SystemInfoProvider';
import { IDbConnectionType } from '@app/data/connection/IDbConnection';
import { FileSystem } from '@app/data/files/FileSystem';
import { isFullyMigrated } from '@app/data/migrations/isFullyMigrated';
import { MigrationsFailed } from '@app/data/migrations/MigrationsFailed';
import { browserAppState } from '@platform/app-state/browserAppState';
import { onUnhandledError } from '@platform/errors/onUnhandledError';
import { reloadPage } from '@platform/page/page';
import { StorageUnavailable } from '@platform/storage/StorageUnavailable';
import { ZipArchiver } from '@platform/zip/ZipArchiver';
import { makeAutoObservable, runInAction } from 'mobx';
import { initCrashReporting } from '../crash-reporting/initCrashReporting';
import { LoggingFromMessageBus } from '../logging/LoggingFromMessageBus';
import { NativeEventLogger } from '../logging/NativeEventLogger';
import { BootstrapperProgress } from './BootstrapperProgress';
import { checkForXamarin, hasEarlierEdition, isFreshInstall, unzipWorkouts } from './packagedWorkouts';
import { isCatalogueOf, refreshCatalogueOfOtherEnvironment } from './refreshCatalogueOfOtherEnvironment';

const migrationLoader = (container: Container) => async () =>
  (await import('./migrationRunnerOf')).migrationRunnerOf(container);

/**
 * Everything between the opened storage and the first screen. A step that fails stops the launch, says why, and is the
 * first to run when the rider tries again.
 */
export class LaunchSequence {
  readonly progress = new BootstrapperProgress();
  ready = false;
  failure: unknown = null;

  private isFresh = false;
  private readonly remaining: (() => Promise<unknown> | void)[] = [
    () => this.startLogging(),
    () => this.openSecrets(),
    () => this.endpoints.init(),
    () => this.followAppState(),
    () => this.credentials().init(),
    () => initCrashReporting(this.credentials(), this.systemInfo, this.messageBus),
    () => this.lookForWork(),
  ];
  private readonly installation = [
    () => checkForXamarin(this.fileSystem),
    () => this.installWorkouts(),
    () => this.migrate(),
    () => this.refreshCatalogue(),
  ];

  constructor(
    private readonly endpoints = inject(EndpointService),
    // These are lazy because they construct the HTTP client, which must not happen before the environment has been
    // read.
    private readonly credentials = inject.lazy(ICredentialServiceType),
    private readonly systemInfo = inject(SystemInfoProvider),
    private readonly messageBus = inject(MessageBus),
    private readonly fileSystem = inject(FileSystem),
    private readonly archiver = inject(ZipArchiver),
    private readonly connection = inject(IDbConnectionType),
    private readonly loadMigrationRunner = migrationLoader(inject(Container)),
    private readonly logWriter = inject(LoggingFromMessageBus),
    private readonly nativeEvents = inject(NativeEventLogger),
    private readonly logger = inject(TaggedLogger, 'Bootstrapper'),
    private readonly secrets = inject(SecureStoreType),
  ) {
    makeAutoObservable<this, 'isFresh'>(this, { isFresh: false }, { deep: false });
  }

  async run(): Promise<void> {
    this.failure = null;
    try {
      while (this.remaining.length > 0) {
        await this.remaining[0]!();
        this.remaining.shift();
      }
      runInAction(() => (this.ready = true));
    } catch (failure) {
      this.logger.log('The launch was stopped:', failure);
      runInAction(() => (this.failure = failure));
    }
  }

  /**
   * Migrations that failed are tried again at the next launch; the application works meanwhile. Without the secure store
   * the rider may only have to log in.
   */
  get canContinue(): boolean {
    return this.failure instanceof MigrationsFailed || this.failure instanceof StorageUnavailable;
  }

  tryAgain(): void {
    // Another page may get the answer that this one does not.
    if (this.failure instanceof StorageUnavailable) reloadPage();
    else void this.run();
  }

  continueWithoutFailedStep(): Promise<void> {
    this.remaining.shift();
    return this.run();
  }

  private startLogging(): void {
    this.logWriter.init();
    this.nativeEvents.init();
    onUnhandledError((error) => this.logger.log('Unhandled error:', error));
  }

  /** An entry that cannot be read counts as none. But where the browser does not answer at all, the rider can help. */
  private async openSecrets(): Promise<void> {
    await this.secrets.get('memberId').catch((failure: unknown) => {
      if (failure instanceof StorageUnavailable) throw failure;
    });
  }

  private followAppState(): void {
    browserAppState.onChange((state) => {
      const type = state === 'active' ? MessageTypes.AppActivated : MessageTypes.AppDeactivated;
      void this.messageBus.publish({ type });
    });
  }

  /** Nearly every start finds everything in place, so all is looked up at once. */
  private async lookForWork(): Promise<void> {
    const looks = [
      hasEarlierEdition(this.fileSystem).then((isThere) => !isThere),
      isFreshInstall(this.fileSystem).then((isFresh) => !isFresh),
      isFullyMigrated(this.connection),
      isCatalogueOf(this.connection, this.endpoints.endpointOverride),
    ];
    // The step that a failed look belongs to tells what is wrong.
    const isInPlace = (await Promise.allSettled(looks)).every((look) => look.status === 'fulfilled' && look.value);
    if (isInPlace) this.progress.setIsMigrating(false);
    else this.remaining.push(...this.installation);
  }

  private async installWorkouts(): Promise<void> {
    this.isFresh = await isFreshInstall(this.fileSystem);
    if (!this.isFresh) return;
    this.progress.setIsUnzipping(true);
    try {
      await unzipWorkouts(this.fileSystem, this.archiver, this.progress.setUnzipProgress);
    } finally {
      this.progress.setIsUnzipping(false);
    }
  }

  private async migrate(): Promise<void> {
    const runner = (await isFullyMigrated(this.connection)) ? null : await this.loadMigrationRunner();
    if (runner && (await runner.anyPendingMigrations())) {
      this.progress.setIsMigrating(true);
      runner.subscribeToUpdates(this.progress.setMigrateProgress);
      await runner.executePendingMigrations();
      runner.unsubscribeToUpdates(this.progress.setMigrateProgress);
      if (await runner.anyPendingMigrations()) throw new MigrationsFailed('Some migrations are still pending');
    }
    this.progress.setIsMigrating(false);
  }

  private async refreshCatalogue(): Promise<void> {
    if (this.isFresh) return;
    await refreshCatalogueOfOtherEnvironment(this.connection, this.endpoints.endpointOverride).catch(
      (failure: unknown) =>
        this.logger.log('The catalogue of the other environment stays until the next launch:', failure),
    );
  }
}

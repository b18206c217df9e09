import { BaseUrlProvider } from '@app/api/environment/BaseUrlProvider';
import { HttpClient } from '@app/api/HttpClient';
import { INoticeServiceType, type Notice } from '@app/api/INoticeService';
import { MobileOnlineService } from '@app/api/MobileOnlineService';
import { Container } from '@app/core/container/Container';
import { MessageBus } from '@app/core/messages/MessageBus';
import { MessageTypes } from '@app/core/messages/MessageTypes';
import {
  LaunchLinksType,
  LocalNetworkType,
  NetworkInfoType,
  SecureStoreType,
  TimerFactoryType,
} from '@app/core/system/platformTokens';
import { SystemInfoProvider } from '@app/core/system/SystemInfoProvider';
import { xmlValidator, XmlValidtorType } from '@app/core/tools/xmlValidator';
import { MobileDbConnection } from '@app/data/connection/MobileDbConnection';
import { FileSystem } from '@app/data/files/FileSystem';
import { MobileFileSystem } from '@app/data/files/MobileFileSystem';
import { MemberService } from '@app/domain/member/MemberService';
import { InitialRouteService } from '@app/domain/session/InitialRouteService';
import { IRouteNavigatorType } from '@app/domain/session/IRouteNavigator';
import { LoginService } from '@app/domain/session/LoginService';
import { MobileCredentialService } from '@app/domain/session/MobileCredentialService';
import { OnboardingService } from '@app/domain/session/OnboardingService';
import { IMemberSettingServiceType } from '@app/domain/settings/IMemberSettingService';
import { startServices } from '@app/shell/launch/initApp';
import { bindStorage } from '@app/shell/registrations/bindStorage';
import { configureContainer } from '@app/shell/registrations/configureContainer';
import { MobileSystemInfoProvider } from '@app/shell/system/MobileSystemInfoProvider';
import { SyncPauses } from '@app/sync/pacing';
import { SyncService } from '@app/sync/SyncService';
import { browserDeviceInfo } from '@platform/device-info/browserDeviceInfo';
import type { DeviceInfo } from '@platform/device-info/DeviceInfo';
import type { LaunchLinks } from '@platform/launch-link/browserLaunchLinks';
import type { LocalNetwork } from '@platform/local-network/LocalNetwork';
import type { NetworkInfo, NetworkState } from '@platform/network/NetworkInfo';
import type { SecureStore } from '@platform/secure-store/SecureStore';
import type { SqliteConnection } from '@platform/sqlite/SqliteConnection';
import { openMemoryStorage } from '@platform/storage/openMemoryStorage';
import type { Storage } from '@platform/storage/Storage';
import { ThreadTimers } from '@platform/timers/ThreadTimers';
import type { TimerHandle, Timers } from '@platform/timers/Timers';
import { ZipArchiver } from '@platform/zip/ZipArchiver';
import { onTestFinished } from 'vitest';
import { buildPackagedData } from '../packaging/buildPackagedData';
import { buildSeedDatabase } from '../packaging/buildSeedDatabase';

/** What stays on a device when the application ends. */
export interface TestDisk {
  readonly database: MobileDbConnection;
  readonly files: FileSystem;
  readonly secrets: SecureStore;
  readonly storage: Storage;
  readonly handle: SqliteConnection;
}

let seed: Promise<Uint8Array> | undefined;
let packaged: ReturnType<typeof buildPackagedData> | undefined;

interface DiskOptions {
  /** Adds the rows and the files of the packaged catalogue. */
  readonly workouts?: boolean;
  /** The exported database of another device, in place of a new one. */
  readonly database?: Uint8Array;
}

/** The disk of a new installation. */
export async function newTestDisk({ workouts = false, database }: DiskOptions = {}): Promise<TestDisk> {
  const data = workouts ? await (packaged ??= buildPackagedData()) : null;
  const storage = await openMemoryStorage();
  const handle = await storage.openDatabase(
    '/databases/container.sqlite',
    async () => database ?? data?.['www/container.sqlite'] ?? (seed ??= buildSeedDatabase()),
  );
  const files = new MobileFileSystem(storage.files);
  if (data) await new ZipArchiver(storage.files).extract(data['www/Workouts.zip']!, files.resolve(''));
  return { database: new MobileDbConnection(handle), files, secrets: secretsInMemory(), storage, handle };
}

export interface TestDeviceOptions {
  /** The device's time zone, which need not be the member's. */
  readonly timezone?: string;
  readonly links?: LaunchLinks;
  /** What a start does before the storage is open. */
  readonly beforeStorage?: (container: Container) => Promise<void>;
  /** Replaces further bindings before any service is built. */
  readonly configure?: (container: Container) => void;
  /** It is opened before the tests of a file, which then have to end it. */
  readonly isShared?: boolean;
}

export const retryAtOnce = (container: Container) => void (container.get(SyncPauses).retry = 10);

function refuse(): never {
  throw new Error('The test that opened this device is over');
}

/**
 * The application without its screens, against the web service at the address: the real composition root with its
 * services started, and only the platform's edges replaced. Nobody is signed in yet. A sign-in starts no full
 * synchronisation unless the test calls `syncAtEverySignIn`, and what fails is tried again by itself only with
 * `configure: retryAtOnce`.
 */
export async function openTestDevice(address: string, disk?: TestDisk, options: TestDeviceOptions = {}) {
  disk ??= await newTestDisk();
  const container = configureContainer(new Container());
  const network = new TestNetwork();
  const timers = new EndingTimers();
  bindPlatform(container, disk, network, timers, options);
  container.rebind(BaseUrlProvider).toConstant({ get: () => address });
  await options.beforeStorage?.(container);
  bindStorage(container, disk.storage, disk.handle);
  // The test and every run share one connection, so that their transactions wait for each other.
  container.rebind(MobileDbConnection).toConstant(disk.database);
  container.rebind(FileSystem).toConstant(disk.files);
  container.rebind(SyncPauses).toConstant({
    memberSync: 10,
    postRide: 10,
    primeImages: 0,
    userInput: 0,
    reconnection: 10,
    retry: 3_600_000,
    beforeBatch: [0, 0, 0],
  });
  const screen = recordScreen(container);
  options.configure?.(container);

  const bus = container.get(MessageBus);
  const logs: string[] = [];
  const trackedActions: { action: string; value?: unknown }[] = [];
  bus.subscribe(MessageTypes.WriteLog, (message) => void logs.push(JSON.stringify(message)));
  bus.subscribe(MessageTypes.TrackedAction, ({ value }) => void trackedActions.push(value));
  startServices(container);
  const client = container.get(HttpClient);
  const online = container.get(MobileOnlineService);
  const members = container.get(MemberService);
  /** What stays in memory must neither reach the web service of a later test, nor set timers on that test's clock. */
  const end = () => {
    client.addRequestSniffer(refuse);
    online.setServerIsAvailableDebug(true);
    timers.end();
    // It reads the clock every minute, and would keep the whole device with its database in memory.
    clearInterval(members['minuteTimer']);
  };
  if (!options.isShared) onTestFinished(end);

  return {
    ...screen,
    container,
    disk,
    network,
    bus,
    logs,
    trackedActions,
    client,
    online,
    end,
    login: container.get(LoginService),
    sync: container.get(SyncService),
    credentials: container.get(MobileCredentialService),
    members,
    settings: container.get(IMemberSettingServiceType),
    onboarding: container.get(OnboardingService),
    initialRoute: container.get(InitialRouteService),
  };
}

export type TestDevice = Awaited<ReturnType<typeof openTestDevice>>;

/**
 * Starts the application anew on the device's disk and signs the stored member in. The earlier run is taken off the
 * network, but its timers go on.
 */
export async function restart(device: TestDevice, options?: TestDeviceOptions): Promise<TestDevice> {
  device.network.setConnected(false);
  const next = await openTestDevice(device.container.get(BaseUrlProvider).get(), device.disk, options);
  await next.login.autoLogIn();
  return next;
}

const EMPTY_NETWORK: LocalNetwork = {
  browse: () => () => {},
  connect: () => ({ write() {}, destroy() {} }),
};

function bindPlatform(
  container: Container,
  disk: TestDisk,
  network: NetworkInfo,
  timers: Timers,
  options: TestDeviceOptions,
): void {
  const { timezone = 'Europe/Oslo', links = { getInitialLink: () => null, addListener: () => {} } } = options;
  const device: DeviceInfo = {
    ...browserDeviceInfo,
    locales: () => [{ languageTag: 'en-US', languageCode: 'en' }],
    onLocalesChanged: () => () => {},
    timeZone: () => timezone,
  };
  container.rebind(SecureStoreType).toConstant(disk.secrets);
  container.rebind(LaunchLinksType).toConstant(links);
  container.rebind(LocalNetworkType).toConstant(EMPTY_NETWORK);
  container.rebind(NetworkInfoType).toConstant(network);
  // The strict check needs the browser's parser.
  container.rebind(XmlValidtorType).toConstant(xmlValidator(false));
  container.rebind(TimerFactoryType).toConstant(timers);
  container
    .rebind(SystemInfoProvider)
    .toDynamic(() => new MobileSystemInfoProvider(undefined, undefined, undefined, device))
    .asSingleton();
}

/** Collects the routes that the rider was led to and the notices that were raised and not taken back. */
function recordScreen(container: Container) {
  const shown: unknown[] = [];
  const notices: Notice[] = [];
  container.rebind(INoticeServiceType).toConstant({
    show(notice) {
      notices.push(notice);
      return () => void notices.splice(notices.indexOf(notice), 1);
    },
  });
  container.rebind(IRouteNavigatorType).toConstant({
    navigate: (...to) => void shown.push(to),
    navigateToRootRoute: (...to) => void shown.push(to),
    resetNavigationState: ({ routes }) => void shown.push(routes),
  });
  return { shown, notices };
}

class EndingTimers extends ThreadTimers {
  private isOver = false;

  override setTimeout(name: string, ms: number, callback: () => void): TimerHandle {
    return super.setTimeout(name, ms, () => {
      if (!this.isOver) callback();
    });
  }

  end(): void {
    this.isOver = true;
  }
}

class TestNetwork implements NetworkInfo {
  private isConnected = true;
  private readonly listeners = new Set<(state: NetworkState) => void>();

  async fetch(): Promise<NetworkState> {
    return { isConnected: this.isConnected };
  }

  addEventListener(listener: (state: NetworkState) => void): () => void {
    this.listeners.add(listener);
    return () => this.listeners.delete(listener);
  }

  /** Changes what the device reports. Requests that are sent regardless still arrive. */
  setConnected(isConnected: boolean): void {
    this.isConnected = isConnected;
    for (const listener of this.listeners) listener({ isConnected });
  }
}

function secretsInMemory(): SecureStore {
  const entries = new Map<string, string>();
  return {
    get: async (key) => entries.get(key) ?? null,
    set: async (key, value) => void entries.set(key, value),
    remove: async (key) => void entries.delete(key),
  };
}

import { watchAvailability } from '@app/api/watchAvailability';
import { LoggingToMessageBus } from '@app/core/logging/LoggingToMessageBus';
import { TaggedLogger } from '@app/core/logging/TaggedLogger';
import { MessageTypes } from '@app/core/messages/MessageTypes';
import { LaunchLinksType, SecureStoreType } from '@app/core/system/platformTokens';
import { EntityChangeManager } from '@app/data/changes/EntityChangeManager';
import { MobileEntityChangeManager } from '@app/data/changes/MobileEntityChangeManager';
import { type IDbConnection, IDbConnectionType } from '@app/data/connection/IDbConnection';
import { runMigrations } from '@app/data/migrations/runMigrations';
import { registerRepositories } from '@app/data/repositories/registerRepositories';
import { MemberService } from '@app/domain/member/MemberService';
import { registerDomainServices } from '@app/domain/registerDomainServices';
import { InitialRouteService } from '@app/domain/session/InitialRouteService';
import { IRouteNavigatorType } from '@app/domain/session/IRouteNavigator';
import { LoginService } from '@app/domain/session/LoginService';
import { MobileCredentialService } from '@app/domain/session/MobileCredentialService';
import { OnboardingService } from '@app/domain/session/OnboardingService';
import { IMemberSettingServiceType } from '@app/domain/settings/IMemberSettingService';
import { SyncService } from '@app/domain/sync/SyncService';
import type { LaunchLinks } from '@platform/launch-link/LaunchLinks';
import type { SecureStore } from '@platform/secure-store/SecureStore';
import { connectForTest } from './connectForTest';
import { oldestDatabase } from './databases';

/** What stays on a device when the application ends. */
export interface TestDisk {
  readonly database: IDbConnection;
  readonly secrets: SecureStore;
}

export async function newTestDisk(): Promise<TestDisk> {
  const database = await oldestDatabase();
  await runMigrations(database);
  await database.executeSql('DELETE FROM Member');
  const entries = new Map<string, string>();
  const secrets: SecureStore = {
    get: async (key) => entries.get(key) ?? null,
    set: async (key, value) => void entries.set(key, value),
    remove: async (key) => void entries.delete(key),
  };
  return { database, secrets };
}

/** For tests: the application without its screens, on a device of its own, as its shell would start it. */
export async function openTestDevice(address: string, disk: TestDisk, links?: LaunchLinks) {
  const road = connectForTest(address, { timezone: 'Europe/Oslo' });
  const { container, bus, client, online } = road;
  const logs: string[] = [];
  const shown: unknown[] = [];
  bus.subscribe(MessageTypes.WriteLog, (message) => logs.push(JSON.stringify(message)));

  container.bind(TaggedLogger).toDynamic(({ name }) => new TaggedLogger(name ?? '', new LoggingToMessageBus(bus)));
  container.bind(IDbConnectionType).toConstant(disk.database);
  container.bind(EntityChangeManager).to(MobileEntityChangeManager).asSingleton();
  registerRepositories(container);
  registerDomainServices(container);
  container.bind(SecureStoreType).toConstant(disk.secrets);
  container
    .bind(LaunchLinksType)
    .toConstant(links ?? { getInitialLink: () => null, addListener: () => () => undefined });
  container
    .rebind(SyncService)
    .toDynamic(() => new SyncService(10))
    .asSingleton();
  container.bind(IRouteNavigatorType).toConstant({
    navigate: (...to) => void shown.push(to),
    navigateToRootRoute: (...to) => void shown.push(to),
    resetNavigationState: ({ routes }) => void shown.push(routes),
  });

  watchAvailability(client, online);
  const login = container.get(LoginService);
  bus.subscribe(MessageTypes.RequestLogout, () => void login.logout());
  const sync = container.get(SyncService);
  sync.init();

  return {
    ...road,
    logs,
    /** Where the rider was led. */
    shown,
    login,
    sync,
    credentials: container.get(MobileCredentialService),
    members: container.get(MemberService),
    settings: container.get(IMemberSettingServiceType),
    onboarding: container.get(OnboardingService),
    initialRoute: container.get(InitialRouteService),
  };
}

export type TestDevice = Awaited<ReturnType<typeof openTestDevice>>;

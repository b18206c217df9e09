/*
 * Assembles the app's API services in a fresh container, with stubs for the platform and a fixed
 * base address, so that requests go to the web service under test. Notices and tracked actions are
 * collected in arrays that the caller receives live and can read after a request.
 */
import { BaseUrlProvider } from '@app/api/environment/BaseUrlProvider';
import { HttpClient } from '@app/api/HttpClient';
import { type Notice, INoticeServiceType } from '@app/api/INoticeService';
import { MobileOnlineService } from '@app/api/MobileOnlineService';
import { registerApiServices } from '@app/api/registerApiServices';
import { Container } from '@app/core/container/Container';
import { MessageBus } from '@app/core/messages/MessageBus';
import { MessageTypes } from '@app/core/messages/MessageTypes';
import { NetworkInfoType } from '@app/core/system/platformTokens';
import { SystemInfoProvider } from '@app/core/system/SystemInfoProvider';
import { onTestFinished } from 'vitest';

/** The Basic token of a name and a password. */
export function tokenOf(name: string, password: string): string {
  // With latin1, a character up to U+00FF becomes one byte: "é" gives one, where UTF-8 would give
  // two.
  return Buffer.from(`${name}:${password}`, 'latin1').toString('base64');
}

/** An HTTP client for the web service that runs at the address. */
export function connectForTest(address: string, systemInfo: Partial<SystemInfoProvider> = {}) {
  const container = new Container();
  const bus = new MessageBus();
  const notices: Notice[] = [];
  container.bind(MessageBus).toConstant(bus);
  container
    .bind(SystemInfoProvider)
    .toConstant({ agentString: 'Test', osName: 'android', ...systemInfo } as SystemInfoProvider);
  container.bind(INoticeServiceType).toConstant({ show: (notice) => (notices.push(notice), () => {}) });
  container.bind(NetworkInfoType).toConstant({
    fetch: async () => ({ isConnected: true }),
    addEventListener: () => () => {},
  });
  registerApiServices(container);
  // Replaced before the client is first resolved below, so that it is built with this address.
  container.rebind(BaseUrlProvider).toConstant({ get: () => address });

  const trackedActions: { action: string; value?: unknown }[] = [];
  // Subscribed before the client is resolved, so that actions tracked while it is being built are
  // kept too.
  bus.subscribe(MessageTypes.TrackedAction, ({ value }) => trackedActions.push(value));
  const client = container.get(HttpClient);
  const online = container.get(MobileOnlineService);
  // It would look for its web service for ever.
  onTestFinished(() => online.setServerIsAvailableDebug(true));
  return { container, client, bus, notices, trackedActions, online };
}

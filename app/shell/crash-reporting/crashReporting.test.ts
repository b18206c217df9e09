import { connectErrorReporter, sendError } from '@app/core/logging/errorReports';
import type { SystemInfoProvider } from '@app/core/system/SystemInfoProvider';
import type { CrashReports } from '@platform/crash-reports/CrashReports';
import { _resetGlobalState, observable, reaction, runInAction } from 'mobx';
import { afterEach, beforeEach, expect, type Mock, test, vi } from 'vitest';
import { initCrashReporting } from './initCrashReporting';

const RELEASE = {
  isRelease: true,
  raygunApiKey: 'key',
  appVersion: '5.2.0.17',
  appChannel: 'Production',
  gitCommitHash: '0123456789',
  framework: 'ReactNative',
  osName: 'android',
  agentString: 'agent',
} as SystemInfoProvider;

let credentials: { username: string | null };
let library: { [operation in keyof CrashReports]: Mock<CrashReports[operation]> };
const start = (info: SystemInfoProvider) => initCrashReporting(credentials, info, library);

beforeEach(() => {
  credentials = observable({ username: 'rider' as string | null });
  library = {
    configure: vi.fn(),
    setUser: vi.fn(),
    send: vi.fn(),
    onCrash: vi.fn(),
  };
});
afterEach(() => {
  connectErrorReporter(null);
  _resetGlobalState();
});

test('a debug build reports nothing and nobody', () => {
  start(Object.assign({}, RELEASE, { isRelease: false }));
  sendError(new Error('broken'));
  for (const operation of Object.values(library)) expect(operation).not.toHaveBeenCalled();
});

test('reports follow who is signed in', () => {
  start(RELEASE);
  runInAction(() => (credentials.username = null));
  expect(library.configure.mock.lastCall![0].tags).toEqual([
    'channel-Production',
    'framework-ReactNative',
    'platform-ReactNative-android',
  ]);
  expect(library.setUser.mock.calls).toEqual([
    [{ identifier: 'rider', uuid: 'agent', isAnonymous: false }],
    [{ identifier: 'anonymous', uuid: 'agent', isAnonymous: true }],
  ]);
});

test('a report holds neither the request that failed nor a password', () => {
  start(RELEASE);
  const token = btoa('rider:s3cret!');
  const failure = Object.assign(new Error(`refused: Basic ${token}`), {
    config: { headers: { Authorization: `Basic ${token}` } },
  });
  sendError(failure, { attempt: 2n, body: { password: 's3cret!' } });

  const [report] = library.send.mock.lastCall!;
  expect(report).toMatchObject({ name: 'Error', message: 'refused: Basic [removed]', customData: { attempt: '2' } });
  expect(JSON.stringify(report)).not.toMatch(new RegExp(`s3cret|${token}`));
});

test('an error that no code handles is reported', () => {
  start(RELEASE);
  library.onCrash.mock.lastCall![0](new TypeError('broken screen'));
  expect(library.send.mock.lastCall![0]).toMatchObject({ name: 'TypeError', message: 'broken screen' });
});

test('an error thrown in a watcher is reported with its name', () => {
  vi.spyOn(console, 'error').mockReturnValue();
  start(RELEASE);
  const stop = reaction(
    () => credentials.username,
    () => {
      throw new Error('broken watcher');
    },
    { name: 'member-watcher' },
  );
  runInAction(() => (credentials.username = 'other'));
  stop();
  expect(library.send.mock.lastCall![0]).toMatchObject({
    message: 'broken watcher',
    customData: { derivationName: 'member-watcher' },
  });
});

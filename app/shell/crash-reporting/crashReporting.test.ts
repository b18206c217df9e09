/*
 * Checks what reaches the crash-reporting library, which is replaced by mocks, when errors, users
 * and custom data pass through the application's error reporter. Each test starts the reporting
 * itself, with a release build unless it says otherwise, and then reads the recorded calls. The
 * reporter and the error handlers of MobX outlive a test, so they are reset after each one. The
 * last test covers the realtime events, which go through an HTTP client instead.
 */
import type { HttpClient } from '@app/api/HttpClient';
import { attachCustomData, connectErrorReporter, detachCustomData, sendError } from '@app/core/logging/errorReports';
import { BusValueProducer } from '@app/core/messages/BusValueProducer';
import { KnownBusValues } from '@app/core/messages/KnownBusValues';
import { MessageBus } from '@app/core/messages/MessageBus';
import type { SystemInfoProvider } from '@app/core/system/SystemInfoProvider';
import type { CrashReports } from '@platform/crash-reports/CrashReports';
import { _resetGlobalState, observable, reaction, runInAction } from 'mobx';
import { afterEach, beforeEach, expect, type Mock, test, vi } from 'vitest';
import { initCrashReporting } from './initCrashReporting';
import { RealtimeLoggingEndpoint } from './RealtimeLoggingEndpoint';
import { RealtimeLoggingService } from './RealtimeLoggingService';

/**
 * Holds just the fields that the code under test reads, hence the cast. The expected tags and
 * build below are made from these values.
 */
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
const start = (info: SystemInfoProvider, bus = new MessageBus()) =>
  initCrashReporting(credentials, info, bus, {}, library);

beforeEach(() => {
  // Observable, because the user is set in an autorun: with a plain object a change of the name
  // would go unnoticed.
  credentials = observable({ username: 'rider' as string | null });
  library = {
    configure: vi.fn(),
    setFilter: vi.fn(),
    setUser: vi.fn(),
    setCustomData: vi.fn(),
    send: vi.fn(),
    onCrash: vi.fn(),
  };
});
afterEach(() => {
  // Otherwise an error in a later test could still reach the library of an earlier one.
  connectErrorReporter(null);
  _resetGlobalState();
});

test('a debug build reports nothing and nobody', () => {
  // Copied into a new object, so that the shared release build stays as it is for the other tests.
  start(Object.assign({}, RELEASE, { isRelease: false }));
  sendError(new Error('broken'));
  attachCustomData('a', 1);
  // Not even configure or onCrash may be called, so the library is left wholly alone.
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
  // The first call comes from the start itself and the second from signing out. A name of null is
  // what makes the user anonymous.
  expect(library.setUser.mock.calls).toEqual([
    [{ identifier: 'rider', uuid: 'agent', isAnonymous: false }],
    [{ identifier: 'anonymous', uuid: 'agent', isAnonymous: true }],
  ]);
});

test('custom data is sent whole after every change', () => {
  const bus = new MessageBus();
  // Produced before the reporting starts: a value that is already on the bus must still arrive.
  new BusValueProducer(KnownBusValues.RaygunCustomData, bus).produce({ from: 'the bus' });
  start(RELEASE, bus);
  attachCustomData('a', 1);
  attachCustomData('b', 2);
  detachCustomData('a');
  // Each call replaces the data of the one before. The data from the bus is not merged with what
  // is attached, so it is gone from the second call on.
  expect(library.setCustomData.mock.calls).toEqual([[{ from: 'the bus' }], [{ a: 1 }], [{ a: 1, b: 2 }], [{ b: 2 }]]);
});

test('native code hears of the user and the data, and may hold a report back', () => {
  const native = { configure: vi.fn(), onBeforeSend: vi.fn(), setUser: vi.fn(), withCustomData: vi.fn() };
  initCrashReporting(credentials, RELEASE, new MessageBus(), native, library);
  attachCustomData('a', 1);
  expect(native.configure).toHaveBeenCalledOnce();
  // The callback itself becomes the filter, so its answer decides directly whether a report is
  // sent.
  expect(library.setFilter).toHaveBeenCalledWith(native.onBeforeSend);
  expect(native.setUser.mock.calls).toEqual(library.setUser.mock.calls);
  expect(native.withCustomData.mock.calls).toEqual([[{ a: 1 }]]);
});

test('a report holds neither the request that failed nor a password', () => {
  start(RELEASE);
  // The password is in the token too, in base64, where a search for the plain text would miss it.
  // Both forms are looked for below.
  const token = btoa('rider:s3cret!');
  const failure = Object.assign(new Error(`refused: Basic ${token}`), {
    config: { headers: { Authorization: `Basic ${token}` } },
  });
  // The bigint is there because JSON.stringify throws on one; the report has to carry it as the
  // text "2".
  sendError(failure, { attempt: 2n, body: { password: 's3cret!' } });

  const [report] = library.send.mock.lastCall!;
  expect(report).toMatchObject({ name: 'Error', message: 'refused: Basic [removed]', customData: { attempt: '2' } });
  // Searches the whole report, so it also covers the stack, which repeats the message, and the
  // config on the error, which must not be copied.
  expect(JSON.stringify(report)).not.toMatch(new RegExp(`s3cret|${token}`));
});

test('an error that no code handles is reported', () => {
  start(RELEASE);
  // Calls the handler that was registered at the start, in place of a real uncaught error.
  library.onCrash.mock.lastCall![0](new TypeError('broken screen'));
  expect(library.send.mock.lastCall![0]).toMatchObject({ name: 'TypeError', message: 'broken screen' });
});

test('an error thrown in a watcher is reported with its name', () => {
  // MobX also writes an error from a reaction to the console, which would clutter the output of
  // the tests.
  vi.spyOn(console, 'error').mockReturnValue();
  start(RELEASE);
  const stop = reaction(
    () => credentials.username,
    () => {
      throw new Error('broken watcher');
    },
    { name: 'member-watcher' },
  );
  // MobX catches what the watcher throws, so this line does not fail; the error comes out through
  // onReactionError, with the name of the reaction.
  runInAction(() => (credentials.username = 'other'));
  stop();
  expect(library.send.mock.lastCall![0]).toMatchObject({
    message: 'broken watcher',
    customData: { derivationName: 'member-watcher' },
  });
});

test('a realtime event carries the build, and losing it fails nobody', async () => {
  vi.spyOn(console, 'warn').mockReturnValue();
  // The first post succeeds and the second fails, in the order of the two calls below.
  const post = vi.fn().mockResolvedValueOnce({}).mockRejectedValueOnce(new Error('offline'));
  const service = new RealtimeLoggingService(new RealtimeLoggingEndpoint({ post } as unknown as HttpClient), RELEASE);
  await service.warn('slow', { version: 'mine', seconds: 9 });
  // The caller must not notice that the event was lost.
  await expect(service.error('lost')).resolves.toBeUndefined();

  const build = {
    channel: 'Production',
    commit: '0123456789',
    framework: 'ReactNative',
    os: 'android',
    version: '5.2.0.17',
  };
  // The third argument, which holds the abort signal, is left out of the comparison. The caller's
  // version "mine" has given way to that of the build.
  expect(post.mock.calls[0]!.slice(0, 2)).toEqual([
    'v1/realtime-logging/warn',
    { message: 'slow', data: { seconds: 9, ...build } },
  ]);
});

/*
 * Checks how the connection state falls and recovers, against a web service started anew for each
 * test. Requests go out through road.client, and the outcome is read from road.online, the tracked
 * actions and the notices. Only setTimeout is faked, so waiting periods are stepped by hand while
 * network traffic takes real time; hence the polling with vi.waitFor.
 */
import { type RunningService, startService } from '@service/startService';
import { connectForTest, tokenOf } from '@testing/connectForTest';
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';

let service: RunningService;
let road: ReturnType<typeof connectForTest>;

beforeEach(async () => {
  vi.spyOn(console, 'debug').mockImplementation(() => {});
  service = await startService();
  road = connectForTest(service.apiAddress);
  road.client.authToken = tokenOf('robin', 'up-the-long-hill');
  // Faked last, so that starting the service and connecting to it still run on real timers.
  vi.useFakeTimers({ toFake: ['setTimeout'] });
});

afterEach(async () => {
  // Real timers return first, so that stopping the service cannot hang on a timeout that nobody
  // advances.
  vi.useRealTimers();
  vi.restoreAllMocks();
  await service.stop();
});

/** Other tests in this worker may have left a search behind, for a web service of their own. */
const failedPings = () =>
  vi
    .mocked(console.debug)
    .mock.calls.filter(([line, reason]) => line === 'v1/ping' && reason.includes(`:${service.port}`)).length;
/**
 * Each poll moves the clock by 500 ms, so about four polls bring the next ping of the 2000 ms
 * period.
 */
const untilOnline = () =>
  vi.waitFor(
    async () => {
      await vi.advanceTimersByTimeAsync(500);
      expect(road.online.isOnline).toBe(true);
    },
    { interval: 10 },
  );
const changes = () =>
  road.trackedActions.filter(({ action }) => action === 'ConnectionStateChanged').map(({ value }) => value);

describe('a web service that goes and comes back', () => {
  it('is found again by itself, by one search', async () => {
    const { online, client } = road;
    expect(online.isOnline).toBe(true);
    const { port } = service;
    await service.stop();
    const requests = ['v4/members', 'v1/timezones', 'v4/members/date'].map((path) => client.get(path));
    expect((await Promise.allSettled(requests)).map(({ status }) => status)).toEqual([
      'rejected',
      'rejected',
      'rejected',
    ]);
    expect(online.isOnline).toBe(false);
    // The three failures share one loop, so one period brings one ping; a loop for each would log
    // three.
    await vi.advanceTimersByTimeAsync(2000);
    await vi.waitFor(() => expect(failedPings()).toBe(1), { interval: 10 });
    expect(online.isOnline).toBe(false);

    service = await startService({ port });
    // A ping accepts status 200 only, so this single 204 must leave the search running until the
    // next ping.
    service.faults.set('v1/ping', { status: 204, times: 1 });
    await untilOnline();
    expect(service.faults.take('GET', 'v1/ping')).toBeNull();
    // Each failed request publishes false, even when the state is false already; failed pings of
    // the search publish nothing.
    expect(changes()).toEqual([...Array(3).fill({ connectionState: false }), { connectionState: true }]);
    expect((await client.get('v4/members')).status).toBe(200);
  });

  it('counts as gone when it leaves a request and then a ping unanswered, long before the request times out', async () => {
    service.faults.set('v4/members', { hangs: true });
    // Just one ping is cut off: it marks the connection as lost, and the search then succeeds with
    // a later one.
    service.faults.set('v1/ping', { disconnects: true, times: 1 });
    void road.client.get('v4/members').catch(() => {});
    const isSent = expect.stringContaining('v4/members');
    await vi.waitFor(() => expect(console.debug).toHaveBeenCalledWith(isSent), { interval: 10 });
    await vi.advanceTimersByTimeAsync(7500);
    await vi.waitFor(() => expect(road.online.isOnline).toBe(false), { interval: 10 });
    await untilOnline();
  });

  it('counts as gone while a developer says so, without any search', async () => {
    const { online } = road;
    const timers = vi.getTimerCount();
    online.setServerIsAvailableDebug(true);
    expect(online.serverIsAvailable).toBe(false);
    // isLost stays false under the switch, so the reaction starts no loop and no timer is added.
    expect(vi.getTimerCount()).toBe(timers);
    online.setServerIsAvailableDebug(false);
    expect(online.isOnline).toBe(true);
  });

  it('is searched for when it was lost while a developer had it switched off', async () => {
    const { online } = road;
    online.setServerIsAvailableDebug(true);
    online.setConnectionAvailable(false);
    // With the switch off again the lost connection counts, isLost turns true and the reaction
    // starts the search.
    online.setServerIsAvailableDebug(false);
    expect(online.isOnline).toBe(false);
    await untilOnline();
  });
});

describe('before an edit', () => {
  it.each([
    { lost: 'nothing', notices: 0, mayEdit: true },
    { lost: 'network', notices: 1, mayEdit: false },
    { lost: 'server', notices: 0, mayEdit: false },
  ])('$notices notices tell that $lost is missing', async ({ lost, notices, mayEdit }) => {
    if (lost === 'network') road.online.networkStateChanged({});
    if (lost === 'server') road.online.setServerIsAvailable(false);
    expect(road.online.ensureOnline()).toBe(mayEdit);
    expect(road.notices).toHaveLength(notices);
  });
});

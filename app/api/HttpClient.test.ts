/*
 * Runs `HttpClient` against a web service that is started anew for each test, so that signing,
 * sharing, retries and clock correction are tried over real requests. A test sets a fault for a
 * path, sends requests through `road.client`, and then looks at the answers, the sniffers and the
 * actions that were published. Time is moved by raising `skipped`, which the mocked
 * `performance.now` adds to the real reading. Some tests also replace the default adapter of
 * axios, which the client looks up for each request it transmits.
 */
import { setClockCorrection } from '@app/core/dates/clock';
import { MessageTypes } from '@app/core/messages/MessageTypes';
import { delay } from '@app/core/tools/timing';
import { hashPassword } from '@service/accounts/password';
import { sampleRiders } from '@service/sample/sampleRiders';
import type { Fault } from '@service/server/Faults';
import { type RunningService, startService } from '@service/startService';
import { connectForTest, tokenOf } from '@testing/connectForTest';
import { sentRide } from '@testing/service';
import axios, { type AxiosAdapter, CanceledError } from 'axios';
import moment from 'moment';
import { inspect } from 'node:util';
import { afterEach, beforeEach, describe, expect, it, onTestFinished, vi } from 'vitest';

const { member, password } = sampleRiders[0]!;
const token = tokenOf(member.Username, password);
const DATE = 'v4/members/date';
/**
 * A page with status 200 that is no answer of the web service. The client must treat it as a lost
 * connection, not as a success.
 */
const aHotelsLoginPage = { status: 200, body: 'Welcome!', headers: { 'Content-Type': 'text/html; charset=utf-8' } };

let service: RunningService;
let road: ReturnType<typeof connectForTest>;
const debugLines: unknown[] = [];
/**
 * Bound before `performance.now` is mocked. Otherwise the mock would call itself without end.
 */
const monotonicNow = performance.now.bind(performance);
/**
 * Milliseconds added to the monotonic clock. It is not reset between tests, so that clock only
 * goes forward.
 */
let skipped = 0;

beforeEach(async () => {
  vi.spyOn(console, 'debug').mockImplementation((...values) => void debugLines.push(values));
  vi.spyOn(performance, 'now').mockImplementation(() => monotonicNow() + skipped);
  service = await startService();
  road = connectForTest(service.apiAddress);
  road.client.authToken = token;
});

afterEach(async () => {
  // The tests of the clock shift this correction, which does not belong to the client made for
  // each test and would reach the next one.
  setClockCorrection(0);
  vi.restoreAllMocks();
  debugLines.length = 0;
  await service.stop();
});

const actions = () => road.trackedActions.map(({ action }) => action);
/**
 * Moves the clock on before it asks. The service's date serves as a fingerprint: the same text
 * twice means that an answer was shared, another text means a new request.
 */
const dateAfter = async (wait: number, options = {}) => {
  skipped += wait;
  const { data } = await road.client.get<string>(DATE, options);
  return data;
};

describe('signing requests', () => {
  it.each([
    ['Jürgen', 'Straße'],
    ['a:b', 'c:d:e'],
    ['Жанна', 'пароль€'],
    ['12345', '67890'],
  ])('lets %s in with the password %s', async (Username, secret) => {
    service.accounts.add({ ...member, Id: 7, Username }, hashPassword(secret));
    road.client.authToken = tokenOf(Username, secret);
    expect((await road.client.get('v4/members')).data).toMatchObject({ Id: 7, Username });
  });

  it('sends a device name with any characters', async () => {
    road = connectForTest(service.apiAddress, { agentString: '5.2 (Zoë Телефон 🚲\n; de)' });
    road.client.authToken = token;
    // Each UTF-16 unit that a header cannot carry becomes a question mark, so the seven Cyrillic
    // letters give seven and the bicycle, a surrogate pair, gives two. The line break is dropped,
    // and the "ë" stays because it is Latin-1.
    expect(road.client.agentString).toBe('5.2 (Zoë ??????? ??; de)');
    expect((await road.client.get('v4/members')).status).toBe(200);
  });

  it('lets the request decide over the JSON format', async () => {
    // `prepare` sets the request's own headers last, so this one wins over the header that
    // `camelCase` adds.
    const headers = { 'Velantor-JsonFormat': 'default' };
    expect((await road.client.get('v4/members', { camelCase: true })).data).toMatchObject({ firstName: 'Robin' });
    expect((await road.client.get('v4/members', { camelCase: true, headers })).data).toMatchObject({
      FirstName: 'Robin',
    });
  });

  it('writes any body as JSON, a text of digits too', async () => {
    // The body must leave as "12345" with its quotes. Without them the service would read a
    // number.
    const { data } = await road.client.post('v1/usernamechange', '12345');
    expect(data).toEqual({ Result: 1, ResultUsername: '12345' });
  });
});

it('compresses a ride for a web service that can read it, and for no other', async () => {
  const sent = vi.fn<(encoding: unknown, size: number) => void>();
  const usual = axios.defaults.adapter;
  onTestFinished(() => void (axios.defaults.adapter = usual));
  // Records what really leaves, after compression, and then sends it on. A text tells its size by
  // `length`, a binary body without one by `byteLength`.
  axios.defaults.adapter = (config) => {
    sent(config.headers.get('Content-Encoding'), config.data.length ?? config.data.byteLength);
    return axios.getAdapter(usual)(config);
  };
  const ride = sentRide();
  const size = JSON.stringify(ride).length;
  // The client learns from an answer whether it may compress the next body. The first answer
  // allows only `identity`, so the second ride still goes as plain text; the second answer comes
  // with the service's usual headers, so the third ride goes as gzip.
  for (const headers of [{ 'Accept-Encoding': 'identity' }, undefined]) {
    service.faults.set('v4/workoutrecords', { headers });
    await road.client.put('v4/workoutrecords', ride);
  }
  const { data } = await road.client.put<{ Id: string }>('v4/workoutrecords', ride);
  expect(data.Id).toBe(ride.Id);
  expect(sent.mock.calls).toEqual([
    [undefined, size],
    [undefined, size],
    ['gzip', expect.any(Number)],
  ]);
  expect(sent.mock.lastCall![1]).toBeLessThan(size / 10);
});

describe('failures', () => {
  // `seen` holds the statuses that sniffers get, `published` the actions on the bus. A foreign
  // page is refused before the sniffers run, so it counts as a broken connection and no sniffer
  // sees its 200. A time-out alone does not put the client offline.
  it.each<{ fault: Fault; seen: number[]; published: string[] }>([
    { fault: { status: 500 }, seen: [500], published: ['BadHttpResponse'] },
    { fault: { status: 401 }, seen: [401], published: ['BadHttpResponse'] },
    { fault: { hangs: true }, seen: [], published: [] },
    { fault: { disconnects: true }, seen: [], published: ['ConnectionStateChanged'] },
    { fault: aHotelsLoginPage, seen: [], published: ['ConnectionStateChanged'] },
  ])('tells whom it concerns of $fault', async ({ fault, seen, published }) => {
    const statuses: number[] = [];
    road.client.addResponseSniffer(({ status }) => void statuses.push(status));
    service.faults.set('v4/members', fault);
    await expect(road.client.get('v4/members', { timeout: 200 })).rejects.toThrow();
    expect(statuses).toEqual(seen);
    expect(actions()).toEqual(published);
    expect(road.online.connectionOnline).toBe(!published.includes('ConnectionStateChanged'));
  });

  // The 401 also carries a date a minute ahead, so that a message about the clock is searched as
  // well. The last row is no failure: a successful response must not hold the secrets either.
  it.each([
    { status: 500 },
    { status: 401, headers: { Date: new Date(Date.now() + 60_000).toUTCString() } },
    { hangs: true },
    { disconnects: true },
    { delay: 0 },
  ])('keeps the credentials and the body to itself after %o', async (fault) => {
    const sniffed: unknown[] = [];
    road.client.addResponseSniffer((response) => void sniffed.push(response));
    service.faults.set('v1/passwordchange', fault);
    const body = { CurrentPassword: 'wrong-secret', NewPassword: 'new-secret' };
    const outcome = await road.client
      .post('v1/passwordchange', body, { timeout: 200 })
      .catch((failure: unknown) => failure);
    // Hidden properties and deep levels are included, because an error can carry its config and
    // request far down. The path must be found in the text, which proves that the search reached
    // the request at all.
    const everything = inspect([outcome, sniffed, road.trackedActions, debugLines], { depth: 20, showHidden: true });
    expect(everything).toContain('v1/passwordchange');
    expect(everything).not.toMatch(new RegExp(`secret|${token}`));
  });

  it('keeps them to itself when the request was cancelled before it left', async () => {
    // Here the error has a config but no response, so the error itself must be stripped.
    const failure = await road.client
      .post('v1/emailchange', 'secret', { signal: AbortSignal.abort() })
      .catch((error: unknown) => error);
    expect(inspect(failure, { depth: 20 })).not.toMatch(new RegExp(`secret|${token}`));
  });

  it('drops the answers to earlier credentials, and lets listeners recognise them', async () => {
    const current: boolean[] = [];
    road.client.addResponseSniffer((response) => void current.push(road.client.isOfCurrentSession(response)));
    service.faults.set(DATE, { status: 401, delay: 50 });
    service.faults.set('v1/genders', { delay: 50 });
    // The expectations are attached before the token changes, so no rejection is left unhandled.
    const outcomes = ['v1/genders', DATE].map((path) => expect(road.client.get(path)).rejects.toThrow(/signed out/));
    await delay(10);
    // This change is bound to the old session, but the token changes before `prepare` runs, so it
    // is never sent. That is why `current` has three entries: the two late reads, then the read
    // for Noor.
    outcomes.push(expect(road.client.put('v4/members', { FirstName: 'Bo' })).rejects.toThrow(/signed out/));
    road.client.authToken = tokenOf('noor', 'down-the-far-side');
    await Promise.all(outcomes);
    expect((await road.client.get('v4/members')).data).toMatchObject({ FirstName: 'Noor' });
    expect(current).toEqual([false, false, true]);
  });
});

describe('a change whose answer is lost', () => {
  // Puts an adapter in place until the test ends, and returns the usual one so that the
  // replacement can still send.
  const answerBy = (adapter: AxiosAdapter) => {
    const usual = axios.defaults.adapter;
    onTestFinished(() => void (axios.defaults.adapter = usual));
    axios.defaults.adapter = adapter;
    return axios.getAdapter(usual);
  };
  const stored = (day: number) => `2026-03-${String(day).padStart(2, '0')}T00:00:00.000Z`;

  it.each([
    ['is made once and succeeds, even if it is the first request', true],
    ['fails, and is made once by a web service that knows no ids', false],
  ])('%s', async (_, knowsIds) => {
    let writes = 0;
    // The first put is the one by `there`, the second is the push. Its answer is thrown away after
    // the service has made the change. For a service without ids, the change's id is removed on
    // the way out and all headers but the date on the way back, so the client finds no mark that a
    // repeat is harmless.
    const send = answerBy(async (config) => {
      if (!knowsIds) config.headers.delete('Velantor-Change');
      const response = await send(config);
      if (!knowsIds) response.headers = { date: response.headers.date };
      if (config.method === 'put' && ++writes === 2) throw new Error('The answer is lost');
      return response;
    });
    const run = { id: 'run', created: stored(1), date: stored(3), duration: '01:00:00' };
    // A client of its own prepares the data, so that `road.client` has had no answer yet and must
    // ask `v1/ping` before it repeats the push.
    const there = connectForTest(service.apiAddress).client;
    there.authToken = token;
    await there.put('v3/plannedactivities', run);

    const push = road.client.put('v1/calendarscheduling/push', { startDate: stored(1), days: 7 });
    expect(await push.catch(() => null)).toEqual(knowsIds ? expect.objectContaining({ status: 200 }) : null);
    // Seven days after 3 March is 10 March. A push made twice would give the 17th.
    expect((await there.get('v3/plannedactivities?ids=run')).data).toMatchObject([{ Date: stored(10) }]);
  });

  it('is reported soon when the second attempt hangs too', async () => {
    vi.useFakeTimers();
    onTestFinished(() => void vi.useRealTimers());
    // Reads are answered at once with the mark that ids are known, while a change hangs until its
    // signal aborts.
    answerBy((config) => {
      const response = { status: 200, statusText: '', headers: { 'velantor-levels': '1' }, data: '', config };
      if (config.method === 'get') return Promise.resolve(response);
      return new Promise((_, reject) => config.signal!.addEventListener!('abort', () => reject(new CanceledError())));
    });
    const start = Date.now();
    const failure = road.client.put('v1/membersettings', {}).catch(() => Date.now() - start);
    await vi.advanceTimersByTimeAsync(120_000);
    // The first attempt ends after 30 s and the second after 6 s, so about 36 s in all. A second
    // attempt of full length would take 60 s.
    expect(await failure).toBeLessThan(40_000);
  });
});

describe('sharing answers', () => {
  it('asks once for what is asked twice within a second', async () => {
    const first = await dateAfter(0);
    expect(await dateAfter(500)).toBe(first);
    expect(await dateAfter(2000)).not.toBe(first);
  });

  // The waits between reads are longer than a second, so the two-minute cache has to answer. A
  // forced read also replaces the kept answer, as the read 5 s later shows. The last read follows
  // without a wait, so `resetCache` must empty the one-second store too.
  it('keeps an answer for two minutes where the caller allows it', async () => {
    const first = await dateAfter(0, { cache: true });
    expect(await dateAfter(60_000, { cache: true })).toBe(first);
    const forced = await dateAfter(5000, { cache: true, forceUpdate: true });
    expect(forced).not.toBe(first);
    expect(await dateAfter(5000, { cache: true })).toBe(forced);
    road.client.resetCache();
    expect(await dateAfter(0, { cache: true })).not.toBe(forced);
  });

  it('never shares a failure with a later caller, nor anything with another member', async () => {
    service.faults.set('v4/members', { status: 500, times: 1 });
    await expect(road.client.get('v4/members')).rejects.toThrow('500');
    expect((await road.client.get('v4/members')).data).toMatchObject({ FirstName: 'Robin' });
    road.client.authToken = tokenOf('noor', 'down-the-far-side');
    expect((await road.client.get('v4/members')).data).toMatchObject({ FirstName: 'Noor' });
  });

  // Both callers wait for one delayed answer, and the first leaves after 20 ms. In the second half
  // the signal aborts in the same tick as the call, and the read right after it must not inherit
  // that cancellation.
  it('lets one caller leave without the others, and ends the request when all have left', async () => {
    service.faults.set(DATE, { delay: 100 });
    const [leaving, staying] = [new AbortController(), new AbortController()];
    const left = road.client.get(DATE, { signal: leaving.signal });
    const stayed = road.client.get(DATE, { signal: staying.signal });
    setTimeout(() => leaving.abort(), 20);
    await expect(left).rejects.toMatchObject({ code: 'ERR_CANCELED' });
    expect((await stayed).status).toBe(200);

    const alone = new AbortController();
    const abandoned = road.client.get('v1/timezones', { signal: alone.signal });
    alone.abort();
    const next = road.client.get('v1/timezones');
    await expect(abandoned).rejects.toMatchObject({ code: 'ERR_CANCELED' });
    expect((await next).status).toBe(200);
  });
});

describe('the clock', () => {
  // The sum is never -0, which a millisecond between the two readings is rounded to.
  const secondsAhead = () => Math.round((moment.now() - Date.now()) / 1000) + 0;
  // An ISO text keeps the milliseconds, which the usual form of this header would cut off. The
  // seconds count from the device's uncorrected clock.
  const answerAt = (seconds: number, status?: number) =>
    service.faults.set(DATE, { status, headers: { Date: new Date(Date.now() + seconds * 1000).toISOString() } });

  // A lead of 4 s is ignored, while 60.3 s is taken over, even from a 500. The drift is published
  // first because `accept` runs before the status is judged. The later 200 s replaces the 60 s and
  // is not added to it. `useCache` is false so that each read goes out within the same second.
  it('follows the web service, and keeps its time until an answer tells another', async () => {
    answerAt(4);
    await road.client.get(DATE);
    expect(secondsAhead()).toBe(0);

    answerAt(60.3, 500);
    await road.client.get(DATE, {}, false).catch(() => null);
    expect(secondsAhead()).toBe(60);
    expect(actions()).toEqual(['HttpClientDrift', 'BadHttpResponse']);

    void road.bus.publish({ type: MessageTypes.AppActivated });
    expect(secondsAhead()).toBe(60);
    answerAt(200);
    await road.client.get(DATE, {}, false);
    expect(secondsAhead()).toBe(200);
  });

  // The sniffer adds 20 s after the stopwatch has started, so the service may have written its
  // date at any moment of those 20 s. A date 15 s old fits and changes nothing. One 50 s old lies
  // 30 s before the start, and the clock moves by just that.
  it.each([
    [-15, 0],
    [-50, -30],
  ])('after a request of 20 s, an answer of %d s ago sets the clock by %d s', async (written, shift) => {
    answerAt(written);
    road.client.addRequestSniffer(() => void (skipped += 20_000));
    await road.client.get(DATE);
    expect(secondsAhead()).toBe(shift);
  });

  it('learns nothing from an answer that was kept', async () => {
    await road.client.get(DATE, { cache: true });
    const now = Date.now;
    // The device's clock jumps a minute. Compared with it, the kept answer would look like a
    // drift, so only the next new answer may report one.
    vi.spyOn(Date, 'now').mockImplementation(() => now() + 60_000);
    await road.client.get(DATE, { cache: true });
    expect(actions()).toEqual([]);
    await road.client.get('v4/members');
    expect(actions()).toEqual(['HttpClientDrift']);
  });
});

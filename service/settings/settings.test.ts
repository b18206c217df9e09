/*
 * Sends member settings over HTTP and checks which choice the service keeps. Writes go through
 * PUT, whose answer holds the row that won, and later reads through GET show what was stored. The
 * order of calls matters within a test, because a choice is judged against the stamp that the one
 * before it left.
 */
import { noor, serviceForEachTest, tokenOf } from '@testing/service';
import { expect, it, onTestFinished, vi } from 'vitest';

const { call, restart } = serviceForEachTest();

it("keeps a member's setting as it was sent, over a restart, and for that member alone", async () => {
  const setting = { id: 'calendar-view', updated: '2026-01-01T00:00:00.000Z', value: { Kept: ['as', 1, 's'] } };
  const { body: stored } = await call('PUT', 'v1/membersettings', setting);
  expect(stored).toEqual({ ...setting, updated: expect.any(String) });
  await restart();
  const path = 'v1/membersettings?ids=unknown,calendar-view';
  expect((await call('GET', path)).body).toEqual([stored]);
  expect((await call('GET', path, undefined, tokenOf('noor', noor.password))).body).toEqual([]);
});

it('keeps the later of two choices, and takes one from the future for one of now', async () => {
  const choose = async (value: string, time: number) => {
    const setting = { id: 'size', value, updated: new Date(time).toISOString() };
    return (await call('PUT', 'v1/membersettings', setting)).body.value;
  };
  const now = Date.now();
  expect(await choose('later', now - 1000)).toBe('later');
  expect(await choose('earlier', now - 2000)).toBe('later');
  // The stamp is 1e10 milliseconds ahead, about 116 days. If it were stored as sent, the next
  // choice, one second ahead, would lose, so that choice winning shows that the stamp was brought
  // back to about now.
  expect(await choose('months ahead', now + 1e10)).toBe('months ahead');
  expect(await choose('latest', Date.now() + 1000)).toBe('latest');
});

it('keeps the last of several choices that arrive in the same moment', async () => {
  vi.useFakeTimers({ toFake: ['Date'] });
  onTestFinished(() => void vi.useRealTimers());
  // With the clock stopped, the stamps can't differ by passing time. Sending back the stamp from
  // the last answer makes a tie that the newer choice must win.
  let updated = new Date().toISOString();
  for (const value of [false, true, false, true]) {
    const { body } = await call('PUT', 'v1/membersettings', { id: 'switch', value, updated });
    expect(body.value).toBe(value);
    // A device never gives a choice an earlier stamp than the one that it replaces.
    ({ updated } = body);
  }
});

it('refuses a value that is nested absurdly deep, and takes the next one', async () => {
  // The object is level 1, so the 32nd bracket reaches level 33, over the limit of 32, and the
  // body is refused before it is parsed.
  const deep = Buffer.from(`{"id":"deep","value":${'['.repeat(10_000)}${']'.repeat(10_000)}}`);
  expect((await call('PUT', 'v1/membersettings', deep)).status).toBe(400);
  expect((await call('PUT', 'v1/membersettings', { id: 'flat', value: 1 })).status).toBe(200);
  expect((await call('GET', 'v1/membersettings?ids=deep,flat')).body).toMatchObject([{ id: 'flat' }]);
});

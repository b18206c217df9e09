import { afterEach, expect, it, vi } from 'vitest';
import { type DateTime, utcNow } from './DateTime';
import { dayIdOf, getStartOfWeek, parseDay, startOfDayIn, type StoredDay, todayOf, toStoredDay } from './StoredDay';

afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllEnvs();
});

it.each([
  ['Pacific/Auckland', 'America/Los_Angeles', '2024-06-13', '2024-06-12T12:00:00.000Z'],
  ['America/Los_Angeles', 'Pacific/Auckland', '2024-06-12', '2024-06-12T07:00:00.000Z'],
])('today of a member in %s on a device in %s', (timezoneId, device, today, start) => {
  vi.stubEnv('TZ', device);
  vi.useFakeTimers({ toFake: ['Date'], now: Date.parse('2024-06-12T16:00:00Z') });
  const day = todayOf({ timezoneId });
  expect([dayIdOf(day), day.toISOString()]).toEqual([today, `${today}T00:00:00.000Z`]);
  const begins = startOfDayIn(day, timezoneId);
  expect([begins.toISOString(), dayIdOf(toStoredDay(begins))]).toEqual([start, today]);
});

it.each([
  ['whose offset had odd seconds then', 'Europe/Paris', '1900-01-01'],
  ['whose clocks skipped that midnight', 'Asia/Beirut', '2024-03-31'],
])('a device in a zone %s reads a day as every other does', (_, device, id) => {
  vi.stubEnv('TZ', device);
  const day = parseDay(`${id}T00:00:00`);
  expect([dayIdOf(day), startOfDayIn(day, 'UTC').toISOString()]).toEqual([id, `${id}T00:00:00.000Z`]);
});

// Nobody calls this: the type check fails when one of these mistakes compiles.
export const refused = (day: StoredDay, instant: DateTime): unknown[] => [
  // @ts-expect-error An instant is no day.
  dayIdOf(instant),
  // @ts-expect-error The week of the present instant may not be the rider's.
  getStartOfWeek(utcNow()),
  // @ts-expect-error A day is compared with a day.
  day.isBefore(instant),
  // @ts-expect-error The day begins at another time for the rider.
  utcNow().isAfter(day),
  // @ts-expect-error So it does for an earlier or later instant.
  utcNow().subtract(1, 'week').isAfter(day),
  // @ts-expect-error Hours make an instant of a day.
  dayIdOf(parseDay('2024-06-07').add(3, 'hours')),
];

/*
 * Checks how `startOf` picks a ride's start from its stored date, the clock correction at its
 * start and the present one. Each case sets the present correction, builds a one-hour ride
 * relative to the present, and compares the result as an offset from it.
 */
import { setClockCorrection } from '@app/core/dates/clock';
import { durationOf, utcNow } from '@app/core/dates/DateTime';
import { afterEach, expect, it, vi } from 'vitest';
import { startOf } from './MisdatedRides';

const HOUR = 3_600_000;
const DAY = 24 * HOUR;

afterEach(() => {
  vi.useRealTimers();
  // The correction outlives a case, so it is reset along with the faked `Date`.
  setClockCorrection(0);
});

// The ride lasted an hour and began three hours ago, and the web service was last heard five hours ago.
it.each([
  { clock: 'was right', dated: -3 * HOUR, atStart: 0, now: 0, start: -3 * HOUR },
  { clock: 'is months ahead', dated: 200 * DAY - 3 * HOUR, atStart: 0, now: -200 * DAY, start: -3 * HOUR },
  { clock: 'is a day behind', dated: -DAY - 3 * HOUR, atStart: 0, now: DAY, start: -3 * HOUR },
  { clock: 'was months ahead, until the system set it', dated: 200 * DAY, atStart: 0, now: 0, start: -HOUR },
  { clock: 'was a month behind, until the system set it', dated: -30 * DAY, atStart: 0, now: 0, start: -HOUR },
  {
    clock: 'was corrected during the ride, and set later',
    dated: -3 * HOUR,
    atStart: 40 * DAY,
    now: 0,
    start: -3 * HOUR,
  },
  { clock: 'fell months behind after the ride', dated: -3 * HOUR, atStart: 0, now: 200 * DAY, start: -3 * HOUR },
])('finds the start of a ride whose clock $clock', ({ dated, atStart, now, start }) => {
  // `Date` stands still, so the times read here and inside `startOf` agree to the millisecond, as
  // `toBe` needs.
  vi.useFakeTimers({ toFake: ['Date'] });
  setClockCorrection(now);
  const present = utcNow();
  const ride = { dateTime: present.clone().add(dated, 'milliseconds'), duration: durationOf(HOUR) };
  const found = startOf(ride, { correction: atStart, after: present.valueOf() - 5 * HOUR });
  expect(found - present.valueOf()).toBe(start);
});

/*
 * Checks that the application's clock finds the time after a restart without a network and after a
 * late answer. A restart is played by setting the correction to 0 while its note stays in a map,
 * then calling `restoreClock`. The correction is state of the module, so it is reset after each
 * test.
 */
import { browserNotes } from '@platform/notes/browserNotes';
import { afterEach, expect, it, vi } from 'vitest';
import { followServiceTime, presentTime, restoreClock, setClockCorrection, startStopwatch } from './clock';

const HOUR = 3_600_000;
const DAY = 24 * HOUR;

afterEach(() => setClockCorrection(0));

const lastContact = Date.UTC(2026, 4, 1, 20);
const start = lastContact + 12 * HOUR;

// Errors are the device's time minus the true one. Ahead by 200 days leaves a noted correction of
// -200 days; once the device is right, the corrected time lies before the last contact, so the
// device's is taken. In the last row both lie before it, so the last contact itself is the answer.
it.each([
  ['is still months ahead', 200 * DAY, 200 * DAY, start],
  ['is still months behind', -200 * DAY, -200 * DAY, start],
  ['is still some hours behind', -5 * HOUR, -5 * HOUR, start],
  ['was right and is so still', 0, 0, start],
  ['was months ahead and has been set right', 200 * DAY, 0, start],
  ['was months behind and has been set right', -200 * DAY, 0, start],
  ['was right and has gone back by months', 0, -200 * DAY, lastContact],
])('a start without a network knows the time where the device’s clock %s', (_, errorBefore, errorNow, expected) => {
  const notes = new Map<string, string>();
  vi.spyOn(browserNotes, 'get').mockImplementation((key) => notes.get(key));
  vi.spyOn(browserNotes, 'set').mockImplementation((key, text) => void notes.set(key, text));
  vi.useFakeTimers({ now: lastContact + errorBefore });
  followServiceTime(lastContact);

  setClockCorrection(0);
  vi.setSystemTime(start + errorNow);
  restoreClock();
  expect(presentTime()).toBe(expected);
});

it('an answer that has waited in a sleeping device does not set the clock back', () => {
  // The browser's own timer stands still meanwhile.
  vi.useFakeTimers({ toFake: ['Date'], now: start });
  const elapsed = startStopwatch();
  vi.setSystemTime(start + 2 * HOUR);
  // `elapsed()` gives the 2 hours of the device's clock, so the answer is behind by 2 hours minus
  // 2 hours, an error of 0, and nothing is corrected.
  followServiceTime(start, elapsed());
  expect(presentTime()).toBe(start + 2 * HOUR);
});

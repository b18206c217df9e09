// @vitest-environment document
import { createEvent, fireEvent } from '@testing-library/react';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { followPresses, ignoreSecondPress, noteBackPress } from './secondPress';

let stop: () => void;
// The clock must be faked before any press is noted, because the tests compare times from
// `performance.now()` and move them with `advanceTimersByTime`.
beforeEach(() => {
  vi.useFakeTimers();
  stop = followPresses();
});
// The latest press and change live in the module, so without `stop` one test's press would still
// count in the next.
afterEach(() => {
  stop();
  vi.useRealTimers();
});

/** Whether the focused element receives the key, which was pressed some milliseconds ago. */
function arrives(key: string, repeat = false, age = 0): boolean {
  // `fireEvent` returns false when a handler prevented the default, which is how a dropped key
  // shows. The event gets its time from the faked clock, and `age` moves it into the past.
  const event = createEvent.keyDown(document.body, { key, repeat });
  Object.defineProperty(event, 'timeStamp', { value: performance.now() - age });
  return fireEvent(document.body, event);
}

/**
 * The change comes 20 ms after the press, so Enter counts as its cause. Afterwards the clock
 * stands 200 ms past the change, within the 500 ms in which a second press is ignored.
 */
function openByEnter(): void {
  arrives('Enter');
  vi.advanceTimersByTime(20);
  ignoreSecondPress();
  vi.advanceTimersByTime(200);
}

it('ignores a key that is pressed twice or held while its first press opens something', () => {
  openByEnter();
  expect(arrives('Enter')).toBe(false);
  // Now 600 ms have passed since the change. A new press is accepted again, but a repeat still
  // belongs to the press that opened the screen.
  vi.advanceTimersByTime(400);
  expect(arrives('Enter', true)).toBe(false);
  expect(arrives('Enter')).toBe(true);
});

it('accepts the same key at once after another key', () => {
  openByEnter();
  // Tab replaces Enter as the latest press, so the next Enter is no longer a second one.
  arrives('Tab');
  expect(arrives('Enter')).toBe(true);
});

it('ignores the second press also when the device was too busy to notice it at once', () => {
  openByEnter();
  vi.advanceTimersByTime(600);
  // The key is handled 800 ms after the change but was pressed 100 ms after it, and the time of
  // the press decides.
  expect(arrives('Enter', false, 700)).toBe(false);
});

it("accepts a tap right after the browser's Back, but not after a change that the rider did not cause", () => {
  const tap = () => {
    const event = new MouseEvent('click', { bubbles: true, cancelable: true });
    Object.defineProperties(event, { pointerType: { value: 'touch' }, timeStamp: { value: performance.now() } });
    return document.body.dispatchEvent(event);
  };
  // No press came before this change, so it has no cause and a tap anywhere is dropped.
  ignoreSecondPress();
  expect(tap()).toBe(false);
  vi.advanceTimersByTime(600);
  noteBackPress();
  // Back is now the cause. It has no place on the screen that a tap could repeat, so the tap gets
  // through although no time has passed.
  ignoreSecondPress();
  expect(tap()).toBe(true);
});

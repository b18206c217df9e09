// @vitest-environment jsdom
import { fireEvent } from '@testing-library/react';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { followPresses, ignoreSecondPress } from './secondPress';

let stop: () => void;
beforeEach(() => {
  vi.useFakeTimers();
  stop = followPresses();
});
afterEach(() => {
  stop();
  vi.useRealTimers();
});

/** Whether the focused element receives the key. */
const arrives = (key: string, repeat = false) => fireEvent.keyDown(document.body, { key, repeat });

function openByEnter(): void {
  arrives('Enter');
  vi.advanceTimersByTime(20);
  ignoreSecondPress();
  vi.advanceTimersByTime(200);
}

it('ignores a key that is pressed twice or held while its first press opens something', () => {
  openByEnter();
  expect(arrives('Enter')).toBe(false);
  vi.advanceTimersByTime(400);
  expect(arrives('Enter', true)).toBe(false);
  expect(arrives('Enter')).toBe(true);
});

it('accepts the same key at once after another key', () => {
  openByEnter();
  arrives('Tab');
  expect(arrives('Enter')).toBe(true);
});

// @vitest-environment document
import { followPresses } from '@platform/touch/secondPress';
import { cleanup, createEvent, fireEvent, render, screen } from '@testing-library/react';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { Transitioner } from './Transitioner';

let stop: () => void;
beforeEach(() => {
  vi.useFakeTimers();
  stop = followPresses();
});
afterEach(() => {
  stop();
  // Unmounting comes before the real timers return, so a pending swap is cleared on the clock that
  // set it.
  cleanup();
  vi.useRealTimers();
});

/**
 * Gives false when a listener prevented the event's default action. The time stamp comes from
 * `performance.now()`, so that it agrees with the clock the test advances.
 */
function press(text: string): boolean {
  const event = createEvent.keyDown(screen.getByText(text), { key: 'Enter' });
  Object.defineProperty(event, 'timeStamp', { value: performance.now() });
  return fireEvent(screen.getByText(text), event);
}

it('ignores the second half of a slow double press, which comes after the slide', () => {
  const pages = [<p key="1">Question 1</p>, <p key="2">Question 2</p>];
  const { rerender } = render(<Transitioner view={0}>{pages}</Transitioner>);
  vi.advanceTimersByTime(1000);
  expect(press('Question 1')).toBe(true);
  vi.advanceTimersByTime(20);
  rerender(<Transitioner view={1}>{pages}</Transitioner>);
  vi.advanceTimersByTime(400);
  // This press comes 420 ms after the first, but 400 ms after the slide began, which itself takes
  // 270 ms.
  expect(press('Question 2')).toBe(false);
  vi.advanceTimersByTime(200);
  expect(press('Question 2')).toBe(true);
});

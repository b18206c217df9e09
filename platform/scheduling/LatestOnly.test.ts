/*
 * Begins two overlapping calls, then drops them, and asks after each step which answers still
 * count.
 */
import { expect, test } from 'vitest';
import { LatestOnly } from './LatestOnly';

test('only the latest call counts, whichever answer arrives first, and none after all were dropped', () => {
  const calls = new LatestOnly();
  const isFirstWanted = calls.begin();
  expect(isFirstWanted()).toBe(true);

  const isSecondWanted = calls.begin();
  expect([isFirstWanted(), isSecondWanted()]).toEqual([false, true]);
  // Asking does not use up the answer.
  expect(isSecondWanted()).toBe(true);

  calls.drop();
  expect([isFirstWanted(), isSecondWanted()]).toEqual([false, false]);
  expect(calls.begin()()).toBe(true);
});

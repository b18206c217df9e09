/*
 * Pins down the edge cases of the shared helpers for lists, numbers and timing. The tables favour
 * values that binary fractions or negative halves would get wrong.
 */
import { expect, test } from 'vitest';
import { flatten, groupBy, groupify, last, mapify, paginate, traverse } from './collections';
import { clamp, isFloatEqual, preciseRound, roundDecimal } from './numbers';
import { delay } from './timing';

test('a delay of 0 lets everything that is under way finish first', async () => {
  const order: string[] = [];
  const later = delay(0).then(() => order.push('later'));
  // This callback is queued after the timer is set and still runs first, because promise callbacks
  // finish before the event loop turns to timers.
  await Promise.resolve().then(() => order.push('now'));
  await later;
  expect(order).toEqual(['now', 'later']);
});

test.each([
  [1600, 1500],
  [-3, 0],
  [250, 250],
])('clamps %d to %d', (value, expected) => expect(clamp(value, 0, 1500)).toBe(expected));

// For 1250 to -2 places, the point moves to give 12.5, which rounds to 13 and moves back to 1300.
// The NaN row can match because toBe compares like Object.is.
test.each([
  [1.005, 2, 1.01],
  [4.35, 1, 4.4],
  [-2.25, 1, -2.3],
  [5.04, 1, 5],
  [1e-9, 1, 0],
  [1250, -2, 1300],
  [Number.NaN, 1, Number.NaN],
])('rounds %d to %d places: %d', (value, places, expected) => expect(roundDecimal(value, places)).toBe(expected));

// 0.35 - 0.1 falls just short of 0.25. Scaled by 10 and nudged by 0.0001 it passes 2.5, so it
// rounds to 3 and gives 0.3.
test.each([
  [2.675, 2, 2.68],
  [-2.5, 0, -3],
  [0.35 - 0.1, 1, 0.3],
  [2.674, 2, 2.67],
])('rounds the computed %d to %d decimals: %d', (value, decimals, expected) => {
  expect(preciseRound(value, decimals)).toBe(expected);
});

test('sums that should be equal are', () => {
  expect(isFloatEqual(0.1 + 0.2, 0.3)).toBe(true);
  expect(isFloatEqual(0.3, 0.301)).toBe(false);
});

test('groups keep the order of the input', () => {
  const rides = [
    { id: 1, zone: 'a' },
    { id: 2, zone: 'b' },
    { id: 3, zone: 'a' },
  ];
  expect(groupify(rides, (ride) => ride.zone).get('a')).toEqual([rides[0], rides[2]]);
  expect(groupBy(rides, (ride) => ride.zone).b).toEqual([rides[1]]);
  expect(mapify(rides, (ride) => ride.id).get(3)).toBe(rides[2]);
});

test('lists are sliced, joined and walked', () => {
  const twelve = Array.from({ length: 12 }, (_, index) => index);
  expect([...paginate(twelve, 5)].map((page) => page.length)).toEqual([5, 5, 2]);
  expect([...paginate([], 5)]).toEqual([]);
  // One level of nesting is removed, so the inner [2] stays a list.
  expect(flatten([[1, [2]], [], [3]])).toEqual([1, [2], 3]);
  expect(last([])).toBeUndefined();

  type Option = { name: string; options: Option[] };
  const tree: Option = {
    name: 'root',
    options: [
      { name: 'a', options: [{ name: 'a1', options: [] }] },
      { name: 'b', options: [] },
    ],
  };
  expect(
    Array.from(
      traverse(tree, (node) => node.options),
      (node) => node.name,
    ),
  ).toEqual(['root', 'a', 'a1', 'b']);
});

/*
 * Checks the training estimates against worked numbers, including a half that is rounded, a start
 * date limited by the clock and a sport without a pace.
 */
import { utcNow } from '@app/core/dates/DateTime';
import { ActivityType } from '@app/core/enumerations';
import { expect, test } from 'vitest';
import { calculateKj, calculateNonARaceEventMinStartDate, estimateTriathlonLegDuration } from './estimates';

test('kilojoules are whole', () => {
  // 65 × 210 / 100 is 136.5, which rounds up to 137.
  expect([calculateKj(70, 250), calculateKj(65, 210)]).toEqual([175, 137]);
});

test('a minor event may take the last week before a date, as far as that is not over', () => {
  const daysAhead = (days: number) =>
    calculateNonARaceEventMinStartDate(utcNow().add(days, 'days')).diff(utcNow(), 'days', true);
  // The clock is read several times; two decimals of a day leave about seven minutes for that.
  expect(daysAhead(10)).toBeCloseTo(3);
  expect(daysAhead(3)).toBeCloseTo(0);
});

test.each([
  [ActivityType.Swimming, 1500, 1800],
  [ActivityType.Cycling, 40_000, 5600],
  [ActivityType.Running, 10_000, 4200],
  [ActivityType.Walking, 10_000, 0],
])('a leg of sport %d over %d metres takes %d seconds', (type, distance, seconds) => {
  expect(estimateTriathlonLegDuration(type)(distance).asSeconds()).toBeCloseTo(seconds);
});

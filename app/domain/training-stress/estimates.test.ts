import { ActivityType } from '@app/core/enumerations';
import { expect, test } from 'vitest';
import { calculateKj, estimateTriathlonLegDuration } from './estimates';

test('kilojoules are whole', () => {
  expect([calculateKj(70, 250), calculateKj(65, 210)]).toEqual([175, 137]);
});

test.each([
  [ActivityType.Swimming, 1500, 1800],
  [ActivityType.Cycling, 40_000, 5600],
  [ActivityType.Running, 10_000, 4200],
  [ActivityType.Walking, 10_000, 0],
])('a leg of sport %d over %d metres takes %d seconds', (type, distance, seconds) => {
  expect(estimateTriathlonLegDuration(type)(distance).asSeconds()).toBeCloseTo(seconds);
});

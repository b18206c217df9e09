/*
 * Checks the change between neighbouring thresholds in a stubbed list of loaded entities.
 */
import { expect, test } from 'vitest';
import type { DbSet } from '../context/DbSet';
import { FitnessThreshold } from './FitnessThreshold';

test('an FTP is compared with the one before it, as far as those are loaded', () => {
  const loaded: FitnessThreshold[] = [];
  const set = { navigationConfig: {}, entitiesSortedByUpdated: loaded as unknown } as DbSet;
  loaded.push(...[200, 220, 209].map((value, id) => new FitnessThreshold({ id, value }, set)));
  // From 200 to 220 is 10 percent up, from 220 to 209 is 5 percent down.
  expect(loaded.map(({ percentChange }) => percentChange)).toEqual([undefined, 10, -5]);
  expect(new FitnessThreshold({ id: 9, value: 300 }, set).percentChange).toBeUndefined();
});

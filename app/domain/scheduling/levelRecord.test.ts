/*
 * Checks how the scores of a ride's zones are handed on when its match changes: which zone becomes
 * the primary one, and whether the others take new levels. One record, with Endurance at 2, Tempo
 * at 3 and Threshold at 4, goes through three cases with a performance that is primarily Tempo.
 * The computed levels are all 9, so a key level of 9 in a result comes from the performance and a
 * smaller one from the record.
 */
import { ProgressionId } from '@app/core/enumerations';
import { activityProgressionTable } from '@app/data/tables/activityTables';
import { rowWith } from '@testing/storedRows';
import { expect, it } from 'vitest';
import type { RideLevels } from '../levels/RidegradeEndpoint';
import { rematchLevelRecord } from './levelRecord';

const { Endurance, Tempo, Threshold, Missing } = ProgressionId;

const score = (progressionId: ProgressionId, keyLevel: number) => ({
  progressionId,
  keyLevel,
  levelAfterActivity: keyLevel,
  levelBeforeActivity: 1,
  delta: keyLevel - 1,
  fallBackProgressionId: Missing,
  fallBackLevel: 0,
});

function levels(zone: ProgressionId, others: readonly ProgressionId[] = []): RideLevels {
  const level = (each: ProgressionId) => ({ zone: each, level: 9, zonePercentage: 0, isPrimary: each === zone });
  return { primary: level(zone), primaryRaw: level(zone), secondary: others.map(level), secondaryRaw: [] };
}

const record = rowWith(activityProgressionTable, {
  ...score(Endurance, 2),
  secondaryProgressions: [score(Tempo, 3), score(Threshold, 4)],
});
const performance = levels(Tempo, [Endurance, Threshold]);

// The last column lists zone and key level in turn, in the order of the performance's secondary
// zones, with its primary zone at the end.
it.each([
  ['a matched ride takes the prescribed zone', levels(Threshold), false, score(Threshold, 4), [Endurance, 9, Tempo, 9]],
  ['an unmatched outside ride takes its own', levels(Threshold), true, score(Tempo, 3), [Endurance, 2, Threshold, 4]],
  [
    'a ride without a workout has none',
    null,
    false,
    { progressionId: Missing, delta: 0 },
    [Endurance, 9, Threshold, 9, Tempo, 9],
  ],
])('%s', (_, prescribed, isUnmatchedOutside, primary, secondary) => {
  const rewritten = rematchLevelRecord(record, { performance, prescribed }, isUnmatchedOutside);
  expect(rewritten).toMatchObject(primary);
  expect(rewritten.secondaryProgressions.flatMap((each) => [each.progressionId, each.keyLevel])).toEqual(secondary);
});

/*
 * Checks queries against one small table that is filled once and shared by the tests. A case pairs
 * a predicate with the ids it must find, and the predicate is used twice: as SQL by the query, and
 * as a plain function over the loaded rows. This keeps both readings of a condition in step, above
 * all for nulls, empty texts and time limits.
 */
import { durationOf, fromMilliseconds } from '@app/core/dates/DateTime';
import type { SystemInfoProvider } from '@app/core/system/SystemInfoProvider';
import { openTestDatabase } from '@testing/databases';
import { beforeAll, expect, it } from 'vitest';
import { MobileEntityChangeManager } from '../changes/MobileEntityChangeManager';
import { conditionOf, type Predicate } from '../query/Condition';
import type { RowOf } from '../tables/DatabaseTable';
import { defineTable } from '../tables/defineTable';
import { BaseDataContext } from './BaseDataContext';
import type { DbSet } from './DbSet';
import type { DomainEntity } from './DomainEntity';

/**
 * The column `advertised` is reached through the property `name`, so conditions on `name` must be
 * written with the column's own name.
 */
const deviceTable = defineTable('Device', {
  id: 'number',
  advertised: ['string | null', { property: 'name' }],
  isPaired: 'boolean | null',
  seen: 'DateTime | null',
  worn: 'Duration | null',
});
type Device = DomainEntity & RowOf<typeof deviceTable>;

const day = (text: string) => fromMilliseconds(Date.parse(text));
let devices: DbSet<Device>;

beforeAll(async () => {
  const connection = await openTestDatabase(deviceTable);
  const context = new BaseDataContext(
    connection,
    { current: null },
    new MobileEntityChangeManager(),
    {} as SystemInfoProvider,
    null,
  );
  devices = context.DataSet<Device>(deviceTable);
  // Row 1 was seen one millisecond before midnight and row 2 exactly on it, which shows whether a
  // limit itself is included.
  await devices.saveBatch([
    { id: 1, name: ' Heart_Strap ', isPaired: true, seen: day('2024-05-01T23:59:59.999Z'), worn: durationOf(1000) },
    { id: 2, name: '100% watts', isPaired: false, seen: day('2024-05-02T00:00:00Z'), worn: durationOf(2000) },
    { id: 3, name: '', isPaired: null, seen: day('2024-05-03T12:00:00Z'), worn: null },
    { id: 4, name: null, isPaired: null, seen: null, worn: null },
  ]);
});

const noon = day('2024-05-02T12:00:00Z');
const midnight = day('2024-05-02T00:00:00Z');
/**
 * Null counts as a value: row 4 differs from '100% watts', where a plain SQL comparison would drop
 * it. `isFalse` takes in nulls and finds [2, 3, 4], but `equals(false)` finds [2]. An empty name
 * is part of any text, and a % in a name is no wildcard, so '100 % watts' does not match row 2.
 */
const cases: [ids: number[], Predicate<Device>][] = [
  [[2], ({ id }) => id.equals(2)],
  [[4], ({ name }) => name.equals(null)],
  [[1, 2, 3], ({ name }) => name.differsFrom(null)],
  [[1, 3, 4], ({ name }) => name.differsFrom('100% watts')],
  [[1, 3], ({ id }) => id.isIn([1, 3, 99])],
  [[], ({ id }) => id.isIn([])],
  [[1, 2, 3, 4], ({ id }) => id.isNotIn([])],
  [[2, 4], ({ name }) => name.isIn([null, '100% watts'])],
  [[1, 4], ({ name }) => name.isNotIn(['', '100% watts'])],
  [[2, 3], ({ seen }) => seen.isAtLeast(midnight)],
  [[1, 2], ({ seen }) => seen.isAtMost(midnight)],
  [[2, 3], ({ seen }) => seen.isIn([midnight, day('2024-05-03T12:00:00Z')])],
  [[3], ({ seen }) => seen.isAfter(noon)],
  [[1], ({ seen }) => seen.isBefore(midnight)],
  [[3], ({ seen }) => seen.isOnDayAfter(midnight)],
  [[2], ({ worn }) => worn.isAbove(durationOf(1000))],
  [[1], ({ isPaired }) => isPaired.isTrue()],
  [[2, 3, 4], ({ isPaired }) => isPaired.isFalse()],
  [[2], ({ isPaired }) => isPaired.equals(false)],
  [[1], ({ name }) => name.trim().toLowerCase().equals('heart_strap')],
  [[3, 4], ({ name }) => name.equals(null).or(name.trim().equals(''))],
  [[2, 3], ({ name }) => name.isPartOf('has 100% watts')],
  [[3], ({ name }) => name.isPartOf('100 % watts, heartxstrap')],
  [[1, 4], ({ id, name }) => id.equals(4).or(id.equals(1)).and(name.differsFrom(''))],
];

it.each(cases)('finds %j, in the database and in memory (%#)', async (ids, predicate) => {
  const found = await devices
    .where(predicate)
    .select(({ id }) => id)
    .toArrayAsync();
  expect(found).toEqual(ids);
  const all = await devices.toArrayAsync();
  expect(all.filter(conditionOf(predicate).expr).map(({ id }) => id)).toEqual(ids);
});

it('refuses what it cannot express', async () => {
  // Both errors must arrive through the promise: a throw inside `where` would come before
  // `rejects` had anything to wait for.
  await expect(devices.where((device) => (device as any).owner.equals(1)).toArrayAsync()).rejects.toThrow('owner');
  const unknown = { type: 'call', fnName: 'match', callee: { type: 'value', value: 1 }, arguments: [] };
  await expect(devices.where({ evalExpr: unknown } as any).toArrayAsync()).rejects.toThrow('match');
});

it('orders, cuts and projects', async () => {
  const ids = devices
    .orderBy(
      ({ isPaired }) => [isPaired, 'DESC'],
      ({ id }) => [id, 'DESC'],
    )
    .select(({ id }) => id);
  expect(await ids.toArrayAsync()).toEqual([1, 2, 4, 3]);
  // `ids` is one query that keeps its order and projection, so the window cuts [1, 2, 4, 3] down
  // to [2, 4].
  expect(await ids.skip(1).take(2).toArrayAsync()).toEqual([2, 4]);
  expect(await devices.skip(3).toArrayAsync()).toHaveLength(1);
});

it('gives a default only where there is no row', async () => {
  const nameOf = (wanted: number) =>
    devices
      .where(({ id }) => id.equals(wanted))
      .select(({ name }) => name)
      .firstOrDefaultAsync('none');
  // Row 4 exists and its name is null, so null is the answer; id 5 has no row and gives the
  // default.
  expect([await nameOf(4), await nameOf(5), await devices.get(5)]).toEqual([null, 'none', null]);
});

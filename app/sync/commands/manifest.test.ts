/*
 * Checks in which list of a manifest an id ends up, given a stub, a local row and the rules of a
 * table. `createManifest` is a plain computation, so the cases need neither a database nor a web
 * service. Most cases share one set of rules and one id, and differ in time stamps and state.
 */
import { fromMilliseconds } from '@app/core/dates/DateTime';
import { expect, it } from 'vitest';
import type { StoredRow } from './LocalTable';
import { createManifest } from './manifest';

interface Row extends StoredRow {
  readonly state?: 'unsent' | 'running' | 'deleted';
}

/**
 * Any state makes a row eligible for sending. The outer `isEligible` then holds back a running
 * one, and `isDeletion` moves a deleted one to the other list.
 */
const rules = {
  isEligible: (row: Row) => row.state !== 'running',
  outbound: {
    isEligible: (row: Row) => row.state !== undefined,
    isDeletion: (row: Row) => row.state === 'deleted',
    push: async () => ({}),
  },
};

/**
 * The id is fixed, so that a stub and a row made here always match.
 */
const at = (milliseconds: number, state?: Row['state']) => ({ id: 1, updated: fromMilliseconds(milliseconds), state });

it.each<[string, Row | null, number | null, string[]]>([
  ['a new row is pulled', null, 5000, ['pull']],
  ['a row of the next second is pulled', at(5900), 6000, ['pull']],
  ['a row of the same second is left', at(5000), 5400, []],
  ['a newer local row is left', at(7000), 5000, []],
  ['a row without a stamp is pulled', { id: 1, updated: null }, 5000, ['pull']],
  ['a row of a table without stamps is left', { id: 1 }, 5000, []],
  ['a row that is no longer listed is deleted', at(5000), null, ['delete']],
  ['an unsent change wins over a newer row', at(5000, 'unsent'), 9000, ['push']],
  ['an unsent row that is not listed is pushed', at(5000, 'unsent'), null, ['push']],
  ['a running ride is not replaced', at(5000, 'running'), 9000, []],
  ['a running ride is not deleted', at(5000, 'running'), null, []],
  ['a deleted ride does not come back', at(5000, 'deleted'), 9000, ['send deletion']],
])('%s', (_, row, stamp, expected) => {
  const stubs = stamp === null ? [] : [at(stamp)];
  const { inbound, outbound } = createManifest(stubs, row ? [row] : [], rules);
  const lists = {
    pull: inbound.items,
    delete: inbound.deletions,
    push: outbound.items,
    'send deletion': outbound.deletions,
  };
  // Yields a list's name once per id, so a case also proves that the other lists are empty.
  expect(Object.entries(lists).flatMap(([name, ids]) => ids.map(() => name))).toEqual(expected);
});

it.each([
  ['pulls the later one', at(5000, 'unsent'), { pull: [1], push: [] }],
  ['sends the later one', at(5002, 'unsent'), { pull: [], push: [1] }],
  ['pulls one of the same second', at(5000), { pull: [1], push: [] }],
])('of two choices %s', (_, row, expected) => {
  // `isChoice` lowers the default resolution to one millisecond, so 5001 beats 5000 and the unsent
  // row is replaced instead of sent.
  const { inbound, outbound } = createManifest([at(5001)], [row], { ...rules, isChoice: true });
  expect({ pull: inbound.items, push: outbound.items }).toEqual(expected);
});

it('pulls an older row that only the web service writes, and leaves one of the same second', () => {
  // In whole seconds, 5 against 7 differs and is pulled, while 7400 and 7000 both count as 7.
  const pulled = (stamp: number) => createManifest([at(stamp)], [at(7000)], { isComputed: true }).inbound.items;
  expect([pulled(5000), pulled(7400)]).toEqual([[1], []]);
});

it('lists each id once, sorted as text', () => {
  const stubs = [9, 10, 9, 2].map((id) => ({ ...at(0), id }));
  // As text, "10" comes before "2"; the repeated 9 appears once.
  expect(createManifest(stubs, [], {}).inbound.items).toEqual([10, 2, 9]);
});

it('compares translations to the millisecond', () => {
  // At the default resolution of 1000 both stamps would count as 5, and nothing would be pulled.
  expect(createManifest([at(5001)], [at(5000)], {}, 1).inbound.items).toEqual([1]);
});

/*
 * Checks how the sets of a data context read, cache, follow and write rows in a test database. The
 * contexts of one test share a connection, a change manager and an observable member, so a write
 * through one context reaches entities held by another as an event. openScope gives a context that
 * keeps entities and follows such events, while newContext gives one that caches nothing and often
 * serves as the outside writer. Changes merged straight from an event are asserted at once; rows
 * that must first be read in the background are awaited with waitFor.
 */
import { type DateTime, fromMilliseconds } from '@app/core/dates/DateTime';
import { Locale } from '@app/core/enumerations';
import type { ISignedInMember } from '@app/core/session/ISignedInMember';
import type { SystemInfoProvider } from '@app/core/system/SystemInfoProvider';
import { delay } from '@app/core/tools/timing';
import { openTestDatabase } from '@testing/databases';
import { autorun, observable, runInAction } from 'mobx';
import { beforeEach, describe, expect, it, vi } from 'vitest';
import { MobileEntityChangeManager } from '../changes/MobileEntityChangeManager';
import type { IDbConnection } from '../connection/IDbConnection';
import { AsyncRepository } from '../repositories/AsyncRepository';
import type { RowOf } from '../tables/DatabaseTable';
import { defineTable } from '../tables/defineTable';
import { BaseDataContext } from './BaseDataContext';
import { entityOf } from './DomainEntity';

const rideTable = defineTable('Ride', {
  id: 'string',
  memberId: 'number',
  routeId: 'number | null',
  notes: 'string | null',
  day: 'number',
  updated: 'DateTime',
});
const routeTable = defineTable('Route', { id: 'number', name: 'string', ownerId: 'number | null' });
/**
 * The column routeId appears as the property id, so the key is given by property names. The suffix
 * _Translation matters too: DbSet.accepts compares the locale only for tables whose name ends with
 * it.
 */
const routeTextTable = defineTable(
  'Route_Translation',
  { routeId: ['number', { property: 'id' }], locale: 'Locale', name: 'string' },
  ['id', 'locale'],
);
const lapTable = defineTable('Lap', { id: 'number', rideId: 'string', seconds: 'number' });
/**
 * The member is part of the key, so several members can each have a mark with the same id.
 */
const markTable = defineTable('Mark', { id: 'number', memberId: 'number', value: 'boolean' }, ['id', 'memberId']);

type Lap = { id: number; rideId: string; seconds: number };
class Route extends entityOf<RowOf<typeof routeTable>>() {
  /**
   * The property must only be declared. A real field would be initialised after the base
   * constructor has defined the navigation's accessor, and would collide with it.
   */
  declare mark?: { value: boolean } | null;
}
class Ride extends entityOf<RowOf<typeof rideTable>>() {
  declare route?: Route | null;
  declare laps?: readonly Lap[] | null;
}

class Context extends BaseDataContext {
  /**
   * The two navigations run in opposite directions: route follows the ride's own routeId to one
   * row, while laps collects the rows whose rideId is the ride's id.
   */
  readonly rides = this.DataSet(rideTable, Ride, {
    route: { table: routeTable, type: 'LEFT', fk: 'routeId' },
    laps: { table: lapTable, pk: 'rideId' },
  });
  readonly routes = this.DataSet(routeTable, Route, { mark: { table: markTable, type: 'LEFT' } }, routeTextTable);
  readonly routeTexts = this.DataSet(routeTextTable);
  readonly laps = this.DataSet(lapTable);
  readonly marks = this.DataSet<Mark>(markTable);
}
type Mark = Route & RowOf<typeof markTable>;

const member = observable<{ current: ISignedInMember['current'] }>({ current: null });
/**
 * Both are replaced before each test, so listeners and rows of one test do not reach the next.
 */
let changes: MobileEntityChangeManager;
let connection: IDbConnection;

/**
 * Replaces the member as a whole inside an action, so observers see the new id and locale
 * together. Null signs out.
 */
const signIn = (id: number | null, locale = Locale.English) =>
  runInAction(() => (member.current = id === null ? null : { id, locale, tzdbIdentifier: null }));
/**
 * The empty system info will do only while no test asks for a time zone, since members here have
 * none of their own and getTimezoneFromEntity would fall back to it.
 */
const newContext = () => new Context(connection, member, changes, {} as SystemInfoProvider, null);
const openScope = () => {
  const context = newContext();
  // Without this mark subscribeToSyncMessages returns early, and the sets neither cache entities
  // nor follow writes.
  context.setIsManagedByScopedContainer();
  return context;
};
const at = (milliseconds: number): DateTime => fromMilliseconds(1.7e12 + milliseconds);
/**
 * Gives a complete row, which matters for events: a row that is not cached yet can be merged
 * without a query only if it has a value for every column.
 */
const ride = (id: string, values: Partial<RowOf<typeof rideTable>> = {}) => {
  const row: RowOf<typeof rideTable> = { id, memberId: 1, routeId: null, notes: null, day: 1, updated: at(0) };
  return Object.assign(row, values);
};

// Member 1 gets ride a, with route 10 and laps of 60 and 120 seconds, and ride b without a route;
// ride x belongs to member 2. The writers are unscoped contexts, so the scopes opened by the tests
// start with empty caches.
beforeEach(async () => {
  changes = new MobileEntityChangeManager();
  connection = await openTestDatabase(rideTable, routeTable, routeTextTable, lapTable, markTable);
  signIn(1);
  await newContext().routes.saveBatch([
    { id: 10, name: 'Hills', ownerId: null },
    { id: 11, name: 'Coast', ownerId: null },
  ]);
  await newContext().rides.saveBatch([ride('a', { routeId: 10 }), ride('b'), ride('x', { memberId: 2, routeId: 11 })]);
  await newContext().laps.saveBatch([1, 2].map((id) => ({ id, rideId: 'a', seconds: 60 * id })));
});

describe('within a scope', () => {
  it('gives one entity for a row, which follows every write to it', async () => {
    const [one, other] = [openScope(), openScope()];
    const mine = (await one.rides.get('a'))!;
    const theirs = (await other.rides.get('a'))!;
    expect((await one.rides.toArrayAsync())[0]).toBe(mine);

    const shown: (string | null)[] = [];
    // The autorun runs once immediately, which gives the leading null, and then again for each of
    // the four writes. Assigning theirs.notes alone does not show here, because it changes only
    // the entity in the other scope until that one is saved.
    const stop = autorun(() => shown.push(mine.notes));
    await newContext().rides.save(ride('a', { notes: 'from another context' }));
    await new AsyncRepository(rideTable, connection, changes, () => 1).update({ id: 'a', notes: 'from a repository' });
    changes.publishEntitiesSaved('Ride', [{ id: 'a', notes: 'by an event' }], 'someone', true);
    theirs.notes = 'from an entity elsewhere';
    await other.rides.save(theirs);
    stop();

    expect(shown).toEqual([
      null,
      'from another context',
      'from a repository',
      'by an event',
      'from an entity elsewhere',
    ]);
    // The date is compared with itself and is thus left out of the check.
    expect(mine).toMatchObject(ride('a', { notes: 'from an entity elsewhere', updated: mine.updated }));
  });

  it('redraws once for a batch', async () => {
    const rows = Array.from({ length: 1000 }, (_, index) => ride(`r${index}`));
    await newContext().rides.saveBatch(rows);
    const { rides } = openScope();
    const entities = await rides.toArrayAsync();
    const total = vi.fn(() => entities.reduce((sum, { day }) => sum + day, 0));
    const stop = autorun(total);
    await newContext().rides.saveBatch(rows.map((row) => ({ ...row, day: 2 })));
    // Rides a and b of the fixture count as well: 1000 + 2 = 1002 at first, then 1000 * 2 + 2 =
    // 2002. There are only two results because the event is merged in a single action; otherwise
    // the sum would be redrawn with half of the batch applied.
    expect(total.mock.results.map(({ value }) => value)).toEqual([1002, 2002]);
    stop();
  });

  it('reads a row that an event tells only in part, and leaves out those of other members', async () => {
    const { rides } = openScope();
    await rides.get('a');
    // Ride b is not cached and its event lacks columns, so merge returns its key and the set reads
    // the row. Notes therefore ends up as the stored null and not as 'part', which was never
    // written to the database.
    changes.publishEntitiesSaved('Ride', [
      { id: 'b', notes: 'part' },
      { id: 'x', notes: 'part' },
      ride('y', { memberId: 2 }),
    ]);
    await vi.waitFor(() => expect(rides.getFromCache('b')).toMatchObject({ day: 1, notes: null }));
    expect([rides.getFromCache('x'), rides.getFromCache('y')]).toEqual([undefined, undefined]);
  });

  it('keeps groupings up to date', async () => {
    const { rides } = openScope();
    // The condition only selects what is loaded at first. The grouping covers the cached entities
    // that pass its filter, so ride c appears later under day 2 although the query asked for day
    // 1.
    const byDay = await rides
      .where(({ day }) => day.equals(1))
      .toMap(
        ({ day }) => day,
        ({ day }) => day < 9,
      );
    const ids = () => Object.fromEntries(Array.from(byDay, ([day, group]) => [day, group.map(({ id }) => id)]));
    expect(ids()).toEqual({ 1: ['a', 'b'] });
    await newContext().rides.saveBatch([ride('a', { day: 2 }), ride('c', { day: 2 }), ride('d', { day: 9 })]);
    expect(ids()).toEqual({ 1: ['b'], 2: ['a', 'c'] });
    // Deleting b empties group 1, deleting a leaves c alone in group 2, and day 9 then fails the
    // filter for c. Groups without entities disappear from the map.
    await newContext().rides.deleteByIdBatch(['a', 'b']);
    await newContext().rides.update({ id: 'c', day: 9 });
    expect(ids()).toEqual({});
  });

  it('loads what navigations point at, also when it changes later', async () => {
    const { rides, routes } = openScope();
    const [a, b] = await rides
      .include(
        (entity) => entity.route,
        (entity) => entity.laps,
      )
      .toArrayAsync();
    expect([a!.route!.name, b!.route, a!.laps!.length, b!.laps!.length]).toEqual(['Hills', null, 2, 0]);
    expect(routes.getFromCache(10)).toBe(a!.route);
    await newContext().rides.update({ id: 'b', routeId: 11 });
    // Route 11 is not cached yet, so it is loaded in the background after the event. The lap below
    // needs no wait, because its event has the complete row.
    await vi.waitFor(() => expect(b!.route?.name).toBe('Coast'));
    await newContext().laps.save({ id: 3, rideId: 'b', seconds: 5 });
    expect(b!.laps).toMatchObject([{ seconds: 5 }]);
  });

  it('loads whole lists, also where it holds a part of one', async () => {
    const { rides, laps } = openScope();
    // Puts one of the two laps in the cache. A cached match on rideId must not count as the whole
    // list, so loadPointedAt skips held keys only for the property id.
    await laps.get(2);
    const a = await rides
      .include((entity) => entity.laps)
      .where(({ id }) => id.equals('a'))
      .firstOrDefaultAsync();
    expect(a!.laps!.map(({ id }) => id).toSorted()).toEqual([1, 2]);
  });

  it('looks once for rows that are not there', async () => {
    const context = openScope();
    // No route 99 exists, so the key stays missing however often it is read. The set remembers it
    // after the first lookup, and the second query causes no further one.
    await newContext().rides.update({ id: 'b', routeId: 99 });
    const read = vi.spyOn(connection, 'readStatement');
    await context.rides.include((entity) => entity.route).toArrayAsync();
    await context.rides.toArrayAsync();
    // The lookup runs in the background and no query waits for it, so a repeated one needs time to
    // show up.
    await delay(20);
    expect(read.mock.calls.filter(([sql]) => sql.includes('FROM [Route]'))).toHaveLength(1);
  });

  it('hears nothing more once it is closed, nor caches what was still on its way', async () => {
    const context = openScope();
    const entity = (await context.rides.get('a'))!;
    // The query is started but not awaited, so its rows arrive after dispose has emptied the
    // cache. They are still returned to the caller, but the changed generation keeps them out of
    // the cache.
    const late = context.rides.toArrayAsync();
    context.dispose();
    expect((await late).map(({ id }) => id)).toEqual(['a', 'b']);
    await context.rides.toArrayAsync();
    await newContext().rides.update({ id: 'a', notes: 'later' });
    expect(entity.notes).toBeNull();
    expect([context.rides.getFromCache('a'), changes['savedListeners'].of('Ride')]).toEqual([undefined, []]);
  });

  it('holds nothing of a member when another takes over', async () => {
    const { rides, laps, routes } = openScope();
    const byDay = await rides
      .include(
        ({ route }) => route,
        (entity) => entity.laps,
      )
      .toMap(({ day }) => day);
    // This read begins for member 1 and ends after member 2 has signed in, so its rows must not
    // refill the emptied caches.
    const late = rides.toArrayAsync();
    signIn(2);
    await late;
    expect([rides.getFromCache('a'), laps.getFromCache(1), routes.getFromCache(10), byDay.size]).toEqual([
      undefined,
      undefined,
      undefined,
      0,
    ]);
    expect((await rides.toArrayAsync()).map(({ id }) => id)).toEqual(['x']);
  });

  it('shows texts in the language of the member', async () => {
    await newContext().routeTexts.saveBatch([
      { id: 10, locale: Locale.French, name: 'Collines' },
      { id: 10, locale: Locale.German, name: 'Hügel' },
    ]);
    const { routes } = openScope();
    const [hills, coast] = await routes.toArrayAsync();
    const names = () => [hills!.name, coast!.name];
    expect(names()).toEqual(['Hills', 'Coast']);
    signIn(1, Locale.French);
    // The French texts have to be loaded after the switch. Coast has none yet and falls back to
    // the name in its own row.
    await vi.waitFor(() => expect(names()).toEqual(['Collines', 'Coast']));
    await newContext().routeTexts.saveBatch([
      { id: 11, locale: Locale.French, name: 'Côte' },
      { id: 11, locale: Locale.German, name: 'Küste' },
    ]);
    // The French text arrives as a complete row and shows at once; the German one is refused
    // because its locale is not the member's.
    expect(names()).toEqual(['Collines', 'Côte']);
    // Hills reads as 'Collines' at this point, but toJS hands over untranslated values. Otherwise
    // the save would overwrite the stored name with the translation.
    await routes.save(hills!);
    expect(
      (
        await newContext()
          .routes.select(({ _source }) => _source.name)
          .toArrayAsync()
      )[0],
    ).toBe('Hills');
    signIn(1);
    expect(names()).toEqual(['Hills', 'Coast']);
  });
});

describe('outside a scope', () => {
  it('gives fresh entities with what was included', async () => {
    signIn(1, Locale.German);
    await newContext().routeTexts.save({ id: 10, locale: Locale.German, name: 'Hügel' });
    const { rides, routes } = newContext();
    const read = () =>
      rides
        .include(
          ({ route }) => route.mark,
          (entity) => entity.laps,
        )
        .toArrayAsync();
    const [[a, b], [again]] = [await read(), await read()];
    expect(again).not.toBe(a);
    // The joined route keeps its stored name, since the query loads texts only for the entities of
    // its own set. Reading it through routes gives 'Hügel'.
    expect([a!.route!.name, b!.route, a!.laps!.length, b!.laps!.length]).toEqual(['Hills', null, 2, 0]);
    expect([(await routes.get(10))!.name, rides.getFromCache('a')]).toEqual(['Hügel', undefined]);
  });

  it("joins only the member's own marks", async () => {
    const { marks, routes } = newContext();
    await marks.saveBatch([1, 2, 3].map((memberId) => ({ id: 10, memberId, value: memberId !== 1 })));
    const found = await routes.include((route) => route.mark).toArrayAsync();
    // Member 1's mark is false and those of members 2 and 3 are true, so a join on the id alone
    // would show up as extra rows or a wrong value. Route 11 has no mark.
    expect(found.map(({ mark }) => mark?.value)).toEqual([false, undefined]);
  });
});

it("leaves other members' rows of the same key alone", async () => {
  const all = () =>
    connection
      .readStatement('SELECT memberId, value FROM Mark ORDER BY memberId')
      .then((rows) => rows.map(Object.values));
  const { marks } = newContext();
  await marks.saveBatch([1, 2].map((memberId) => ({ id: 10, memberId, value: false })));
  expect(await marks.update({ id: 10, value: true })).toBe(true);
  // The signed-in member replaces the one that was passed, so the new row belongs to member 1.
  expect(await marks.findOrCreate({ id: 11, memberId: 2 }, { value: true })).toEqual({
    id: 11,
    memberId: 1,
    value: true,
  });
  // Ordered by member, these are marks 10 and 11 of member 1 and the untouched mark 10 of member
  // 2. The raw statement returns booleans as 1 and 0.
  expect(await all()).toEqual([
    [1, 1],
    [1, 1],
    [2, 0],
  ]);
  signIn(2);
  expect(await marks.get(11)).toBeNull();
  // Mark 11 exists only for member 1, so nothing is deleted. Mark 10 exists for both, and only
  // member 2's row goes.
  expect([await marks.deleteById(11), await marks.deleteById(10)]).toEqual([false, true]);
  expect(await all()).toEqual([
    [1, 1],
    [1, 1],
  ]);
  signIn(null);
  await expect(marks.findOrCreate({ id: 12 })).rejects.toThrow('signed-in member');
});

it('keeps edits until they are saved, and its dates cannot be changed from outside', async () => {
  const { rides } = openScope();
  const entity = (await rides.get('a'))!;
  entity.notes = 'being typed';
  // The getter returns a clone, so this addition is lost and the entity's date stays at at(0).
  entity.updated.add(1, 'day');
  await newContext().rides.update({ id: 'a', day: 5 });
  expect([entity.notes, entity.day, entity._source.notes, entity.updated.valueOf()]).toEqual([
    'being typed',
    5,
    null,
    at(0).valueOf(),
  ]);
  // Saving turns the typed text into the row's own value. From here on it no longer takes
  // precedence, and 'newer' can replace it.
  await rides.save(entity);
  await newContext().rides.update({ id: 'a', notes: 'newer' });
  expect(entity.notes).toBe('newer');
  entity.updated = at(5);
  // The incoming date equals the assigned one by value, so the pending edit is dropped. Compared
  // by identity it would stay pending and hide at(9).
  await newContext().rides.update({ id: 'a', updated: at(5) });
  await newContext().rides.update({ id: 'a', updated: at(9) });
  expect(entity.updated.valueOf()).toBe(at(9).valueOf());
});

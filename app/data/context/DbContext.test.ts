/*
 * Tests the query sets of DbContext against one database, migrated once and shared by all the
 * tests. Rows stay from one test to the next, so later tests use ids of their own, such as 70 to
 * 73 or 'r', beside the generated 7 and 'a'. Full rows are generated from the column descriptions
 * of a table, which lets one test cover every set without a list of its own.
 */
import { Container, createScopedContainer } from '@app/core/container/Container';
import { durationOf, fromMilliseconds } from '@app/core/dates/DateTime';
import { ActivityType } from '@app/core/enumerations';
import { loggerTo } from '@app/core/logging/TaggedLogger';
import { ISignedInMemberType } from '@app/core/session/ISignedInMember';
import { SystemInfoProvider } from '@app/core/system/SystemInfoProvider';
import { oldestDatabase } from '@testing/databases';
import { isObservableArray } from 'mobx';
import { beforeAll, expect, it } from 'vitest';
import { EntityChangeManager } from '../changes/EntityChangeManager';
import { MobileEntityChangeManager } from '../changes/MobileEntityChangeManager';
import { type IDbConnection, IDbConnectionType } from '../connection/IDbConnection';
import { runMigrations } from '../migrations/runMigrations';
import { WorkoutRecordRepository } from '../repositories/WorkoutRecordRepository';
import { type DbWorkoutRecord, workoutRecordTable } from '../tables/activityTables';
import type { DatabaseColumn, DatabaseTable } from '../tables/DatabaseTable';
import { DbContext } from './DbContext';
import type { DbSet } from './DbSet';

const root = new Container();
const lines: string[] = [];
let connection: IDbConnection;

beforeAll(async () => {
  connection = await oldestDatabase();
  await runMigrations(connection);
  root.bind(IDbConnectionType).toConstant(connection);
  // This must be a singleton. The contexts and the repository each ask the container for it, and a
  // listener added to one instance does not hear what another publishes.
  root.bind(EntityChangeManager).to(MobileEntityChangeManager).asSingleton();
  root.bind(ISignedInMemberType).toConstant({ current: { id: 1, locale: null, tzdbIdentifier: null } });
  root.bind(SystemInfoProvider).toConstant({} as SystemInfoProvider);
  const logger = loggerTo((line) => lines.push(String(line)));
  root
    .bind(WorkoutRecordRepository)
    .toDynamic(({ container }) => new WorkoutRecordRepository(connection, container.get(EntityChangeManager), logger))
    .asSingleton();
  // No scope is given, so each request to the root makes a new context with sets of its own.
  root.bind(DbContext).toSelf();
});

/**
 * Picks a value from the text of the column's type. The order matters: the array check comes
 * before the string check, because 'string[]' also begins with 'string' and would get 'a' instead
 * of a list.
 */
function valueFor({ propertyName, type }: DatabaseColumn): unknown {
  // Matches the signed-in member bound above, so the generated rows belong to that member.
  if (propertyName === 'memberId') return 1;
  if (/^(DateTime|StoredDay)/.test(type)) return fromMilliseconds(1.7e12);
  if (type.startsWith('Duration')) return durationOf(60_000);
  if (type.startsWith('boolean')) return true;
  if (type.includes('[]')) return [1];
  return /^(string|Locale)/.test(type) ? 'a' : 7;
}

function rowFor(table: DatabaseTable<any>): Record<string, unknown> {
  return Object.fromEntries(table.columnsArray.map((column) => [column.propertyName, valueFor(column)]));
}

/**
 * The getters of the sets are not enumerable, so `Object.keys` on the prototype itself would find
 * nothing. The descriptors object lists them all, together with the two class members that are
 * filtered out here.
 */
const setNames = Object.keys(Object.getOwnPropertyDescriptors(DbContext.prototype)).filter(
  (name) => !['constructor', 'set'].includes(name),
);

it('reads back what it saves, in every table', async () => {
  // Guards the loop below, which would pass without checking anything if the list of names were
  // empty.
  expect(setNames).toContain('workouts');
  // The first context keeps no entities. The second is marked as managed, so the same queries also
  // run with caching allowed.
  const [context, open] = [root.get(DbContext), root.get(DbContext)];
  open.setIsManagedByScopedContainer();
  for (const name of setNames) {
    const set = context[name as 'workouts'] as DbSet<any>;
    const row = rowFor(set.table);
    // The first save meets no such row and the second meets the one just written, so both ways of
    // saving must succeed.
    expect([name, await set.save(row), await set.save(row)]).toEqual([name, true, true]);
    const found = await set.get(row.id as number);
    // Comparing the JSON text also compares dates and durations by their written form, and makes
    // the order of the properties count.
    expect(JSON.stringify(found), name).toBe(JSON.stringify(row));
    // Turns each configured navigation into a selector such as `(entity) => entity.workout`, so
    // every link of the set is queried at least once. A set without navigations gives an empty
    // list.
    const navigations = Object.keys(set.navigationConfig).map((navigation) => (entity: any) => entity[navigation]);
    await set.include(...navigations).toArrayAsync();
    await open
      .set(set.table)!
      .include(...navigations)
      .toArrayAsync();
  }
  open.dispose();
});

it('makes a context for everyone who asks, but one for each screen', () => {
  expect(root.get(DbContext).workouts).not.toBe(root.get(DbContext).workouts);
  const scope = createScopedContainer(root);
  // Scoped binding gives one context per scope, and a context obtained this way reports that a
  // scope manages it.
  scope.bind(DbContext).toSelf().asScoped();
  expect(scope.get(DbContext)).toBe(scope.get(DbContext));
  expect(scope.get(DbContext).isManagedByScopedContainer()).toBe(true);
});

it('saves a ride whether or not its activity came first, and keeps what only the activity has', async () => {
  const { workoutRecords, activities } = root.get(DbContext);
  const ride = { ...rowFor(workoutRecordTable), activityType: ActivityType.Cycling } as DbWorkoutRecord;
  for (const id of ['activity first', 'ride first']) {
    // In the second round no activity is saved here, so the update and the query below depend on
    // the ride's own save having made one.
    if (id === 'activity first') await activities.save({ ...rowFor(activities.table), id });
    await workoutRecords.save({ ...ride, id });
    await activities.update({ id, externalName: 'Lake loop' });
    // Saving the ride again must carry over the new notes without undoing the name that was
    // written to the activity alone.
    expect(await workoutRecords.save({ ...ride, id, notes: 'again' })).toBe(true);
    const activity = await activities
      .include(({ cyclingActivity }) => cyclingActivity)
      .where((one) => one.id.equals(id))
      .firstOrDefaultAsync();
    expect(activity).toMatchObject({ name: 'Lake loop', notes: 'again', ftp: ride.ftp });
  }
});

it('gives a workout once, however often the library holds it', async () => {
  const { workouts, memberWorkouts } = root.get(DbContext);
  await workouts.save({ ...rowFor(workouts.table), id: 70 });
  // Two library rows, 70 and 71, point at workout 70. A plain join would return that workout
  // twice, but the set must give it once.
  await memberWorkouts.saveBatch([70, 71].map((id) => ({ id, memberId: 1, workoutId: 70 })));
  const library = workouts.include(({ memberWorkout }) => memberWorkout).where(({ id }) => id.equals(70));
  expect((await library.toArrayAsync()).map(({ id, memberWorkout }) => [id, memberWorkout?.workoutId])).toEqual([
    [70, 70],
  ]);
});

it('gives a table as an observable list, and a row by its id', async () => {
  const { workouts } = root.get(DbContext);
  await workouts.save({ ...rowFor(workouts.table), id: 72 });
  const list = await workouts.toObservableArray();
  expect([isObservableArray(list), list.some(({ id }) => id === 72)]).toEqual([true, true]);
  // No row was saved with id 73, so the answer for it is null.
  expect([(await workouts.getObservable(72))?.id, await workouts.getObservable(73)]).toEqual([72, null]);
});

it('changes a ride by name, in every context through the one repository', async () => {
  const { workoutRecords: rides } = root.get(DbContext);
  const repository = root.get(WorkoutRecordRepository);
  expect(rides.repository).toBe(repository);
  // The ride belongs to member 2 while member 1 is signed in, so finding it below shows that the
  // query is not limited to the current member.
  await rides.save({ ...rowFor(workoutRecordTable), id: 'r', memberId: 2 });
  await repository.markInUse('r');
  await repository.updateFtp('r', 0);
  // `toMatchObject` also checks the length of the array, so no other ride may be unstable at this
  // point. An FTP of 0 is stored as given.
  expect(await repository.unstableRidesForAllMembers()).toMatchObject([
    { id: 'r', ftp: 0, isStable: false, isSynchronized: false },
  ]);
  await repository.markNotInUse('r');
  await repository.markForDeletion('r');
  expect(await repository.find('r')).toMatchObject({ isStable: true, isDeleted: true, isSynchronized: false });

  // Drops what earlier calls logged, so that the exact comparison below sees only the failing
  // call.
  lines.length = 0;
  const change = '{"rideGuid":"none","newFtp":-1}';
  await expect(repository.updateFtp('none', -1)).rejects.toThrow(`Failed to update WorkoutRecord FTP. ${change}`);
  expect(lines).toEqual([`Updating WorkoutRecord FTP. ${change}`, `updateFtp FTP appears invalid. ${change}`]);
});

/*
 * Times the data layer's batch save and its two ways of reading, by repository and by query set,
 * against a bare engine given the same SQL and rows. Both sides take their turn in each round, and
 * the ratios are formed from the medians. A last step counts how often an observer of loaded rides
 * reruns during a batch save; it uses the rides that the final round left in the table.
 */
import { MobileEntityChangeManager } from '@app/data/changes/MobileEntityChangeManager';
import type { IDbConnection } from '@app/data/connection/IDbConnection';
import { DbContext } from '@app/data/context/DbContext';
import { AsyncRepository } from '@app/data/repositories/AsyncRepository';
import { workoutRecordTable } from '@app/data/tables/activityTables';
import { autorun } from 'mobx';
import { median } from '../median';
import { makeRides } from './makeRides';
import type { EngineTask, EngineTimes } from './timeEngine';

const RIDES = 10_000;
const WATCHED = 1_000;
const CLEAR = `DELETE FROM ${workoutRecordTable.tableName}`;
/** The first one only warms up. */
const ROUNDS = 6;

/** Each figure is a ratio: the application's time over that of the bare engine. */
export interface DatabaseFigures {
  readonly save: number;
  readonly readRepository: number;
  readonly readQuerySet: number;
  /** How often a screen with a thousand rides renders while all of them are saved in a batch. */
  readonly redraws: number;
}

/** Both sides start from the packaged database, and keep it in the same way. */
export async function measureDatabase(
  connection: IDbConnection,
  timeEngine: (task: EngineTask) => Promise<EngineTimes> | EngineTimes,
): Promise<DatabaseFigures> {
  // The repository and the contexts get the same instance; countRedraws expects a save through the
  // one to show in rides loaded through the other.
  const changes = new MobileEntityChangeManager();
  const repository = new AsyncRepository(workoutRecordTable, connection, changes, () => 1);
  const signedIn = { current: { id: 1, locale: null, tzdbIdentifier: null } };
  const openContext = () => new DbContext(connection, signedIn, changes, {} as never, null);

  const rides = makeRides(RIDES);
  // The engine gets the first ride's text with every ride's parameters, so buildSaveQuery has to
  // give the same text for all of them.
  const statements = rides.map((ride) => repository.queryBuilder.buildSaveQuery(ride));
  const task: EngineTask = {
    clear: CLEAR,
    insert: statements[0]!.text,
    rows: statements.map(({ params }) => params),
    select: repository.queryBuilder.buildAllQuery().text,
  };

  const times = { engineSave: [], engineRead: [], save: [], readRepository: [], readQuerySet: [] } as Record<
    string,
    number[]
  >;
  for (let round = 0; round < ROUNDS; round++) {
    const engine = await timeEngine(task);
    // Emptied outside the timings, so that the save inserts 10,000 new rides instead of meeting
    // those of the round before.
    await connection.executeSql(CLEAR);
    // Properties are evaluated in the order written, so the save has filled the table before the
    // two reads.
    const taken = {
      engineSave: engine.save,
      engineRead: engine.read,
      save: await timeOf(() => repository.saveBatch(rides)),
      readRepository: await timeOf(async () => expectAll(await repository.all())),
      readQuerySet: await timeOf(async () => expectAll(await openContext().workoutRecords.toArrayAsync())),
    };
    if (round > 0) for (const [name, time] of Object.entries(taken)) times[name]!.push(time);
  }
  const ratio = (name: string, engine: string) => median(times[name]!) / median(times[engine]!);
  return {
    save: ratio('save', 'engineSave'),
    readRepository: ratio('readRepository', 'engineRead'),
    readQuerySet: ratio('readQuerySet', 'engineRead'),
    redraws: await countRedraws(openContext(), repository),
  };
}

async function countRedraws(context: DbContext, repository: AsyncRepository<any>): Promise<number> {
  context.setIsManagedByScopedContainer();
  const shown = await context.workoutRecords.take(WATCHED).toArrayAsync();
  let draws = 0;
  let total = 0;
  const stop = autorun(() => {
    draws++;
    total = shown.reduce((sum, ride) => sum + (ride as unknown as { ftp: number }).ftp, 0);
  });
  // The autorun has already run once by now, so draws is 1 and total is 1,000 * 250 = 250,000. The
  // save should bring the total to 300,000, and a single further run gives a result of 1.
  const before = { draws, total };
  await repository.saveBatch(shown.map((ride) => ({ ...ride.toJS(), ftp: 300 })));
  stop();
  context.dispose();
  // Without this check, rides that never took the new value would give a count of zero, which
  // looks like a perfect result.
  if (total === before.total) throw new Error('The screen did not follow the write');
  return draws - before.draws;
}

function expectAll({ length }: readonly unknown[]): void {
  if (length !== RIDES) throw new Error(`${length} of ${RIDES} rides came back`);
}

async function timeOf(work: () => Promise<unknown>): Promise<number> {
  const start = performance.now();
  await work();
  return performance.now() - start;
}

/*
 * Puts the store through failed transactions, kills, exchanged files, a full disk and rival
 * programs, and checks what a later start finds. A kill is mostly staged by copying the data file,
 * with its journal or log, in the middle of a write and opening the copy as a new store; the last
 * test kills a real process. Where SQLite itself must be steered, the tests reach the store's
 * private connection with `Reflect.get`. A path can be opened again only after its store is
 * closed, because each store holds a lock for its path.
 */
import { robin, serviceForEachTest } from '@testing/service';
import Database from 'libsql';
import { spawn } from 'node:child_process';
import { once } from 'node:events';
import { copyFileSync, existsSync, readFileSync, renameSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { expect, it, onTestFinished, vi } from 'vitest';
import { readApplicationLog } from '../logs/applicationLogs';
import { startService } from '../startService';
import { History } from './History';
import { Store } from './Store';

const { call, restart, current } = serviceForEachTest();

it('changes nothing in a transaction that fails', () => {
  const store = new Store();
  const table = store.table<number>('Numbers');
  table.set('kept', 1);
  const fail = () => {
    // The failure must undo an overwrite and an insert alike: 'kept' goes from 2 back to 1, and
    // 'new' vanishes.
    table.set('kept', 2);
    table.set('new', 3);
    throw new Error('Halfway');
  };
  expect(() => store.transaction(fail)).toThrow('Halfway');
  expect(table.all()).toEqual([1]);
});

it('refuses a change that comes when it is closed', () => {
  const store = new Store();
  store.close();
  expect(() => store.transaction(() => {})).toThrow('not open');
});

it('waits for another program that writes to the file, and goes on', async () => {
  // This has to be another process: the service runs in this one and blocks it while it waits, so
  // a timer here could not release the lock. The holder commits after 1000 ms, well within the
  // store's 5000.
  const holder = spawn(process.execPath, [
    '--eval',
    `const database = new (require('libsql'))(${JSON.stringify(current.dataFile)});
     database.exec("BEGIN IMMEDIATE; INSERT INTO Document VALUES ('Other', 1, 1)");
     console.log('locked');
     setTimeout(() => database.exec('COMMIT'), 1000);`,
  ]);
  await once(holder.stdout, 'data');
  const setting = { id: 'genderCustomText', value: 'kept' };
  // The holder's row raises the count of changes too. If the store's last mark says 5 and the file
  // then 6, the mark is still included, and the file does not pass for an exchanged one.
  expect((await call('PUT', 'v1/membersettings', setting)).status).toBe(200);
  expect((await call('GET', 'v4/members')).status).toBe(200);
});

const fileOf = (name: string) => join(current.folder, `${name}.sqlite`);

/**
 * Opens the file as a start does, so it may roll back or remove a journal and adds a run to the
 * file.
 */
function numbersIn(path: string): readonly number[] {
  const store = new Store(path);
  const numbers = store.table<number>('Numbers').all();
  store.close();
  return numbers;
}

it('has everything in the one file at any time', () => {
  const store = new Store(fileOf('used'));
  onTestFinished(() => store.close());
  store.table<number>('Numbers').set('one', 1);
  // Copied without the journal and while the store is open, so the row must already be in the main
  // file.
  copyFileSync(fileOf('used'), fileOf('copy'));
  expect(numbersIn(fileOf('copy'))).toEqual([1]);
});

it('goes on with a file that was out of reach for a moment', () => {
  const onExchange = vi.fn();
  const store = new Store(fileOf('used'), onExchange);
  onTestFinished(() => store.close());
  const write = () => store.transaction(() => store.table<number>('Numbers').set('one', 1));
  // With no file at the path, the store only passes the failure on. It gives up for good, and
  // calls `onExchange`, when a file is there that is not its own.
  renameSync(fileOf('used'), fileOf('away'));
  expect(write).toThrow();
  renameSync(fileOf('away'), fileOf('used'));
  write();
  expect(onExchange).not.toHaveBeenCalled();
});

it('takes back the commit in whose middle it was killed, and leaves a backup in the place of the file as it is', () => {
  const store = new Store(fileOf('used'));
  const table = store.table<number>('Numbers');
  const database = Reflect.get(store, 'database');
  const fill = (number: number) => {
    // A commit changes the first page before any page reaches the file.
    database.exec(`BEGIN; PRAGMA user_version = ${number}`);
    for (let key = 0; key < 500; key++) table.set(key, number);
    // Before the COMMIT, file and journal are just as a kill at this moment would leave them.
    if (number === 3) for (const end of ['', '-journal']) copyFileSync(fileOf('used') + end, fileOf('killed') + end);
    database.exec('COMMIT');
  };
  fill(1);
  copyFileSync(fileOf('used'), fileOf('backup'));
  fill(2);
  // Some pages then reach the file before the others, as in the middle of a commit.
  database.exec('PRAGMA cache_spill = ON; PRAGMA cache_size = 2');
  fill(3);
  store.close();
  // This journal holds the first page as it was after the second filling. If the backup has n
  // commits, the journal tells n + 1, so the backup is -1 ahead and the journal is dropped. The
  // killed file is 0 or 1 ahead, so its journal is played back.
  copyFileSync(`${fileOf('killed')}-journal`, `${fileOf('backup')}-journal`);
  const found = ['killed', 'backup'].map((name) => new Set(numbersIn(fileOf(name))));
  expect(found).toEqual([new Set([2]), new Set([1])]);
});

it('leaves a backup as it is beside the journal of a service that was killed when it began a new file', () => {
  const begun = new Database(fileOf('begun'));
  onTestFinished(() => void begun.close());
  // Pages reach the file before the commit has ended.
  begun.exec('PRAGMA cache_size = 2; BEGIN; CREATE TABLE First (text); CREATE TABLE Second (text)');
  for (let row = 0; row < 10; row++) begun.exec(`INSERT INTO First VALUES ('${'x'.repeat(4000)}')`);
  const store = new Store(fileOf('backup'));
  store.table<number>('Numbers').set('one', 1);
  store.close();
  // The journal tells that its file had 0 pages, which counts as 0 commits. The backup has more
  // than one, so it cannot be that file. Played back, the journal would cut the backup down to
  // nothing.
  copyFileSync(`${fileOf('begun')}-journal`, `${fileOf('backup')}-journal`);
  expect(numbersIn(fileOf('backup'))).toEqual([1]);
});

it('keeps what a killed earlier version has left in its log, and never takes a backup beside that for the latest data', () => {
  new Store(fileOf('used')).close();
  copyFileSync(fileOf('used'), fileOf('backup'));
  const earlier = new Database(fileOf('used'));
  earlier.exec('PRAGMA journal_mode = WAL');
  const history = new History(earlier);
  earlier.exec("INSERT INTO Document VALUES ('Numbers', 1, 1)");
  const { mark } = history;
  // Moves row 1 into the main file and empties the log, so that the log copied below does not
  // contain the row.
  earlier.exec('PRAGMA wal_checkpoint(TRUNCATE)');
  // The next start notes in the log which runs there were, and the changes of the last one are in the file.
  new History(earlier);
  // The log brings the run of `mark` into the backup, but not row 1. That run would end at 1
  // change, and 1 <= 1 would count as included, if the store did not shorten the ids of earlier
  // runs when it finds a log.
  copyFileSync(`${fileOf('used')}-wal`, `${fileOf('backup')}-wal`);
  earlier.exec("INSERT INTO Document VALUES ('Numbers', 2, 2)");
  for (const end of ['', '-wal']) copyFileSync(fileOf('used') + end, fileOf('killed') + end);
  earlier.close();

  // Row 1 comes from the file and row 2 from the log alone.
  expect(numbersIn(fileOf('killed'))).toEqual([1, 2]);
  // This start may be killed too, after any of its steps.
  const steps = ['backup'];
  const { exec } = Database.prototype;
  const execAndCopy = vi.spyOn(Database.prototype, 'exec').mockImplementation(function (this: Database.Database, sql) {
    exec.call(this, sql);
    const step = `step ${steps.length}`;
    // The log may be gone after a step, since the store leaves the log mode during its start.
    for (const end of ['', '-wal'])
      if (existsSync(fileOf('backup') + end)) copyFileSync(fileOf('backup') + end, fileOf(step) + end);
    steps.push(step);
    return this;
  });
  new Store(fileOf('backup')).close();
  // Must come before the loop: the starts in it would otherwise add further steps to the list that
  // it walks through.
  execAndCopy.mockRestore();
  for (const step of steps) {
    const restored = new Store(fileOf(step));
    expect([restored.table('Numbers').all(), restored.history.includes(mark)], step).toEqual([[], false]);
    restored.close();
  }
});

it('names an unusable file and the reason', () => {
  const path = join(current.folder, 'damaged.sqlite');
  writeFileSync(path, 'Not a database. '.repeat(1000));
  expect(() => new Store(path)).toThrow(/^The data file .*damaged\.sqlite cannot be used \(.*not a database\)/);
  expect(() => new Store(current.folder)).toThrow(/cannot be used \(EISDIR/);
  const sound = join(current.folder, 'sound.sqlite');
  // A damaged lock file is not a busy one, so its failure is passed on and reported under the name
  // of the data file.
  writeFileSync(`${sound}-lock`, 'Not a database. '.repeat(1000));
  expect(() => new Store(sound)).toThrow(/sound\.sqlite cannot be used \(.*not a database\)/);
});

it('says once that the disk is full, goes on answering, and takes changes again when there is room', async () => {
  const complain = vi.spyOn(console, 'error').mockReturnValue();
  // SQLite does not go below the present size, so a limit of 1 just keeps the file from growing.
  // The limit holds for one connection, hence the service's own.
  const limitPages = (most: number) =>
    Reflect.get(current.service.data, 'database').exec(`PRAGMA max_page_count = ${most}`);
  const save = async () => (await call('PUT', 'v1/membersettings', { id: 'note', value: 'x'.repeat(9000) })).status;
  limitPages(1);
  const ask = () =>
    call('POST', 'v1/knowndata', { mark: current.service.data.history.mark }, undefined, { 'Velantor-Change': 'none' });
  expect([await save(), await save(), (await ask()).status]).toEqual([507, 507, 200]);
  expect(complain.mock.calls).toEqual([[expect.stringContaining('The disk is full')]]);
  limitPages(1_000_000);
  expect(await save()).toBe(200);
});

it('leaves a file to the service that uses it, until that has stopped', async () => {
  const start = () => startService({ dataFile: current.dataFile });
  await expect(start()).rejects.toThrow(/data\.sqlite cannot be used \(another Velantor is using it\)\. Stop that one/);
  expect((await call('GET', 'v4/members')).status).toBe(200);
  await current.service.stop();
  await (await start()).stop();
});

it('begins with no file whose rows are partly lost, and leaves a backup beside a foreign log as it is', () => {
  const path = join(current.folder, 'mixed.sqlite');
  const fill = (store: Store, name: string) => {
    const table = store.table<string>(name);
    for (let key = 0; key < 500; key++) table.set(key, name.repeat(20));
  };
  const store = new Store(path);
  fill(store, 'Earlier');
  store.close();
  const backup = readFileSync(path);

  const later = new Store(path);
  onTestFinished(() => later.close());
  // Earlier versions kept a log.
  Reflect.get(later, 'database').exec('PRAGMA journal_mode = WAL');
  // Each row is a commit of its own, so the log grows until SQLite writes it back and begins it
  // anew.
  fill(later, 'Later');
  const log = readFileSync(`${path}-wal`);
  const restored = join(current.folder, 'restored.sqlite');
  writeFileSync(`${restored}-wal`, log);
  // The backup lacks what was written back before the log began anew.
  writeFileSync(restored, backup);
  expect(() => new Store(restored)).toThrow(
    /restored\.sqlite cannot be used \(it is damaged, or a backup whose -wal file/,
  );
  // The refused start must not have written pages of the foreign log into the backup.
  expect(readFileSync(restored).equals(backup)).toBe(true);
});

it('has all that it acknowledged when it was killed in the middle of writes', async () => {
  const { port } = current.service;
  await current.service.stop();
  const program = `
    const { importSource } = await import(${JSON.stringify(import.meta.url.replace(/service\/store.*/, 'scripts/importSource.mjs'))});
    const { startService } = await importSource('service/startService.ts');
    await startService(${JSON.stringify({ port, dataFile: current.dataFile })});
    console.log('ready');`;
  const child = spawn(process.execPath, ['--input-type=module', '--eval', program], {
    stdio: ['ignore', 'pipe', 'inherit'],
  });
  onTestFinished(() => void child.kill('SIGKILL'));
  // Listens before anything can kill the child, as an exit that came earlier would never be
  // noticed.
  const ended = once(child, 'exit');
  await once(child.stdout, 'data');

  const contentOf = (name: string) => name.repeat(20_000);
  const acknowledged: string[] = [];
  const keepSending = async (sender: number) => {
    for (let count = 0; ; count++) {
      const name = `${sender}-${count}.zip`;
      await call('POST', 'v2/applicationlogs/stream', { name, blockId: btoa('000000'), chunk: btoa(contentOf(name)) });
      const { status } = await call('POST', 'v2/applicationlogs/stream-complete', { fileName: name });
      // The loops have no end of their own. A refusal therefore kills the child too, and the other
      // senders stop when their requests fail.
      if (status !== 204) return void child.kill('SIGKILL');
      if (acknowledged.push(name) === 30) child.kill('SIGKILL');
    }
  };
  await Promise.allSettled([0, 1, 2, 3, 4, 5].map(keepSending));
  // The lock on the data file ends with the child, so the restart has to wait for that.
  await ended;

  await restart();
  const owner = { data: current.service.data, memberId: robin.member.Id };
  // Fewer than 30 would mean that a refusal or a failed request ended the sending, not the
  // intended kill. More are possible, as answers to other senders may still arrive.
  expect(acknowledged.length).toBeGreaterThanOrEqual(30);
  expect(acknowledged.filter((name) => String(readApplicationLog(owner, name)) !== contentOf(name))).toEqual([]);
}, 60_000);

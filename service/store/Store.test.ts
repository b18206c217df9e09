import { robin, serviceForEachTest } from '@testing/service';
import { spawn } from 'node:child_process';
import { once } from 'node:events';
import { copyFileSync, readFileSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { expect, it, onTestFinished, vi } from 'vitest';
import { readApplicationLog } from '../logs/applicationLogs';
import { startService } from '../startService';
import { Store } from './Store';

const { call, restart, current } = serviceForEachTest();

it('changes nothing in a transaction that fails', () => {
  const store = new Store();
  const table = store.table<number>('Numbers');
  table.set('kept', 1);
  const fail = () => {
    table.set('kept', 2);
    table.set('new', 3);
    throw new Error('Halfway');
  };
  expect(() => store.transaction(fail)).toThrow('Halfway');
  expect(table.all()).toEqual([1]);
});

it('waits for another program that writes to the file, and goes on', async () => {
  const holder = spawn(process.execPath, [
    '--eval',
    `const database = new (require('libsql'))(${JSON.stringify(current.dataFile)});
     database.exec("BEGIN IMMEDIATE; INSERT INTO Document VALUES ('Other', 1, 1)");
     console.log('locked');
     setTimeout(() => database.exec('COMMIT'), 1000);`,
  ]);
  await once(holder.stdout, 'data');
  const setting = { id: 'genderCustomText', value: 'kept' };
  expect((await call('PUT', 'v1/membersettings', setting)).status).toBe(200);
  expect((await call('GET', 'v4/members')).status).toBe(200);
});

it('has everything in the one file after a quiet minute', () => {
  vi.useFakeTimers();
  onTestFinished(() => void vi.useRealTimers());
  const path = join(current.folder, 'quiet.sqlite');
  const store = new Store(path);
  onTestFinished(() => store.close());
  store.table<number>('Numbers').set('one', 1);
  vi.advanceTimersByTime(60_000);
  const copy = join(current.folder, 'copy.sqlite');
  copyFileSync(path, copy);
  const copied = new Store(copy);
  expect(copied.table<number>('Numbers').all()).toEqual([1]);
  copied.close();
});

it('names an unusable file and the reason', () => {
  const path = join(current.folder, 'damaged.sqlite');
  writeFileSync(path, 'Not a database. '.repeat(1000));
  expect(() => new Store(path)).toThrow(/^The data file .*damaged\.sqlite cannot be used \(.*not a database\)/);
  expect(() => new Store(current.folder)).toThrow(/cannot be used \(EISDIR/);
  const sound = join(current.folder, 'sound.sqlite');
  writeFileSync(`${sound}-lock`, 'Not a database. '.repeat(1000));
  expect(() => new Store(sound)).toThrow(/sound\.sqlite cannot be used \(.*not a database\)/);
});

it('says once that the disk is full, goes on answering, and takes changes again when there is room', async () => {
  const complain = vi.spyOn(console, 'error').mockReturnValue();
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
  fill(later, 'Later');
  const log = readFileSync(`${path}-wal`);
  const restored = join(current.folder, 'restored.sqlite');
  writeFileSync(`${restored}-wal`, log);
  // The backup lacks what was written back before the log began anew.
  writeFileSync(restored, backup);
  expect(() => new Store(restored)).toThrow(
    /restored\.sqlite cannot be used \(it is damaged, or a backup whose -wal file/,
  );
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
  const ended = once(child, 'exit');
  await once(child.stdout, 'data');

  const contentOf = (name: string) => name.repeat(20_000);
  const acknowledged: string[] = [];
  const keepSending = async (sender: number) => {
    for (let count = 0; ; count++) {
      const name = `${sender}-${count}.zip`;
      await call('POST', 'v2/applicationlogs/stream', { name, blockId: btoa('000000'), chunk: btoa(contentOf(name)) });
      const { status } = await call('POST', 'v2/applicationlogs/stream-complete', { fileName: name });
      if (status !== 204) return void child.kill('SIGKILL');
      if (acknowledged.push(name) === 30) child.kill('SIGKILL');
    }
  };
  await Promise.allSettled([0, 1, 2, 3, 4, 5].map(keepSending));
  await ended;

  await restart();
  const owner = { data: current.service.data, memberId: robin.member.Id };
  expect(acknowledged.length).toBeGreaterThanOrEqual(30);
  expect(acknowledged.filter((name) => String(readApplicationLog(owner, name)) !== contentOf(name))).toEqual([]);
}, 60_000);

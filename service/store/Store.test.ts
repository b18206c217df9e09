import { robin, serviceForEachTest } from '@testing/service';
import { spawn } from 'node:child_process';
import { once } from 'node:events';
import { expect, it, onTestFinished } from 'vitest';
import { readApplicationLog } from '../logs/applicationLogs';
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

/*
 * Sends log archives to the service block by block or whole, then reads them back through
 * `readApplicationLog` as Robin would own them. The cases cover a gap at the start, the limit on
 * kept archives, and completion without any blocks.
 */
import { robin, serviceForEachTest } from '@testing/service';
import { expect, it } from 'vitest';
import { readApplicationLog } from './applicationLogs';

const { call, current } = serviceForEachTest();

it('joins the blocks into one archive, also when the upload was resumed', async () => {
  const send = (index: string, text: string) =>
    call('POST', 'v2/applicationlogs/stream', { name: 'a.zip', blockId: btoa(index), chunk: btoa(text) });
  const complete = () =>
    call('POST', 'v2/applicationlogs/stream-complete', { fileName: 'a.zip', blockIds: [btoa('000001')] });
  const head = async () => (await call('HEAD', 'v2/applicationlogs/a.zip')).status;
  await send('000001', 'world');
  expect((await call('GET', 'v2/applicationlogs/a.zip')).body).toBe(0);
  // Only block 1 is held, so the run that starts at block 0 has length 0. That is less than the
  // one block held, and completion is refused.
  expect((await complete()).status).toBe(409);
  await send('000000', 'hello ');
  // The blocks came in the order 1, 0, but counting goes by number: 0 and 1 are found, so the
  // device goes on with 2.
  expect((await call('GET', 'v2/applicationlogs/a.zip')).body).toBe(2);
  expect(await head()).toBe(404);
  expect((await complete()).status).toBe(204);
  expect(await head()).toBe(200);
  const owner = { data: current.service.data, memberId: robin.member.Id };
  expect(String(readApplicationLog(owner, 'a.zip'))).toBe('hello world');
});

it("keeps a rider's latest hundred archives", async () => {
  // Two more than the limit of 100, so the archives that begin with 1000 and 1001 have to go.
  const names = Array.from({ length: 102 }, (_, index) => `${1000 + index}_1001.zip`);
  for (const name of names) await call('PUT', 'v1/applicationlogs', { name, content: name });
  const owner = { data: current.service.data, memberId: robin.member.Id };
  expect(names.filter((name) => !readApplicationLog(owner, name))).toEqual(names.slice(0, 2));
  // Each archive sent whole has one block, so 100 keys show that the blocks were forgotten along
  // with their archives.
  expect(owner.data.table('ApplicationLogBlock/1001').keys()).toHaveLength(100);
});

it('takes an empty archive, which would else hold up all later ones, but none whose blocks never came', async () => {
  const complete = async (blockIds: string[]) =>
    (await call('POST', 'v2/applicationlogs/stream-complete', { fileName: 'a.zip', blockIds })).status;
  // With nothing held the count is 0. Naming block 0 then means that a block is missing, while
  // naming none leaves nothing to miss.
  expect([await complete([btoa('000000')]), await complete([])]).toEqual([409, 204]);
});

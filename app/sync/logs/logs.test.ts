/*
 * Runs a test device against a running test service and checks how log archives and application
 * data archives get from the device's disk to the service. A test puts files into a folder on the
 * device, starts the work through device.sync or the bus, waits until it has ended, and compares
 * what is left on the disk with what the service holds for robin. The posted list records the
 * block uploads in order, which shows whether an upload went on or began again. Requests are made
 * to fail through the faults of the service, keyed by method and path.
 */
import { MessageTypes } from '@app/core/messages/MessageTypes';
import { SyncState } from '@app/domain/sync/ISyncService';
import { LoggingFromMessageBus } from '@app/shell/logging/LoggingFromMessageBus';
import { readApplicationLog } from '@service/logs/applicationLogs';
import type { Fault } from '@service/server/Faults';
import { noor, robin, serviceForEachTest } from '@testing/service';
import { openTestDevice, type TestDevice } from '@testing/testDevice';
import { unzipSync } from 'fflate';
import { when } from 'mobx';
import { randomBytes } from 'node:crypto';
import { beforeEach, expect, it, onTestFinished, vi } from 'vitest';
import { AppDataZipsUpload, ApplicationLogEndpoint } from './logCommands';
import { LogHandler } from './LogHandler';
import { BLOCK_SIZE } from './MobileArchivedLogsUpload';

const { current } = serviceForEachTest();
const BLOCKS = 'POST v2/applicationlogs/stream';
let device: TestDevice;
let posted: { name: string; block: number }[];

/**
 * Resolves at once if the state is Stopped already, so call it after the work has been started.
 */
const idle = () => when(() => device.sync.state === SyncState.Stopped);
const namesIn = async (folder: string) =>
  (await device.disk.files.getFiles(folder)).map((path) => path.split('/').at(-1));
const onService = (name: string) => readApplicationLog({ data: current.service.data, memberId: robin.member.Id }, name);

beforeEach(async () => {
  device = await openTestDevice(current.service.apiAddress);
  await device.login.login('robin', robin.password);
  await device.disk.files.mkdir('log');
  posted = [];
  // A block id is the block's number in base64. Even block 0 has an id that is not empty, so the
  // check on blockId skips other requests but not the first block.
  device.client.addRequestSniffer(
    ({ data }) => void (data?.blockId && posted.push({ name: data.name, block: Number(atob(data.blockId)) })),
  );
});

it("sends the member's finished logs, ten to an archive, and no others", async () => {
  // Gives 100_1001.log to 124_1001.log. The numbers have three digits throughout, so sorting by
  // name keeps the order in which the slices below are cut: 10, 10 and 5.
  const own = Array.from({ length: 25 }, (_, index) => `${100 + index}_1001.log`);
  // One case each for what must stay: the log that is still being written (the spy below names 900
  // as current), a log without a member, and a log of member 1002.
  const kept = ['900_1001.log', '901.log', '902_1002.log'];
  for (const name of [...own, ...kept]) await device.disk.files.write(`log/${name}`, name);
  vi.spyOn(device.container.get(LoggingFromMessageBus), 'getCurrentLogFileName').mockReturnValue('900');

  await device.sync.archiveLogs();
  await idle();
  // Each archive here is small enough for one block, so posted has one entry per archive and its
  // names can stand for the archives.
  const archives = posted.map(({ name }) => Object.keys(unzipSync(onService(name)!)));
  expect(archives.toSorted()).toEqual([own.slice(0, 10), own.slice(10, 20), own.slice(20)]);
  expect(await namesIn('log')).toEqual(kept);
});

it("leaves another rider's archive to that rider", async () => {
  const { files } = device.disk;
  await files.write('log/1_1001.zip', 'of robin');
  await device.login.logout();
  await device.login.login('noor', noor.password);
  await device.sync.uploadArchivedLogs();
  await idle();
  expect([posted, await namesIn('log')]).toEqual([[], ['1_1001.zip']]);
});

it('gives an archive to the rider whose logs it holds, also when somebody else signs in meanwhile', async () => {
  const { files } = device.disk;
  await files.write('log/1_1001.log', 'of robin');
  // Bound before the spy replaces the method; inside the mock, files.copyFile would be the mock
  // itself.
  const copy = files.copyFile.bind(files);
  // Changes the rider in the middle of archiving, between choosing the logs and copying the first
  // one. The archive's name must still end in robin's id.
  vi.spyOn(files, 'copyFile').mockImplementationOnce(async (...paths) => {
    await device.login.logout();
    await device.login.login('noor', noor.password);
    return copy(...paths);
  });
  await device.sync.archiveLogs();
  await vi.waitFor(async () => expect(await namesIn('log')).toContainEqual(expect.stringMatching(/_1001\.zip$/)));
});

it('keeps a log that did not get into the archive', async () => {
  const { files } = device.disk;
  for (const name of ['1_1001.log', '2_1001.log']) await files.write(`log/${name}`, name);
  // Fails the first copy only. The second log is archived, sent and removed, while the first has
  // to stay because no archive holds it.
  vi.spyOn(files, 'copyFile').mockRejectedValueOnce(new Error('The disk is full'));
  await device.sync.archiveLogs();
  await idle();
  expect(await namesIn('log')).toEqual(['1_1001.log']);
});

it('goes on after a cut with the first block that the web service lacks', async () => {
  // One byte more than three blocks makes four blocks, numbered 0 to 3.
  const archive = randomBytes(3 * BLOCK_SIZE + 1);
  await device.disk.files.write('log/1_1001.zip', new Uint8Array(archive));
  // This sniffer runs after the one in beforeEach, so three entries mean that block 2 is just
  // being sent. That request and the next one are cut off, and block 2 gets through at its third
  // try: 0, 1, 2, 2, 2, 3. A restart from the beginning would show another 0.
  device.client.addRequestSniffer(({ data }) => {
    if (data?.blockId && posted.length === 3) current.service.faults.set(BLOCKS, { disconnects: true, times: 2 });
  });
  await device.sync.uploadArchivedLogs();
  expect([onService('1_1001.zip'), await namesIn('log')]).toEqual([undefined, ['1_1001.zip']]);

  await device.bus.publish({ type: MessageTypes.ArchiveLogs });
  await vi.waitFor(async () => expect(await namesIn('log')).toEqual([]), 20_000);
  expect(posted.map(({ block }) => block)).toEqual([0, 1, 2, 2, 2, 3]);
  expect(onService('1_1001.zip')?.equals(archive)).toBe(true);
});

// Each row gives the request that fails, the fault, where the archive ends up and how many block
// uploads were tried. An answer of 400 sets the archive aside after one try, whereas 500 is tried
// again: after four failures the fifth try succeeds, and if the failures go on, the device stops
// after five tries and keeps the archive for later.
it.each<[string, Fault, 'kept' | 'set aside' | 'sent', number]>([
  ['HEAD v2/applicationlogs/1_1001.zip', { disconnects: true }, 'kept', 0],
  ['HEAD v2/applicationlogs/1_1001.zip', { status: 200 }, 'set aside', 0],
  ['GET v2/applicationlogs/1_1001.zip', { status: 400 }, 'set aside', 0],
  ['GET v2/applicationlogs/1_1001.zip', { status: 200, body: 'many' }, 'set aside', 0],
  [BLOCKS, { status: 400 }, 'set aside', 1],
  [BLOCKS, { status: 500, times: 4 }, 'sent', 5],
  [BLOCKS, { status: 500 }, 'kept', 5],
  [`${BLOCKS}-complete`, { status: 500 }, 'kept', 1],
])('after %s with %j the archive is %s', async (request, fault, outcome, posts) => {
  const { files } = device.disk;
  await files.write('log/1_1001.zip', 'zipped');
  current.service.faults.set(request, fault);
  await device.sync.uploadArchivedLogs();
  const places = {
    kept: await files.exists('log/1_1001.zip'),
    'set aside': await files.exists('log_purge/failed/1_1001.zip'),
    sent: onService('1_1001.zip') !== undefined,
  };
  // The computed key replaces one of the three false values, so the archive must be in exactly one
  // place.
  expect(places).toEqual({ kept: false, 'set aside': false, sent: false, [outcome]: true });
  expect(posted).toHaveLength(posts);
  expect(device.trackedActions.some(({ action }) => action === 'ArchiveUploadFailed')).toBe(outcome === 'set aside');
});

it("tries an archive of the application's data five times, then sets it aside, and skips one that is gone", async () => {
  const { files } = device.disk;
  await files.mkdir('AppDataZips');
  for (const name of ['a.zip', 'b.zip']) await files.write(`AppDataZips/${name}`, 'zipped');
  const upload = vi.spyOn(device.container.get(AppDataZipsUpload), 'upload');
  const asked: number[] = [];
  device.bus.subscribe(MessageTypes.SyncAppDataZips, ({ numRetries }) => void asked.push(numRetries));
  // Replaces setTimeout alone and lets the fake clock move along with the real one, so that file
  // and network work still goes on while waits can be skipped.
  vi.useFakeTimers({ toFake: ['setTimeout'], shouldAdvanceTime: true });
  onTestFinished(() => void vi.useRealTimers());

  upload.mockRejectedValue(new Error('refused'));
  for (const numRetries of [0, 1, 2, 3, 4]) await device.sync.syncAppDataZips(numRetries);
  await vi.advanceTimersByTimeAsync(20_000);
  expect(asked.toSorted()).toEqual([0, 1, 2, 3, 4]);
  expect(await files.exists('AppDataZips/failed uploads/a.zip')).toBe(true);

  upload.mockResolvedValue();
  await device.sync.syncAppDataZips();
  expect(await namesIn('AppDataZips')).toEqual(['failed uploads']);

  // Names two files that are not on the disk, as if they had gone after the listing. The one
  // further message has the count 0, so a missing file does not use up a retry.
  vi.spyOn(files, 'getFiles').mockResolvedValueOnce(['AppDataZips/gone.zip', 'AppDataZips/next.zip']);
  await device.sync.syncAppDataZips();
  await vi.advanceTimersByTimeAsync(5000);
  expect(asked.slice(5)).toEqual([0]);
});

it('knows which logs are finished, and sends none of them alone', async () => {
  const logs = device.container.get(LogHandler);
  const [first, second] = ['1', '2'].map((name) => ({
    name,
    partition: '0',
    path: `log/${name}_1001.log`,
    type: 'log',
  }));
  await device.bus.publish({ type: MessageTypes.CompleteLogs, logs: [first!, second!] });
  const before = logs.getCompleteLogs();
  logs.removeCompletedLog(first!);
  // The first list is compared after the removal, so getCompleteLogs must return a list that a
  // later removal leaves alone.
  expect([before, logs.getCompleteLogs()]).toEqual([[first, second], [second]]);
  const put = vi.spyOn(device.client, 'put');
  expect(await device.sync.syncLogs()).toBe(true);
  expect(put).not.toHaveBeenCalled();
});

it('takes a single log file too', async () => {
  await device.container.get(ApplicationLogEndpoint).put({ name: '1_1001.log', content: 'started' });
  expect(String(onService('1_1001.log'))).toBe('started');
});

/*
 * Runs the archive service and the loader against a test device's files, with the browser calls
 * replaced by mocks. Each test seeds files by path, packs them, then unzips the result to see
 * which went in. The signed-in rider is member 1, hence the names that end in _1.
 */
import { workoutRecordTable } from '@app/data/tables/activityTables';
import { openDeviceAlone } from '@testing/storedRows';
import { strFromU8, unzipSync } from 'fflate';
import { expect, it, vi } from 'vitest';
import { SignedInRider } from '../session/SignedInRider';
import { MobileArchiveService } from './MobileArchiveService';
import { SupportFileLoader } from './SupportFileLoader';

async function deviceWith(paths: readonly string[]) {
  const device = await openDeviceAlone();
  const {
    container,
    disk: { files },
  } = device;
  for (const path of paths) {
    await files.mkdir(path.slice(0, path.lastIndexOf('/')));
    await files.write(path, `content of ${path}`);
  }
  const archives = container.get(MobileArchiveService);
  const browser = { downloadFile: vi.fn(), openLink: vi.fn(() => true) };
  return { ...device, files, archives, browser, loader: new SupportFileLoader(archives, files, browser) };
}

it("hands over the rider's logs, pending archives and rides, nobody else's, and leaves nothing behind", async () => {
  const { files, loader, browser, store, credentials, container } = await deviceWith([
    'log/1.log',
    'log/2_1.zip',
    'log/3_1.log',
    'log/4_7.zip',
    'log/5_7.log',
    'WorkoutRecords/own.txt',
    'WorkoutRecords/own-Normal.svg',
    'WorkoutRecords/deleted.txt',
    'WorkoutRecords/theirs.txt',
    'AppLogsZips/crashed/0.log',
  ]);
  await store(
    workoutRecordTable,
    { id: 'own', memberId: 1 },
    { id: 'deleted', memberId: 1, isDeleted: true },
    { id: 'theirs', memberId: 7 },
  );
  await loader.sharePackage(true);

  // The third argument of the latest download is the zip's content, so this reads anew after each
  // share.
  const packed = () => unzipSync(browser.downloadFile.mock.lastCall![2]);
  const entries = packed();
  // Logs lose the log folder from their path, while ride files keep their whole absolute one. The
  // svg stays out because only the exact path built from a ride's id matches.
  expect(Object.keys(entries).toSorted()).toEqual(['1.log', '2_1.zip', '3_1.log', 'documents/WorkoutRecords/own.txt']);
  expect(strFromU8(entries['1.log']!)).toBe('content of log/1.log');
  expect(browser.openLink).toHaveBeenCalledWith(expect.stringMatching(/^mailto:.*subject=%5BAppOffline%5D%20Share/));
  // The five seeded logs remain and the new archive is gone. The crashed staging folder was swept
  // by the first compress.
  expect([(await files.getFiles('log')).length, await files.getFiles('AppLogsZips')]).toEqual([5, []]);

  // With no member and no last rider, the owner falls back to 0 and no rides are looked up, which
  // leaves only the log without an owner.
  await credentials.clear();
  await loader.sharePackage(true);
  expect(Object.keys(packed())).toEqual(['1.log']);
  // Once a last rider is known, member 1's files are packed again although nobody is signed in.
  await container.get(SignedInRider).note(1);
  await container.get(SignedInRider).forget();
  await loader.sharePackage(true);
  expect(Object.keys(packed()).toSorted()).toEqual(Object.keys(entries).toSorted());
});

it('can be tried again after a failed read', async () => {
  const { files, loader, browser } = await deviceWith(['log/1.log']);
  // Only the first read fails, after the zip was made, so the loader's finally block has to delete
  // it.
  vi.spyOn(files, 'readRaw').mockRejectedValueOnce(new Error('unreadable'));
  await expect(loader.sharePackage(false)).rejects.toThrow('unreadable');
  expect(await files.getFiles('log')).toHaveLength(1);
  await loader.sharePackage(false);
  expect(browser.downloadFile).toHaveBeenCalledOnce();
});

it('keeps two archives apart that are made at once, and tells what is in each', async () => {
  const { files, archives } = await deviceWith(['log/1.log', 'log/ble/2.log', 'log/3.zip']);
  const pack = (...names: string[]) => archives.compress(names.map((name) => files.resolve(`log/${name}`)));
  // The missing gone.log fails to copy and is skipped, and 3.zip is filtered out because archives
  // are not included by default.
  const [first, second] = await Promise.all([pack('1.log', 'gone.log'), pack('ble/2.log', '3.zip')]);
  const namesIn = async (path: string) => Object.keys(unzipSync(await files.readRaw(path)));
  expect(first).toEqual({ path: expect.stringMatching(/log\/\d+_1\.zip$/), packed: ['/documents/log/1.log'] });
  expect([await namesIn(first!.path), await namesIn(second!.path)]).toEqual([['1.log'], ['ble/2.log']]);
});

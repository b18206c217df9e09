/*
 * Runs the archiver on real archives, built and read back with fflate, and on files held in
 * memory. Each test starts with an empty store and a new archiver, prepares files or an archive,
 * and then looks at the resulting folders and contents through the store. Several tests also list
 * the root, where a temporary folder left behind would show up.
 */
import type { FileStore } from '@platform/files/FileOperations';
import { openMemoryFiles } from '@platform/files/openMemoryFiles';
import { strToU8, unzipSync, zipSync } from 'fflate';
import { beforeEach, expect, it } from 'vitest';
import { ZipArchiver } from './ZipArchiver';

let files: FileStore;
let archiver: ZipArchiver;
const text = async (path: string) => new TextDecoder().decode(await files.read(path));
const names = async (folder: string) => (await files.list(folder)).map(({ name }) => name);

beforeEach(async () => {
  files = await openMemoryFiles();
  archiver = new ZipArchiver(files);
});

it('unpacks with its folders, telling how far it is', async () => {
  const contents = Object.fromEntries(
    Array.from({ length: 30 }, (_, index) => [
      `Workouts/${index % 3}/${index}.txt`,
      strToU8(String(index).repeat(50_000)),
    ]),
  );
  // The contents add up to 2,500,000 bytes, so a tenth of that, 250,000, is the step size rather
  // than 500,000. This makes nine steps, and the opening 0 comes on top.
  const progress: number[] = [];
  await archiver.extract(zipSync({ ...contents, 'Workouts/empty/': new Uint8Array() }), '/documents', (at) =>
    progress.push(at),
  );
  expect(await names('/documents/Workouts')).toEqual(['0', '1', '2', 'empty']);
  expect(await text('/documents/Workouts/1/28.txt')).toBe('28'.repeat(50_000));
  // The temporary folder beside `/documents` must be gone.
  expect(await names('/')).toEqual(['documents']);
  expect(progress.length).toBeGreaterThan(3);
  expect([progress[0], progress.at(-1)]).toEqual([0, 1]);
  // Sorting a copy keeps the reported order, so this fails if the progress ever falls back.
  expect(progress).toEqual([...progress].sort((a, b) => a - b));
});

it('leaves what the archive does not bring, and clears what an interrupted run left', async () => {
  await files.makeFolder('/documents/Workouts');
  await files.write('/documents/Workouts/mine', [strToU8('mine')]);
  // This is the temporary folder of `/documents`. If it were not emptied first, `Other` would be
  // moved into place with the new files.
  await files.makeFolder('/documents.unpacking/Other');
  await archiver.extract(zipSync({ Workouts: { theirs: strToU8('theirs') } }), '/documents');
  // `Workouts` exists on both sides, so it is merged and not replaced.
  expect([await names('/documents'), await names('/documents/Workouts')]).toEqual([['Workouts'], ['mine', 'theirs']]);
});

it.each(['../databases/container.sqlite', 'a/../../../x', '..'])('refuses an archive with %s in it', async (name) => {
  const archive = zipSync({ good: strToU8('good'), [name]: strToU8('bad') });
  await expect(archiver.extract(archive, '/documents')).rejects.toThrow('refused');
  // All names are checked before the first folder is made, so even the good entry leaves nothing
  // behind.
  expect(await names('/')).toEqual([]);
});

it('packs a folder with its sub-folders', async () => {
  await files.makeFolder('/logs/ble');
  // Longer than two reads of 500,000 bytes, so the file is packed in three pieces that must join
  // up. The empty file below has no piece at all, just the closing push.
  await files.write('/logs/a.log', [strToU8('a'.repeat(1_200_000))]);
  await files.write('/logs/ble/b.log', []);
  await archiver.create('/logs', '/logs.zip');
  const packed = unzipSync(await files.read('/logs.zip'));
  expect(Object.entries(packed).map(([name, { length }]) => [name, length])).toEqual([
    ['a.log', 1_200_000],
    ['ble/b.log', 0],
  ]);
  // Holds only if the contents are really compressed, not just stored.
  expect((await files.find('/logs.zip'))!.size).toBeLessThan(20_000);
});

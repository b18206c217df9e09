/*
 * Runs `MobileFileSystem` against a store in memory, so that paths, encodings, listings and errors
 * are checked through the whole way to the store and back. Each test starts with a new store that
 * holds only the folder log/old below the root.
 */
import type { FileStore } from '@platform/files/FileOperations';
import { openMemoryFiles } from '@platform/files/openMemoryFiles';
import { beforeEach, expect, it, vi } from 'vitest';
import { ROOT_DIRECTORY } from './FileSystem';
import { MobileFileSystem } from './MobileFileSystem';

let store: FileStore;
let files: MobileFileSystem;

beforeEach(async () => {
  store = await openMemoryFiles();
  files = new MobileFileSystem(store);
  await files.mkdir('log/old');
});

// A relative path is folded and may leave the root through "..", while an absolute one stays as it
// is.
it.each([
  [undefined, ROOT_DIRECTORY],
  ['', ROOT_DIRECTORY],
  ['Workouts/12.txt', `${ROOT_DIRECTORY}/Workouts/12.txt`],
  ['./a//b/../c', `${ROOT_DIRECTORY}/a/c`],
  ['../databases/container.sqlite', '/databases/container.sqlite'],
  ['/elsewhere/x', '/elsewhere/x'],
])('resolves %s to %s', (path, resolved) => {
  expect(files.resolve(path)).toBe(resolved);
});

it('writes a long sequence in large pieces, over or after what was there', async () => {
  const write = vi.spyOn(store, 'write');
  const lines = Array.from({ length: 250 }, (_, index) => String(index % 10).repeat(999) + '\n');
  await files.write('log/ride', 'old');
  await files.write('log/ride', lines);
  expect(write.mock.calls[1]![1].map((piece) => piece.length)).toEqual([100_000, 100_000, 50_000]);
  await files.append(
    'log/ride',
    (function* () {
      // The four bytes of the emoji are split over two chunks. They survive because bytes are
      // joined undecoded and only the whole file is turned into text.
      yield 'é';
      yield new Uint8Array([0xf0, 0x9f]);
      yield new Uint8Array([0x98, 0x80]);
    })(),
  );
  expect(await files.read('log/ride')).toBe(lines.join('') + 'é😀');
  // An empty sequence yields no pieces, yet the write must still empty the file.
  await files.write('log/ride', []);
  expect(await files.getLength('log/ride')).toBe(0);
});

it('reads and writes Base64', async () => {
  // More than two rounds of the loop in `toText`: 32,768 + 32,768 + 4,464 bytes. The period of 251
  // does not divide the round's length, so misplaced rounds would show.
  const bytes = Uint8Array.from({ length: 70_000 }, (_, index) => index % 251);
  const encoded = Buffer.from(bytes).toString('base64');
  await files.write('image.png', encoded, 'base64');
  expect(await files.readRaw('image.png')).toEqual(bytes);
  expect(await files.read('image.png', 'base64')).toBe(encoded);
  // Length and position count the file's bytes, not Base64 characters: 6 bytes from position 3 are
  // bytes 3 to 8.
  expect(await files.readOffset('image.png', 6, 3, 'base64')).toBe(Buffer.from(bytes.slice(3, 9)).toString('base64'));
});

it('lists a folder, and every file below it with its date', async () => {
  const before = Date.now();
  await files.write('log/z.log', 'z');
  await files.write('log/old/a.log', 'a');
  // The plain listing names the folder itself and does not look inside; the dated one below
  // replaces it by its files.
  expect(await files.getFiles('log')).toEqual([`${ROOT_DIRECTORY}/log/old`, `${ROOT_DIRECTORY}/log/z.log`]);
  const dated = await files.getFilesWithDate('log');
  expect(dated.map(({ path }) => path)).toEqual([`${ROOT_DIRECTORY}/log/old/a.log`, `${ROOT_DIRECTORY}/log/z.log`]);
  expect(dated[0]!.date.getTime()).toBeGreaterThanOrEqual(before);
  expect([await files.isFile('log'), await files.isFile('log/z.log'), await files.isFile('none')]).toEqual([
    false,
    true,
    false,
  ]);
  expect([await files.exists('log'), await files.exists('none')]).toEqual([true, false]);
});

it('passes failures on', async () => {
  // This error is made by `getLength` itself; the next two come from the store.
  await expect(files.getLength('none')).rejects.toMatchObject({ code: 'ENOENT' });
  await expect(files.append('none/x', 'x')).rejects.toMatchObject({ code: 'ENOENT' });
  await expect(files.delete('none')).rejects.toMatchObject({ code: 'ENOENT' });
});

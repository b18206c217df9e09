/*
 * Exercises the file operations through their asynchronous form, over files opened in memory.
 * Before each test the store is opened anew and given the folders `/a` and `/a/b`, on which the
 * paths in the tests rely.
 */
import { beforeEach, describe, expect, it } from 'vitest';
import type { FileStore } from './FileOperations';
import { openMemoryFiles } from './openMemoryFiles';

let files: FileStore;
const bytes = (text: string) => new TextEncoder().encode(text);
const text = async (path: string) => new TextDecoder().decode(await files.read(path));
const names = async (folder: string) => (await files.list(folder)).map(({ name }) => name);

beforeEach(async () => {
  files = await openMemoryFiles();
  await files.makeFolder('/a/b');
});

it('keeps appends in the order in which they were issued, and reads any part of them', async () => {
  const lines = Array.from({ length: 2000 }, (_, index) => `${index}:${'x'.repeat(index % 97)}\n`);
  // At 20,000 bytes this line is too long to share a piece, so it is stored between runs of small
  // ones. It starts at byte 51,885, which makes the range from 40,000 to 70,000 below begin in
  // small pieces and end inside it.
  lines[1000] = 'long'.repeat(5000);
  await Promise.all(lines.map((line) => files.append('/a/log', [bytes(line)])));
  const whole = lines.join('');
  expect(await text('/a/log')).toBe(whole);
  // The text is plain ASCII, so its length in characters equals its size in bytes.
  expect((await files.find('/a/log'))?.size).toBe(whole.length);
  // The last two ranges reach past the end: one gets the 5 bytes that are left, the other gets
  // none.
  for (const [position, length] of [
    [0, 10],
    [3499, 3],
    [40_000, 30_000],
    [whole.length - 5, 99],
    [whole.length + 5, 9],
  ] as const) {
    const part = await files.read('/a/log', position, length);
    expect(new TextDecoder().decode(part)).toBe(whole.slice(position, position + length));
  }
});

it('replaces, copies and moves files over others', async () => {
  await files.write('/a/one', [bytes('one'), bytes(' and more')]);
  await files.write('/a/one', [bytes('1')]);
  await files.copy('/a/one', '/a/two');
  // The copy holds '1' and becomes '12', which is expected at `/a/b/three` after the move.
  await files.append('/a/two', [bytes('2')]);
  await files.move('/a/two', '/a/b/three');
  await files.write('/a/four', [bytes('4')]);
  await files.move('/a/four', '/a/one');
  expect([await names('/a'), await names('/a/b')]).toEqual([['b', 'one'], ['three']]);
  expect([await text('/a/one'), await text('/a/b/three')]).toEqual(['4', '12']);
});

it('moves and removes a folder with all that is in it', async () => {
  await files.write('/a/b/x', [bytes('x')]);
  await files.move('/a', '/moved');
  expect(await text('/moved/b/x')).toBe('x');
  await files.remove('/moved');
  expect(await names('/')).toEqual([]);
});

describe('refuses', () => {
  // In the last case the target is the folder that holds `/a/b`. That is not a move into itself,
  // so the code is EEXIST and not EINVAL.
  it.each<[string, string, () => Promise<unknown>]>([
    ['reading what is not there', 'ENOENT', () => files.read('/a/none')],
    ['removing what is not there', 'ENOENT', () => files.remove('/a/none')],
    ['moving what is not there', 'ENOENT', () => files.move('/a/none', '/a/x')],
    ['listing what is not there', 'ENOENT', () => files.list('/none')],
    ['writing into a missing folder', 'ENOENT', () => files.write('/none/x', [])],
    ['moving into a missing folder', 'ENOENT', () => files.move('/a/b', '/none/x')],
    ['reading a folder', 'EISDIR', () => files.read('/a/b')],
    ['a folder inside itself', 'EINVAL', () => files.move('/a', '/a/b/c')],
    ['a folder over another', 'EEXIST', () => files.move('/a/b', '/a/../a')],
  ])('%s', async (_what, code, attempt) => {
    await expect(attempt()).rejects.toMatchObject({ name: 'FileError', code });
  });

  it('one call without harm to the others issued with it', async () => {
    await files.write('/a/x', [bytes('before')]);
    // `allSettled` waits for all three calls, where `all` would reject as soon as the copy fails.
    const results = await Promise.allSettled([
      files.append('/a/x', [bytes(' after')]),
      files.copy('/a/x', '/none/x'),
      files.write('/a/y', [bytes('y')]),
    ]);
    expect(results.map(({ status }) => status)).toEqual(['fulfilled', 'rejected', 'fulfilled']);
    expect([await text('/a/x'), await text('/a/y')]).toEqual(['before after', 'y']);
  });
});

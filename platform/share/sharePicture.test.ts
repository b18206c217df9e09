/*
 * Checks when a picture goes to the share sheet, when it is downloaded instead and when the
 * failure reaches the caller. `navigator` and the download module are replaced, so no real sheet
 * or file is involved.
 */
import { afterEach, expect, it, vi } from 'vitest';
import { downloadFile } from '../files/downloadFile';
import { sharePicture } from './sharePicture';

vi.mock('../files/downloadFile');
afterEach(() => vi.unstubAllGlobals());

/**
 * `canShare` agrees, so `share` is reached, and its rejection carries the name by which
 * `sharePicture` decides.
 */
const sheetThatFails = (name: string) => ({
  canShare: () => true,
  share: () => Promise.reject(new DOMException('', name)),
});

it.each<[string, object, number]>([
  ['takes the picture', { canShare: () => true, share: () => Promise.resolve() }, 0],
  ['is cancelled', sheetThatFails('AbortError'), 0],
  ['comes too long after the press', sheetThatFails('NotAllowedError'), 1],
  ['counts as open since an earlier time', sheetThatFails('InvalidStateError'), 1],
  ['takes no files', { canShare: () => false }, 1],
  ['does not exist', {}, 1],
])('downloads only if it must, when the share sheet %s', async (_, browser, downloads) => {
  // The mock would otherwise go on counting from one row of the table to the next.
  vi.mocked(downloadFile).mockClear();
  vi.stubGlobal('navigator', browser);
  await sharePicture('ride.png', new Blob(['png']));
  expect(downloadFile).toHaveBeenCalledTimes(downloads);
});

it('rejects when the share sheet fails', async () => {
  vi.stubGlobal('navigator', sheetThatFails('DataError'));
  await expect(sharePicture('ride.png', new Blob(['png']))).rejects.toThrow();
});

/*
 * Runs the real service on files held in memory and checks how it deals with a missing ride file,
 * a folder that fails and a malformed picture.
 */
import { loggerTo } from '@app/core/logging/TaggedLogger';
import { ImageWriter } from '@app/data/files/ImageWriter';
import { MobileFileSystem } from '@app/data/files/MobileFileSystem';
import { emptyDataPoint } from '@app/formats/ride-file/CyclingData';
import { openMemoryFiles } from '@platform/files/openMemoryFiles';
import { expect, test, vi } from 'vitest';
import { ActivityDataService } from './ActivityDataService';
import { AspectRatio } from './rideFilePaths';

async function open() {
  const files = new MobileFileSystem(await openMemoryFiles());
  const log = vi.fn<(...values: unknown[]) => void>();
  // The last argument stands in for the XML check: a text passes if it ends with '/>', so '<svg'
  // is malformed.
  const service = new ActivityDataService(files, new ImageWriter(files), loggerTo(log), (svg) => svg.endsWith('/>'));
  return { files, log, service };
}

test('a ride without a file reads as empty, and an upload can tell the difference', async () => {
  const { service } = await open();
  expect([await service.hasData('a'), (await service.readData('a')).workoutData]).toEqual([false, []]);
});

test('a folder that could not be made is tried again at the next write', async () => {
  const { files, service } = await open();
  const write = () => service.writeData({ id: 'a' }, { workoutData: [emptyDataPoint(0)], intervalData: [] });
  // Only the first `mkdir` fails. Had the service kept that rejected promise, the second write
  // would fail as well.
  vi.spyOn(files, 'mkdir').mockRejectedValueOnce(new Error('The disk is full'));
  await expect(write()).rejects.toThrow('The disk is full');
  await write();
  expect((await service.readData('a')).workoutData).toHaveLength(1);
});

test('a malformed picture is logged and still written', async () => {
  const { files, log, service } = await open();
  await service.writeImage('a', '<svg', AspectRatio.Normal);
  expect(await files.read('WorkoutRecords/a-Normal.svg')).toBe('<svg');
  // Once for the text before it is written, and once for the same text read back.
  expect(log).toHaveBeenCalledTimes(2);
});

/*
 * Generates pictures on a signed-in test device and reads them back from its store. The tests
 * insert rows straight into the database, write small ride files beside them and then call
 * generateImages, once or several times. They cover drawing without a map service, replacing
 * damaged files, and fetching maps from a local HTTP server whose answer changes between runs.
 */
import type { Container } from '@app/core/container/Container';
import { ActivityType } from '@app/core/enumerations';
import { DbContext } from '@app/data/context/DbContext';
import { WorkoutRecordRepository } from '@app/data/repositories/WorkoutRecordRepository';
import { MapService } from '@app/domain/pictures/MapService';
import { type PictureOwner, StoredPictures } from '@app/domain/pictures/StoredPictures';
import { ActivityDataService } from '@app/domain/rides/ActivityDataService';
import { AspectRatio } from '@app/domain/rides/rideFilePaths';
import { emptyDataPoint } from '@app/formats/ride-file/CyclingData';
import { insert, rowsOf } from '@testing/databases';
import { robin, serviceForEachTest } from '@testing/service';
import { openTestDevice } from '@testing/testDevice';
import { once } from 'node:events';
import { createServer } from 'node:http';
import type { AddressInfo } from 'node:net';
import { expect, it, onTestFinished } from 'vitest';

const { current } = serviceForEachTest();

/**
 * The configure callback goes to openTestDevice, which lets a test bind its own services in the
 * container; the map test replaces MapService this way.
 */
async function openDevice(configure?: (container: Container) => void) {
  const device = await openTestDevice(current.service.apiAddress, undefined, { configure });
  await device.login.login('robin', robin.password);
  const { container, disk } = device;
  // Three points suffice for a file. The latitude alone decides whether there is a track: it is
  // 61, 62 and 63 with one and null without, while the longitude is set either way.
  const writeFile = (id: string, hasTrack: boolean) => {
    const workoutData = [1, 2, 3].map((ticks) => ({
      ...emptyDataPoint(ticks),
      power: 200,
      speed: 30,
      latitude: hasTrack ? 60 + ticks : null,
      longitude: 10,
    }));
    return container.get(ActivityDataService).writeData({ id }, { workoutData, intervalData: [] });
  };
  return {
    ...device,
    writeFile,
    async addRide(id: string, { isOutside = false, hasTrack = false, dateTime = 0 } = {}) {
      await insert(disk.database, 'WorkoutRecord', {
        id,
        isOutside: Number(isOutside),
        dateTime,
        ftp: 200,
        duration: 3,
        memberId: 1001,
      });
      // An id with a slash gets its row but no file.
      if (!id.includes('/')) await writeFile(id, hasTrack);
    },
    async pictureOf(id: string) {
      return container.get(StoredPictures).read((await container.get(WorkoutRecordRepository).find(id))!);
    },
  };
}

/** A drawing in which something has the colour. */
const drawingWith = (color: string) => ({
  kind: 'svg',
  drawing: expect.objectContaining({
    shapes: expect.arrayContaining([
      expect.objectContaining({ attributes: expect.objectContaining({ stroke: color }) }),
    ]),
  }),
});

// The query sorts by dateTime, newest first, and pages hold five rows. The failing row has 9 and
// so leads the first page, followed by indoors-5 to indoors-2. The picture of indoors-1 therefore
// shows that the work went on to the second page.
it('gives every ride and run a picture without a map service, also after one that fails', async () => {
  const { addRide, writeFile, pictureOf, sync, disk } = await openDevice();
  await addRide('../escape', { dateTime: 9 });
  for (const index of [1, 2, 3, 4, 5]) await addRide(`indoors-${index}`, { dateTime: index });
  await addRide('tracked', { isOutside: true, hasTrack: true });
  await addRide('untracked', { isOutside: true });
  for (const [id, type] of [
    ['run', ActivityType.Running],
    ['swim', ActivityType.Swimming],
  ] as const) {
    await insert(disk.database, 'Activity', { id, type, memberId: 1001, duration: 3 });
    await writeFile(id, false);
  }
  expect(await pictureOf('tracked')).toEqual({ kind: 'pending' });

  await sync.generateImages();
  expect(await pictureOf('indoors-1')).toEqual(drawingWith('#90ee90'));
  expect(await pictureOf('tracked')).toEqual(drawingWith('#fd6844'));
  expect(await pictureOf('untracked')).toEqual(drawingWith('#26E3D2'));
  // The run has no WorkoutRecord for pictureOf to find, so its file is checked directly.
  expect(await disk.files.exists('WorkoutRecords/run-WideScreen.svg')).toBe(true);
  // The swim has a file too but gets no stamp, because the activity query asks for runs only.
  expect(await rowsOf(disk.database, 'SELECT id FROM Activity WHERE imagesLastGenerated IS NOT NULL')).toEqual([
    { id: 'run' },
  ]);
});

it('draws the broken picture of a ride and of a run again', async () => {
  const { addRide, writeFile, sync, disk, container } = await openDevice();
  await addRide('ride');
  await insert(disk.database, 'Activity', { id: 'run', type: ActivityType.Running, memberId: 1001, duration: 3 });
  await writeFile('run', false);
  const pictures = async () => {
    const ride = await container.get(WorkoutRecordRepository).find('ride');
    const run = await container.get(DbContext).activities.get('run');
    const read = (owner: PictureOwner) => container.get(StoredPictures).read(owner, AspectRatio.WideScreen);
    // The results keep this order, ride first, which the expectations below rely on.
    return Promise.all([read(ride!), read(run!)]);
  };
  await sync.generateImages();
  // The files are cut off in the middle of a tag. Both rows were stamped by the first run, and the
  // queries pass over fresh stamps, so the redrawing below also shows that the stamps did not
  // outlive the damage.
  for (const id of ['ride', 'run']) await disk.files.write(`WorkoutRecords/${id}-WideScreen.svg`, '<svg width');
  expect(await pictures()).toEqual([{ kind: 'broken' }, { kind: 'broken' }]);
  await sync.generateImages();
  expect(await pictures()).toEqual([drawingWith('#ffff4d'), drawingWith('#26E3D2')]);
});

it('stores the maps of a map service, and nothing else that it answers', async () => {
  const png = Buffer.from('89504e470d0a1a0a', 'hex');
  const requests: { url?: string; authorization?: string }[] = [];
  // The server reads this variable at each request, so assigning it changes the next answer.
  let answer: [number, Buffer | string];
  const maps = createServer(({ url, headers }, response) => {
    requests.push({ url, authorization: headers.authorization });
    // Closing each connection keeps idle sockets from delaying the shutdown of the server.
    response.writeHead(answer[0], { Connection: 'close' }).end(answer[1]);
  }).listen(0, '127.0.0.1');
  onTestFinished(() => void maps.close());
  // The port is chosen by the system and is known only once the server listens.
  await once(maps, 'listening');
  const address = `http://127.0.0.1:${(maps.address() as AddressInfo).port}/map`;
  const { addRide, pictureOf, sync, logs } = await openDevice((container) =>
    container.bind(MapService).toConstant(new MapService(address, { googleMapsStaticKey: 'the-map-key' })),
  );
  await addRide('ride', { isOutside: true, hasTrack: true });

  // The loop assigns the outer variable that the server reads. A refusal and a successful status
  // with a body that is no image must both leave the ride pending, and so open to the next run.
  for (answer of [
    [403, 'no'],
    [200, '<html>'],
  ] as const satisfies (typeof answer)[]) {
    await sync.generateImages();
    expect(await pictureOf('ride')).toEqual({ kind: 'pending' });
  }
  answer = [200, png];
  await sync.generateImages();
  expect(await pictureOf('ride')).toEqual({ kind: 'png', base64: png.toString('base64') });
  // A property that is undefined counts as missing in this comparison, so the matching request
  // must have carried no authorization header.
  expect(requests).toContainEqual({
    url: expect.stringMatching(
      /^\/map\?maptype=terrain&size=177x118&path=weight:3%7Ccolor:0xe31d1ab3%7Cenc:.+&scale=1&key=the-map-key$/,
    ),
  });
  expect(logs.join()).toContain('status 403');
  // The key is part of the requested address, so a log that quoted the address would contain it.
  expect(logs.join()).not.toContain('the-map-key');
});

/*
 * Starts a test device twice on the same disk and counts the requests for the member, before the
 * storage opens and in all.
 */
import { HttpClient } from '@app/api/HttpClient';
import { robin, serviceForEachTest } from '@testing/service';
import { newTestDisk, openTestDevice } from '@testing/testDevice';
import { beforeAll, expect, it, vi } from 'vitest';
import { prepareSignIn } from './prepareSignIn';

const { current } = serviceForEachTest();
// On a busy machine, the test runner compiles the first screen for longer than the application waits for it.
beforeAll(() => import('@app/views/home/career/CareerView'));

it('asks for the known rider before the storage is open, and the sign-in takes that answer', async () => {
  const disk = await newTestDisk();
  const requests = vi.spyOn(current.service.faults, 'take');
  const asked = () => requests.mock.calls.filter(([, path]) => path === 'v4/members').length;
  const start = async () => {
    requests.mockClear();
    let early = 0;
    const device = await openTestDevice(current.service.apiAddress, disk, {
      beforeStorage: async (container) => {
        await prepareSignIn(container);
        // The request for the member is sent without being awaited, so this later round trip gives
        // it time to reach the service before it is counted.
        await container.get(HttpClient).get('v1/ping');
        early = asked();
      },
    });
    return { device, early, isSignedIn: await device.login.autoLogIn(), inAll: asked() };
  };

  const { device, ...first } = await start();
  // Nobody is stored on the new disk yet, so nothing is asked ahead.
  expect(first).toEqual({ early: 0, isSignedIn: false, inAll: 0 });
  await device.login.login('robin', robin.password);
  // One early request and still one in all: the automatic sign-in sent none of its own.
  expect(await start()).toMatchObject({ early: 1, isSignedIn: true, inAll: 1 });
});

/*
 * Checks against a running service that sign-in and packaged workouts live on a device's disk, not
 * in the service or in shared memory.
 */
import { RAMP_TEST_ID } from '@app/core/training/workoutIds';
import { WorkoutRepository } from '@app/data/repositories/WorkoutRepository';
import { startService } from '@service/startService';
import { expect, onTestFinished, test } from 'vitest';
import { newTestDisk, openTestDevice, restart } from './testDevice';

test('a restarted device has its rider and the packaged workouts, and another device has neither', async () => {
  const service = await startService();
  onTestFinished(() => service.stop());
  const first = await openTestDevice(service.apiAddress, await newTestDisk({ workouts: true }));
  await first.login.login('robin', 'up-the-long-hill');

  // The restart reuses the first device's disk, while the other device gets a new one without the
  // packaged workouts and never signs in.
  const devices = [await restart(first), await openTestDevice(service.apiAddress)];
  const found = devices.map(async ({ login, container }) => [
    login.isLoggedIn,
    await container.get(WorkoutRepository).hasData(RAMP_TEST_ID),
  ]);
  expect(await Promise.all(found)).toEqual([
    [true, true],
    [false, false],
  ]);
}, 30_000);

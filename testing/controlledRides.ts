import { FitnessThresholdSource } from '@app/core/enumerations';
import { initControllerFactory } from '@app/player/controllerFactory';
import type { RideArgs } from '@app/player/rideArguments';
import { type RunningService, startService } from '@service/startService';
import { afterAll, beforeAll, onTestFinished, vi } from 'vitest';
import { installWorkout, type Stretch, TEST_WORKOUT_ID } from './rides';
import { recordPrompts } from './scriptedPrompts';
import { robin } from './service';
import { newTestDisk, openTestDevice, type TestDevice, type TestDeviceOptions, type TestDisk } from './testDevice';

/** At an FTP of 200 W this is a minute at 100 W, two minutes at 200 W and a minute at 80 W. */
export const THREE_STEPS: readonly Stretch[] = [
  [60, 50],
  [120, 100, 'Effort 1'],
  [60, 40],
];

/**
 * Gives the signed-in rider an FTP of 200 W, and puts every timer under the test's control until the test ends. Requests
 * go on working; wait for their results with `vi.waitFor`, which lets time pass meanwhile.
 */
export async function prepareToRide({ members }: TestDevice): Promise<void> {
  await members.updateFtp(200, FitnessThresholdSource.AcceptedRampTestResult);
  await members.update(
    { isCadenceTriggeringPermitted: true, isWorkoutTextHidden: false, powerSmoothingPeriod: 0 },
    { sync: false },
  );
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout', 'setInterval', 'clearInterval', 'Date', 'performance'] });
  onTestFinished(() => void vi.useRealTimers());
}

export async function pass(seconds: number): Promise<void> {
  await vi.advanceTimersByTimeAsync(seconds * 1000);
}

/** Opens a ride as the player's screen does, and closes it when the test ends. */
export async function openRide({ container }: TestDevice, args: Partial<RideArgs> = {}) {
  const prompts = recordPrompts(container);
  const ride = await initControllerFactory(container)({ workoutId: TEST_WORKOUT_ID, basedOnFtp: 200, ...args });
  onTestFinished(() => ride.dispose());

  /** Lets time pass until the tick has just been played. */
  async function rideTo(tick: number): Promise<void> {
    for (let stalled = 0; ride.lastPlayedTick !== tick; stalled++) {
      if (stalled > 100) throw new Error(`The ride stands at ${ride.lastPlayedTick}, ${ride.stage}, short of ${tick}`);
      const before = ride.lastPlayedTick;
      await pass(0.1);
      if (ride.lastPlayedTick !== before) stalled = 0;
    }
  }
  return { ride, prompts, rideTo };
}

/**
 * Gives the tests of a file one web service and one disk, on which Robin is signed in and the test workout is installed.
 * Each `start` opens the application anew on that disk, offline. `mount` also signs in and prepares to ride.
 */
export function ridersForFile(workout = THREE_STEPS, install?: (device: TestDevice) => Promise<void>) {
  let service: RunningService;
  let disk: TestDisk;
  beforeAll(async () => {
    [service, disk] = await Promise.all([startService(), newTestDisk({ workouts: true })]);
    const device = await openTestDevice(service.apiAddress, disk, { isShared: true });
    await device.login.login('robin', robin.password);
    device.network.setConnected(false);
    await installWorkout(device, workout);
    await install?.(device);
    device.end();
  }, 60_000);
  afterAll(() => service.stop());

  async function start(options?: TestDeviceOptions): Promise<TestDevice> {
    const device = await openTestDevice(service.apiAddress, disk, options);
    device.network.setConnected(false);
    return device;
  }

  async function mount(options?: TestDeviceOptions): Promise<TestDevice> {
    const device = await start(options);
    await device.login.autoLogIn();
    await prepareToRide(device);
    return device;
  }
  return { start, mount, service: () => service, disk: () => disk };
}

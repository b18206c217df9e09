/*
 * Brings a rider on a new device as far as a paired trainer, and then hurries the ride along with
 * turbo mode.
 */
import type { Page } from 'playwright-core';
import { expect, vi } from 'vitest';
import { type Application, type Device, type Screen, signIn } from './application';
import { openDevices, pairTestDevice } from './devices';
import { chooseFromWorkoutMenu, finishTour } from './player';

/** The short course comes with the first synchronisation, which ends with the survey's tables. */
export async function signInAndPair(
  application: Application,
  screen: Screen,
  username: string,
  open = (device: Device) => device.open(),
): Promise<Page> {
  const page = await open(await application.newDevice(screen));
  // The spy still calls the real `take`. Spying on it again returns the same spy with its old
  // calls, so without `mockClear` an earlier rider's request would end the wait too soon.
  const requests = vi.spyOn(application.service.faults, 'take').mockClear();
  await signIn(page, username);
  const hasAsked = () => requests.mock.calls.some(([, resource]) => resource === 'v1/surveyresponses');
  await expect.poll(hasAsked, { timeout: 180_000 }).toBe(true);
  await openDevices(page);
  await pairTestDevice(page, 'Trainer');
  return page;
}

/**
 * Returns once turbo mode is chosen, without waiting for the ride to end.
 */
export async function rideToTheEnd(page: Page): Promise<void> {
  await finishTour(page);
  await chooseFromWorkoutMenu(page, 'Toggle Turbo Mode');
}

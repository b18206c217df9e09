/*
 * Interrupts a first synchronisation by closing the page, and checks that a new page of the same
 * device takes it up without another sign-in and finishes it.
 */
import { afterAll, afterEach, beforeAll, expect, test } from 'vitest';
import { Application, signIn } from './application';

let application: Application;

beforeAll(async () => {
  application = await Application.start();
});
afterEach(() => application.putDevicesAway());
afterAll(() => application.stop());

test('the first synchronisation shows its progress, and goes on after the page was closed', async () => {
  const { faults } = application.service;
  const device = await application.newDevice('phone');
  faults.set('v1/activities', { hangs: true });
  const first = await device.open();
  await signIn(first);
  await first.getByTestId('firstSyncBanner').getByText('Activities 0%').waitFor();
  expect(await first.getByTestId('firstSyncBanner').innerText()).toContain('Downloading your training');
  await first.close();

  // The hanging request must be released, or the banner would never leave. The delay of a second
  // keeps it up long enough to be seen.
  faults.clear();
  faults.set('v1/surveyresponses', { delay: 1000 });
  const second = await device.open();
  await second.getByTestId('firstSyncBanner').waitFor();
  await second.getByTestId('firstSyncBanner').waitFor({ state: 'detached' });
});

/*
 * Runs one journey through pairing, calibrating, renaming and forgetting a simulated power meter.
 * The first page does the pairing and renaming. A second page of the same device must then find
 * the new name and the calibration without pairing again.
 */
import { afterAll, afterEach, beforeAll, expect, it } from 'vitest';
import { Application, signIn } from './application';
import { openDevices, pairTestDevice } from './devices';

let application: Application;
beforeAll(async () => void (application = await Application.start()));
afterEach(() => application.putDevicesAway());
afterAll(() => application?.stop());

it('pairs, zeroes and renames a power meter, finds it so in the next tab, and forgets it', async () => {
  const device = await application.newDevice('phone');
  let page = await device.open();
  // Reads `page` at the time of the call, so after the reassignment below it presses in the second
  // page.
  const press = (name: string | RegExp) => page.getByRole('button', { name, exact: true }).last().click();
  await signIn(page, 'noor');
  await openDevices(page);
  await pairTestDevice(page, 'Power');

  await press(/^SimPower/);
  await press('Calibrate Now');
  expect(await page.getByTestId('offset').innerText()).toContain('-100');
  await press('Change Device Name');
  // The blanks around the name must not survive: the card is later looked up as exactly `Left
  // crankWattsCard`.
  await page.getByTestId('deviceNameInput').fill('  Left crank ');
  await press('Save');
  await page.getByText('Name Changed').waitFor();

  await page.close();
  page = await device.open();
  await openDevices(page);
  await page.getByTestId('Left crankWattsCard').getByText('200').waitFor();
  await press('Left crank');
  await page.getByRole('button', { name: 'Calibrated' }).waitFor();
  await press('Forget Device');
  await press('Forget Device');
  await page.getByTestId('pairDeviceButtonLeft crank').waitFor();
});

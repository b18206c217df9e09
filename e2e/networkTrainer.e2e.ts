/*
 * Checks the whole way to a network trainer: the application is started with the scripted
 * trainer's `zeroconf`, a phone pairs it, its reported watts reach the screen, and a target comes
 * back to it.
 */
import { ScriptedNetworkTrainer } from '@testing/ScriptedNetworkTrainer';
import { expect, it, onTestFinished } from 'vitest';
import { Application, PAGES, signIn } from './application';
import { openDevices } from './devices';

it('finds a trainer on the network through the bridge, drives it and shows its watts', async () => {
  const trainer = await ScriptedNetworkTrainer.start();
  const application = await Application.start(PAGES, [], { zeroconf: trainer.zeroconf });
  // The report is repeated, so one still arrives after the pairing, whenever that is done.
  const pedalling = setInterval(() => void trainer.report(187), 500);
  onTestFinished(async () => {
    clearInterval(pedalling);
    await Promise.all([application.stop(), trainer.stop()]);
  });

  const page = await (await application.newDevice('phone')).open();
  await signIn(page, 'sam');
  await openDevices(page);
  await page.getByTestId(/^pairDeviceButton.*KICKR/i).click();
  await page
    .getByTestId(/WattsCard$/)
    .getByText('187')
    .waitFor();
  await expect.poll(() => trainer.firmware.targetWatts, { timeout: 60_000 }).toBe(50);
  expect(trainer.violations).toEqual([]);
  await application.putDevicesAway();
});

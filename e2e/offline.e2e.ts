import type { Page } from 'playwright-core';
import { afterAll, afterEach, beforeAll, expect, it } from 'vitest';
import { Application, signIn } from './application';

let application: Application;
beforeAll(async () => void (application = await Application.start()));
afterEach(() => application.putDevicesAway());
afterAll(() => application?.stop());

const connectionError = (page: Page) => page.getByText('Connection Error');
const isKeptForOffline = (page: Page) => page.evaluate(async () => void (await navigator.serviceWorker.ready));

it('starts without a network once it was loaded, and tells when the network is back', async () => {
  const device = await application.newDevice('phone');
  const page = await device.open();
  await signIn(page);
  await isKeptForOffline(page);

  await device.context.setOffline(true);
  await page.reload();
  await connectionError(page).waitFor();
  await page.getByRole('banner').getByRole('heading', { name: 'Career' }).waitFor();
  await device.context.setOffline(false);
  await connectionError(page).waitFor({ state: 'hidden' });
});

it('tells of a network that drops while it is used, and takes the banner away when it is back', async () => {
  const device = await application.newDevice('tablet');
  const page = await device.open();
  await signIn(page);
  expect(await connectionError(page).count()).toBe(0);

  await device.context.setOffline(true);
  // Coming back to the application asks the web service for news.
  await page.evaluate(() => document.dispatchEvent(new Event('visibilitychange')));
  await connectionError(page).waitFor();
  await page.getByRole('button', { name: 'Learn More' }).click();
  await page.getByRole('button', { name: 'Got it!' }).click();
  await device.context.setOffline(false);
  await connectionError(page).waitFor({ state: 'hidden' });
});

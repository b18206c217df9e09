import { setTimeout } from 'node:timers/promises';
import { afterAll, afterEach, beforeAll, expect, it } from 'vitest';
import { Application, reload, signIn } from './application';
import { eventually } from './eventually';

let application: Application;
beforeAll(async () => void (application = await Application.start()));
afterEach(() => application.putDevicesAway());
afterAll(() => application?.stop());

it('is used in one tab at a time, and moves to the one that takes over', async () => {
  const device = await application.newDevice('phone');
  const first = await device.open();
  await first.getByTestId('usernameInput').waitFor();

  const second = await device.open();
  await second.getByRole('heading', { name: 'Velantor is already open' }).waitFor();
  await second.getByRole('button', { name: 'Use Velantor here' }).click();
  await second.getByTestId('usernameInput').waitFor();
  await first.getByRole('heading', { name: 'Velantor was opened in another tab' }).waitFor();
  expect(await first.getByTestId('usernameInput').count()).toBe(0);

  // On a slow network, the old page lives on for a while after the press.
  await device.context.route(device.address, (route) => setTimeout(1000).then(() => route.continue()));
  await first.getByRole('button', { name: 'Use Velantor here' }).click();
  await first.getByTestId('usernameInput').waitFor();
  await second.getByRole('heading', { name: 'Velantor was opened in another tab' }).waitFor();

  await first.close();
  await reload(second);
  await second.getByTestId('usernameInput').waitFor();
});

// The browser freezes only hidden pages, and the test runner keeps every page visible. So these are the events alone.
it('lets go of the data while the tab is frozen, and goes on where it was', async () => {
  const device = await application.newDevice('phone');
  const page = await device.open();
  const username = page.getByTestId('usernameInput');
  await username.fill('rob');
  const storages = () => page.workers().filter((worker) => worker.url().includes('storage')).length;
  const tell = (event: string) => page.evaluate((name) => document.dispatchEvent(new Event(name)), event);
  await eventually(async () => {
    await tell('freeze');
    return storages();
  }).toBe(0);
  await tell('resume');
  await eventually(storages).toBe(1);
  expect(await username.inputValue()).toBe('rob');
  await signIn(page);
  // A page that only hears of the freeze runs on, and may miss its files until it hears of the return.
  const complaints = device.complaints.splice(0);
  expect(complaints.filter((each) => !each.includes('The page was frozen'))).toEqual([]);
});

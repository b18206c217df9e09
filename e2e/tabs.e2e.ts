import { afterAll, afterEach, beforeAll, expect, it } from 'vitest';
import { Application } from './application';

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

  await first.getByRole('button', { name: 'Use Velantor here' }).click();
  await first.getByTestId('usernameInput').waitFor();
  await second.getByRole('heading', { name: 'Velantor was opened in another tab' }).waitFor();

  await first.close();
  await second.reload();
  await second.getByTestId('usernameInput').waitFor();
});

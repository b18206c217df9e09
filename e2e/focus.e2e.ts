/*
 * Checks where the keyboard focus lands when an action removes or disables the control that held
 * it. The steps act by key, since a control must hold the focus before it can lose it. Each answer
 * is then matched together with `focused`, so it has to be on the page and hold the focus itself.
 */
import type { Page } from 'playwright-core';
import { afterAll, afterEach, beforeAll, it } from 'vitest';
import { Application, enterCredentials, reload, signIn } from './application';
import { openSection } from './controls';

let application: Application;
beforeAll(async () => void (application = await Application.start()));
afterEach(() => application.putDevicesAway());
afterAll(() => application?.stop());

/**
 * Asking for an enabled control makes `focus` wait until the button can be pressed.
 */
const pressByKey = async (page: Page, name: string | RegExp, role: 'button' | 'radio' = 'button') => {
  await page.getByRole(role, { name, exact: true, disabled: false }).focus();
  await page.keyboard.press('Enter');
  // Whatever is pressed at once after it would count as the second half of a double press.
  await page.waitForTimeout(600);
};

it('the focus goes to the answer when the control that had it is gone', async () => {
  const page = await (await application.newDevice('phone')).open();
  // A locator is evaluated anew at each use, so this one follows the focus, also across the
  // reload.
  const focused = page.locator(':focus');
  await enterCredentials(page, 'robin', 'wrong');
  await page.getByRole('alert').and(focused).waitFor();
  await reload(page);
  await signIn(page);

  await openSection(page, 'Account');
  const ftp = page.getByTestId('ftpInput');
  await ftp.fill('251');
  await page.keyboard.press('Tab');
  await pressByKey(page, 'Update FTP');
  // The focus must return to the field once the button that saved it is done.
  await ftp.and(focused).waitFor();

  // Its panel has tabs in place of a title.
  await openSection(page, 'Workouts');
  await page.getByRole('searchbox').fill('Ridge Walk');
  await page.getByTestId('workoutCard').filter({ hasText: 'Ridge Walk' }).press('Enter');
  await page.getByRole('dialog', { name: 'Ridge Walk' }).and(focused).waitFor();
  await page.keyboard.press('Escape');

  await openSection(page, 'Training Plans');
  await pressByKey(page, 'Build Your Plan');
  await page.getByRole('textbox', { name: 'Plan Name' }).fill('Summer');
  await pressByKey(page, 'Next');
  // Waits until the heading of the new step has the focus, not merely until it is shown.
  const heading = (name: RegExp) => page.getByRole('heading', { name }).and(focused).waitFor();
  await heading(/^How many hours/);
  await pressByKey(page, /0-3 hours/, 'radio');
  await heading(/^Choose your training volume/);
  await pressByKey(page, /High Volume/, 'radio');
  await pressByKey(page, 'Change');
  await heading(/^Choose your training experience/);
});

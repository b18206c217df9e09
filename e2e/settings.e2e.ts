import type { Page } from 'playwright-core';
import { afterAll, afterEach, beforeAll, expect, it } from 'vitest';
import { Application, signIn } from './application';

let application: Application;
beforeAll(async () => void (application = await Application.start()));
afterEach(() => application.putDevicesAway());
afterAll(() => application?.stop());

async function openSettings(page: Page): Promise<void> {
  await page.getByRole('button', { name: 'Open menu' }).click();
  await page.getByRole('navigation').getByText('Settings').click();
  await page.getByRole('switch', { name: 'Graph Cadence' }).waitFor();
}

it('keeps the settings over a reload, and changes the language at once', async () => {
  const page = await (await application.newDevice('phone')).open();
  const toggle = (name: string, checked?: boolean) => page.getByRole('switch', { name, checked });
  await signIn(page, 'robin');
  await openSettings(page);
  await toggle('Interval Sounds', true).click();
  await toggle('Graph Cadence', false).click();
  await page.getByRole('slider', { name: 'Power Smoothing' }).press('End');
  await page.getByLabel('Wheel Circumference').fill('2136');
  await toggle('Screen Reader Mode', false).click();
  expect(await page.getByText(/Admin Settings|Apple/).count()).toBe(0);
  await expect
    .poll(() => application.service.accounts.members.get(1001), { timeout: 60_000 })
    .toMatchObject({ PowerSmoothingPeriod: 30, WheelCircumference: 2136 });

  await page.reload();
  await openSettings(page);
  await page.getByText('30 Seconds').waitFor();
  await toggle('Interval Sounds', false).waitFor();
  await toggle('Graph Cadence', true).waitFor();
  await toggle('Screen Reader Mode', true).click();

  await page.getByTestId('languagePicker').click();
  await page.getByRole('radio', { name: 'Deutsch - German' }).click();
  await page.getByTestId('confirmButton').click();
  await page.getByText('Sprache erfolgreich geändert!').waitFor();
});

it('shows an administrator the tools, but nothing of the watch', async () => {
  const page = await (await application.newDevice('tablet')).open();
  await signIn(page, 'noor');
  await openSettings(page);
  await page.getByRole('button', { name: 'Clear Dismissed Survey' }).click();
  await page.getByText('Successfully Cleared Dismiss Survey').waitFor();
  expect(await page.getByText(/Apple|Workout Kit/).count()).toBe(0);
});

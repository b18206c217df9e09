/*
 * Checks what the browser's own Back does to the application: it closes layers and returns to the
 * first screen, but stays inside a ride. One application and one browser serve both tests, so the
 * phone's screen settings are given once, at launch, and each test opens its own page in the
 * shared context. `browser.pressBack` acts on the tab in front, so the page under test has to be
 * that tab.
 */
import type { Page } from 'playwright-core';
import { afterAll, beforeAll, it } from 'vitest';
import { Application, Device, SCREENS, signIn } from './application';
import { type BrowserWithBack, launchWithBack } from './browserBack';
import { button, openSection } from './controls';
import { openDevices, pairTestDevice } from './devices';
import { eventually } from './eventually';
import { finishTour, loadWorkout } from './player';
import { secondsRidden } from './rides';

let application: Application;
let browser: BrowserWithBack;
beforeAll(async () => {
  application = await Application.start();
  browser = await launchWithBack({ ...SCREENS.phone, locale: 'en-US', reducedMotion: 'reduce' });
});
afterAll(async () => {
  // The optional calls let this hook finish when `beforeAll` failed before both were assigned, so
  // its error is not joined by a second one.
  await browser?.context.close();
  await application?.stop();
});

const openDevice = () => new Device(browser.context, application.service.address).open();

it("the browser's Back closes layers, returns to the first screen and leaves from there", async () => {
  const page = await openDevice();
  await signIn(page);
  await openSection(page, 'Calendar');
  await button(page, 'Open menu').click();
  const menu = page.getByRole('navigation');
  await menu.waitFor();
  await browser.pressBack();
  await menu.waitFor({ state: 'hidden' });
  await browser.pressBack();
  await page.getByRole('banner').getByText('Career').waitFor();
  // A press that follows at once is taken for haste.
  await eventually(() => page.evaluate(() => history.state)).toBeNull();
  await browser.pressBack();
  await page.waitForURL('about:blank');
});

it("the browser's Back never leaves a ride, however often it is pressed without a touch, nor in a restored tab", async () => {
  const page = await openDevice();
  await openDevices(page);
  await pairTestDevice(page, 'Trainer');
  await loadWorkout(page, 'Ridge Walk');
  await finishTour(page);
  await staysInRide(page);

  const restored = await browser.restoreTab(page);
  await button(restored, 'Resume').click();
  await staysInRide(restored);
});

async function staysInRide(page: Page): Promise<void> {
  await eventually(() => secondsRidden(page)).toBeGreaterThan(0);
  const question = page.getByText('Are you sure you want to end your workout?');
  // The browser loses a press that comes while the page returns to its latest history entry, so a rider presses again.
  const pressUntil = (state: 'visible' | 'hidden') =>
    eventually(async () => {
      await browser.pressBack();
      // A wait that times out becomes false instead of an error, so `eventually` runs the whole
      // step again, with another press.
      return question.waitFor({ state, timeout: 5000 }).then(
        () => true,
        () => false,
      );
    }).toBe(true);
  // Five rounds make ten changes of the question without one touch of the page in between.
  for (let time = 0; time < 5; time++) {
    await pressUntil('visible');
    await pressUntil('hidden');
  }
}

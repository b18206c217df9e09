/*
 * Rides a workout on a phone and checks the view of coming intervals: a swipe opens it, turning
 * the phone keeps it, and screen reader mode announces it. The swipe is sent as raw touch input,
 * since the test needs a finger's movement and not a click. The application is shared by the file,
 * while devices are put away after each test.
 */
import type { Page } from 'playwright-core';
import { afterAll, afterEach, beforeAll, expect, test } from 'vitest';
import { Application, signIn } from './application';
import { button } from './controls';
import { openDevices, pairTestDevice } from './devices';
import { chooseFromWorkoutMenu, finishTour, loadWorkout } from './player';

let application: Application;
beforeAll(async () => void (application = await Application.start()));
afterEach(() => application.putDevicesAway());
afterAll(() => application?.stop());

async function swipeLeft(page: Page, { y, width, height }: Record<'y' | 'width' | 'height', number>): Promise<void> {
  const debugging = await page.context().newCDPSession(page);
  const touch = (type: 'touchStart' | 'touchMove', share: number) =>
    debugging.send('Input.dispatchTouchEvent', { type, touchPoints: [{ x: share * width, y: y + 0.75 * height }] });
  // The finger goes from 90 % to 10 % of the width in steps, so at a width of 400 it passes x =
  // 360, 280, 200, 120 and 40, three quarters of the way down the given box.
  await touch('touchStart', 0.9);
  for (const share of [0.7, 0.5, 0.3, 0.1]) await touch('touchMove', share);
  await debugging.send('Input.dispatchTouchEvent', { type: 'touchEnd', touchPoints: [] });
}

test('the intervals to come are a swipe away, stay there when the phone turns, and are announced', async () => {
  const page = await (await application.newDevice('phone')).open();
  await signIn(page);
  await openDevices(page);
  await pairTestDevice(page, 'Trainer');
  await loadWorkout(page, 'Ridge Walk');
  await finishTour(page);
  await button(page, 'Elevated Motivation').click();
  // The digit after "0 minutes" must not be zero, so this waits until the ride's clock really
  // runs.
  await page.getByLabel(/^Total Time: 0 minutes [1-9]/).waitFor();

  const current = page.getByLabel(/^current interval: Warmup/);
  const chart = page.getByTestId('mainChart');
  const section = (await chart.boundingBox())!;
  // An instruction takes the touch while it lies over the chart.
  const swipe = () => swipeLeft(page, section).then(() => chart.count());
  // One swipe may be lost, so the swipe is repeated until the main chart has left the page.
  await expect.poll(swipe, { interval: 500, timeout: 60_000 }).toBe(0);
  await page.setViewportSize({ width: 844, height: 390 });
  await page.getByTestId('intervalChart').waitFor({ state: 'detached' });
  await expect.poll(async () => (await current.boundingBox())?.x, { timeout: 60_000 }).toBe(12);

  await chooseFromWorkoutMenu(page, 'Turn On Screen Reader Mode');
  const announcement = /^current interval: Warmup: .*\d+ watts for .+, next interval: .+, subsequent interval: /;
  await page.getByRole('log').getByText(announcement).first().waitFor();
});

/*
 * Follows the details of a workout from the library: reading its profile and loading it offline,
 * and keeping a favorite while the service refuses it. Both tests share one application and find
 * the workout through the search box. What one device has sent to the service is therefore there
 * for the next device to fetch.
 */
import type { Page } from 'playwright-core';
import { afterAll, afterEach, beforeAll, expect, it } from 'vitest';
import { Application, reload, signIn, waitUntilKept } from './application';
import { openLibrary } from './player';

let application: Application;
beforeAll(async () => void (application = await Application.start()));
afterEach(() => application.putDevicesAway());
afterAll(() => application?.stop());

/** It lasts 45 minutes, and begins with a ramp from 45 to 75 percent over six of them and a step to 95. */
const WORKOUT = 'Catapult';
const SECONDS = 45 * 60;

/**
 * The checked state is part of the match, so waiting for a star also waits for it to change.
 */
const star = (page: Page, checked: boolean) => page.getByRole('checkbox', { name: 'Favorite Workout', checked });

/**
 * The card is returned without waiting for it, so callers wait or click, which lets the search
 * results settle.
 */
async function findCard(page: Page, name: string) {
  await page.getByRole('searchbox').fill(name);
  return page.getByTestId('workoutCardTitle').getByText(name, { exact: true });
}

const openDetails = async (page: Page, name: string) => (await findCard(page, name)).click();

it('reads the profile by finger, mouse and keys, and loads the workout, all without a network', async () => {
  // With no network, the reload can only be answered by a service worker.
  const device = await application.newDevice('phone', { serviceWorkers: 'allow' });
  const page = await device.open();
  await signIn(page);
  await openLibrary(page);
  // The first synchronisation brings the library.
  await (await findCard(page, WORKOUT)).waitFor();
  // This must come before the network goes, or the reload may lack what it needs.
  await waitUntilKept(page);
  await device.context.setOffline(true);
  await reload(page);
  await openLibrary(page);
  await openDetails(page, WORKOUT);

  const chart = page.getByRole('slider', { name: 'Workout profile' });
  const tooltip = page.getByTestId('workoutTooltip');
  const reads = (text: string) => expect.poll(() => chart.getAttribute('aria-valuetext')).toContain(text);
  // A trial click presses nothing, but waits until the chart is in view and still, so that the box
  // measured next holds for the gestures.
  await chart.click({ trial: true });
  const { x, y, width } = (await chart.boundingBox())!;
  // Time maps evenly onto the width: second 900 of 2700 lies a third of the way across.
  const at = (seconds: number) => ({ x: x + (width * seconds) / SECONDS, y: y + 40 });

  // The drag begins at the edge from which a swipe would close the panel.
  const finger = await page.context().newCDPSession(page);
  await finger.send('Input.dispatchTouchEvent', { type: 'touchStart', touchPoints: [at(30)] });
  // The finger goes far right and comes back, so the reading must follow it to the last point,
  // second 180.
  for (const seconds of [900, 1800, 180]) {
    await finger.send('Input.dispatchTouchEvent', { type: 'touchMove', touchPoints: [at(seconds)] });
  }
  await reads('Time 00:03:00, Target FTP 58%, Target 141 watts');
  await tooltip.waitFor();
  await finger.send('Input.dispatchTouchEvent', { type: 'touchEnd', touchPoints: [] });

  await page.mouse.move(at(360).x, at(360).y);
  await reads('Time 00:06:00, Target FTP 95%');
  await page.mouse.move(x, y - 40);
  await tooltip.waitFor({ state: 'hidden' });

  // The keys go on from second 360, though the tooltip is hidden. One second back is the end of
  // the ramp at 70 percent, and second 360 already belongs to the step at 95.
  await chart.press('Shift+ArrowLeft');
  await reads('Time 00:05:59, Target FTP 70%');
  await chart.press('ArrowRight');
  await reads('Time 00:06:00, Target FTP 95%');
  await tooltip.waitFor();

  await page.getByRole('button', { name: 'Load Workout' }).click();
  await page.getByTestId('workoutPlayer').getByText(WORKOUT).first().waitFor();
});

it('tells of a refresh that fails, and shows the star on another device', async () => {
  const { faults } = application.service;
  const page = await (await application.newDevice('phone')).open();
  await signIn(page);
  await openLibrary(page);
  await openDetails(page, WORKOUT);
  // Set before the press, so that the star cannot reach the service yet. It must still show on
  // this device.
  faults.set('v2/workoutfavorites', { status: 400 });
  await star(page, false).click();
  await star(page, true).waitFor();
  await page.keyboard.press('Escape');

  const refresh = page.getByRole('button', { name: 'Refresh' });
  await refresh.press('Enter');
  await page.getByText('Workouts could not be updated').waitFor();
  faults.clear();
  const isIdle = () => expect.poll(() => refresh.getAttribute('aria-busy'), { timeout: 60_000 }).toBe('false');
  // The failed refresh has to end before the next press, which then runs without the fault.
  await isIdle();
  await refresh.press('Enter');
  await isIdle();

  // This device shares nothing with the phone but the service, so its star proves that the change
  // was sent.
  const tablet = await (await application.newDevice('tablet')).open();
  await signIn(tablet);
  await openLibrary(tablet);
  await tablet.getByRole('tab', { name: 'Favorites' }).click();
  await tablet.getByTestId('workoutCardTitle').getByText(WORKOUT).click();
  await star(tablet, true).waitFor();
});

/*
 * Rides a workout in a real browser and compares what the player shows with the ride that the
 * service receives. The tests cover a full ride, a ride through interruptions, a ride whose
 * browsing data is deleted, and one by keyboard with a screen reader. Progress is read through
 * `secondsRidden`, and finished rides through `ridesOf`. The tests share one application, and its
 * rides stay there from test to test, so they use different riders or count the rides that were
 * there before. A page has to be signed in, and its trainer paired, before the workout is loaded.
 */
import { noor, robin, sam } from '@testing/service';
import type { Page } from 'playwright-core';
import { afterAll, afterEach, beforeAll, describe, expect, onTestFinished, test } from 'vitest';
import { Application, comeBack, Device, reload, SCREENS, signIn, waitUntilKept } from './application';
import { launchChromium } from './chromium';
import { button } from './controls';
import { openDevices, pairTestDevice } from './devices';
import { eventually } from './eventually';
import { reach } from './keyboard';
import { chooseFromWorkoutMenu, finishTour, loadWorkout } from './player';
import { ridesOnService, secondsRidden, secondsWritten, watchFileWrites } from './rides';

let application: Application;
beforeAll(async () => void (application = await Application.start()));
afterEach(() => application.putDevicesAway());
afterAll(() => application?.stop());

/** It lasts 55 minutes, of which the first twelve are the warm-up. */
const WORKOUT = { name: 'Ridge Walk', id: 20402, seconds: 55 * 60 };

/** Counts the yellow pixels of the power line on the chart of the whole workout. */
function powerLinePixels(page: Page): Promise<number> {
  // The chart may consist of several canvases, so the pixels of all of them are added up.
  const canvases = page.getByTestId('mainChart').locator('canvas');
  return canvases.evaluateAll((all: HTMLCanvasElement[]) => {
    let count = 0;
    for (const canvas of all) {
      const { data } = canvas.getContext('2d')!.getImageData(0, 0, canvas.width, canvas.height);
      // A pixel takes four bytes: red, green, blue and opacity. Yellow has much red and green but
      // little blue, so (250, 220, 60) counts and white does not.
      for (let at = 0; at < data.length; at += 4)
        if (data[at]! > 200 && data[at + 1]! > 200 && data[at + 2]! < 130) count++;
    }
    return count;
  });
}

/**
 * Looks only for rides of `WORKOUT`. Robin is the rider to ask for after a sign-in without a name.
 */
const ridesOf = (rider: typeof robin) => ridesOnService(application, rider, WORKOUT.id);

/** Collects what the matching elements say from now on, because a slow test would miss a text that shows for a second. */
async function recordTexts(page: Page, selector: string): Promise<(text: string) => Promise<void>> {
  // The set lives in the page and the handle only points to it, so the record ends with a reload.
  const texts = await page.evaluateHandle((selector) => {
    const seen = new Set<string>();
    const look = () => document.querySelectorAll(selector).forEach(({ textContent }) => seen.add(textContent));
    // `look` runs on changes only, so a text that is there already is noted at the next change.
    new MutationObserver(look).observe(document.body, { subtree: true, childList: true, characterData: true });
    return seen;
  }, selector);
  // The list must contain the whole text of an element, so '3' is not satisfied by '13'.
  return (text) => eventually(() => texts.evaluate((seen) => [...seen])).toContain(text);
}

test('a rider pairs a trainer and rides a workout to its end, and the service has the ride', async () => {
  const page = await (await application.newDevice('tablet')).open();
  await signIn(page, 'noor');
  await openDevices(page);
  await pairTestDevice(page, 'Trainer');
  // Recording starts before the workout is loaded, so that the countdown cannot slip by.
  const shown = await recordTexts(page, '[data-testid=textOverlay]');
  await loadWorkout(page, WORKOUT.name);

  // The test trainer's rider is pedalling, which starts the countdown.
  await finishTour(page);
  await shown('Workout Started');
  await shown('3');
  await button(page, 'Extend Warmup').click();
  await button(page, '5 min').click();
  await chooseFromWorkoutMenu(page, 'Toggle Turbo Mode');
  await eventually(() => secondsRidden(page)).toBeGreaterThan(20);

  await button(page, 'pause workout').click();
  await button(page, /^Resume Workout(,|$)/).waitFor();
  // Kept for two checks: the clock must stand still during the pause, and each second before it
  // must have power.
  const pausedAt = await secondsRidden(page);
  const target = async () => Number(await page.getByTestId('targetStat').textContent());
  const plainTarget = await target();
  await button(page, /^Intensity/).click();
  // Three steps take the intensity from 100% to 103%, the label that the next button must carry.
  for (let step = 0; step < 3; step++) await button(page, 'increment intensity').click();
  await button(page, 'Intensity 103%').click();
  await eventually(target).toBeGreaterThan(plainTarget);
  expect(await secondsRidden(page)).toBe(pausedAt);

  await chooseFromWorkoutMenu(page, 'Skip to the End');
  // The warm-up was made five minutes longer, so the ride ends at 3300 + 300 = 3600 seconds.
  const lastSecond = WORKOUT.seconds + 300;
  await eventually(() => secondsRidden(page)).toBe(lastSecond - 1);
  const chart = page.getByTestId('seekCursor');
  const { width, height } = (await chart.boundingBox())!;
  // The click goes three pixels inside the right edge. On a chart 1000 pixels wide that would be
  // about 11 seconds before the end, so the ride moves back a little but stays within the last
  // five minutes.
  await chart.click({ position: { x: width - 3, y: height / 2 } });
  await eventually(() => secondsRidden(page)).toBeLessThan(lastSecond - 1);
  expect(await secondsRidden(page)).toBeGreaterThan(WORKOUT.seconds);
  await button(page, /^Resume Workout(,|$)/).click();

  await page.getByText('How did this effort feel?').waitFor();
  // The seconds that were skipped count against the rider, who is asked for the reason.
  await page.getByRole('radio', { name: /^Hard,/ }).click();
  await page.getByText('Nice job on pushing through!').waitFor();
  // The ride reaches the service some time after the survey is answered, so the test asks
  // repeatedly.
  await eventually(() => ridesOf(noor)).toHaveLength(1);
  const { data } = (await ridesOf(noor))[0]!;
  expect(data.workoutDataPoints.at(-1)?.t).toBe(lastSecond);
  expect(data.workoutDataPoints.slice(0, pausedAt).every(({ w }) => w! > 0)).toBe(true);
});

test('a ride survives a lost network, Back, Escape, a closing tab and a reload', async () => {
  const device = await application.newDevice('phone', { serviceWorkers: 'allow' });
  // Writes can only be counted from here on, so this comes before the page opens. `secondsWritten`
  // is needed further down.
  await watchFileWrites(device.context);
  const page = await device.open();
  await signIn(page);
  // The later reload happens without a network and needs the copy on the device.
  await waitUntilKept(page);
  await openDevices(page);
  await pairTestDevice(page, 'Trainer');
  await loadWorkout(page, WORKOUT.name);
  await finishTour(page);
  await chooseFromWorkoutMenu(page, 'Toggle Turbo Mode');
  await eventually(() => secondsRidden(page)).toBeGreaterThan(0);

  // A banner would push the player down.
  const frame = () => page.getByTestId('workoutPlayer').boundingBox();
  // The player must fill the whole screen from its upper left corner, and still do so once the
  // network is gone.
  await eventually(frame).toEqual({ x: 0, y: 0, ...page.viewportSize() });
  await device.context.setOffline(true);
  const offlineAt = await secondsRidden(page);
  await eventually(() => secondsRidden(page)).toBeGreaterThan(offlineAt + 30);
  expect(await frame()).toEqual({ x: 0, y: 0, ...page.viewportSize() });
  expect(await page.getByRole('dialog').count()).toBe(0);

  const question = page.getByText('Are you sure you want to end your workout?');
  // Each way out is used twice: the first time raises the question, and the second time takes it
  // away again and lets the ride go on.
  for (const leave of [() => page.keyboard.press('Escape'), () => page.evaluate(() => history.back())]) {
    await leave();
    await question.waitFor();
    await leave();
    await question.waitFor({ state: 'hidden' });
  }
  // With `runBeforeUnload`, `close` does not wait for the page to be gone, so both promises settle
  // while the dialog is still open. Dismissing it keeps the page.
  const [closing] = await Promise.all([page.waitForEvent('dialog'), page.close({ runBeforeUnload: true })]);
  expect(closing.type()).toBe('beforeunload');
  await closing.dismiss();

  // In turbo mode a busy disk may never be idle.
  await chooseFromWorkoutMenu(page, 'Toggle Turbo Mode');
  const drawn = await powerLinePixels(page);
  expect(drawn).toBeGreaterThan(0);
  // The reload raises the same question, and without this listener Playwright would dismiss it and
  // the page would stay.
  page.once('dialog', (dialog) => void dialog.accept());
  // Counts what is on the disk and not what the screen shows, because only written seconds can
  // come back after a reload.
  const reloadedAt = await secondsWritten(page);
  await reload(page);
  await page.getByText('Resume Workout?').waitFor();
  await button(page, 'Resume').click();
  expect(await secondsRidden(page)).toBeGreaterThanOrEqual(reloadedAt);
  // Half of the earlier pixels is enough, as the line need not be drawn exactly alike after the
  // reload.
  await eventually(() => powerLinePixels(page)).toBeGreaterThanOrEqual(drawn / 2);
  await eventually(() => secondsRidden(page)).toBeGreaterThan(reloadedAt + 1);

  await device.context.setOffline(false);
  await chooseFromWorkoutMenu(page, 'End Workout');
  await button(page, 'Save & Close').click();
  // Until the ride arrives there is no first element, and the `?.` turns that into another
  // attempt.
  await eventually(async () => (await ridesOf(robin))[0]?.data.workoutDataPoints.length).toBeGreaterThan(
    reloadedAt + 1,
  );
  const { data } = (await ridesOf(robin))[0]!;
  // Each point's time must equal its place in the list, so 0, 1, 2 passes, while 0, 2 or 0, 1, 1
  // would reveal a gap or a repeated second at the reload.
  expect(data.workoutDataPoints.map(({ t }) => t)).toEqual([...data.workoutDataPoints.keys()]);
  // The test trainer has connected again after the reload.
  expect(data.workoutDataPoints.at(-1)?.w).toBeGreaterThan(0);
});

describe('when the browsing data is deleted during a ride', () => {
  async function rideWithoutBrowsingData() {
    // In a private window, open files would be gone with the others.
    const context = await launchChromium('', { ...SCREENS.phone, locale: 'en-US', reducedMotion: 'reduce' });
    onTestFinished(() => context.close());
    const device = new Device(context, application.service.address);
    const page = await device.open();
    await signIn(page);
    await openDevices(page);
    await pairTestDevice(page, 'Trainer');
    await loadWorkout(page, WORKOUT.name);
    // A few seconds must have been ridden, or there would be nothing to lose.
    await eventually(() => secondsRidden(page)).toBeGreaterThan(3);

    const browserTools = await context.newCDPSession(page);
    const { origin } = new URL(page.url());
    // This takes away the sign-in together with all other stored data, while the page with the
    // running ride stays open.
    await browserTools.send('Storage.clearDataForOrigin', { origin, storageTypes: 'all' });
    return { device, page };
  }

  test('it can be resumed after the next sign-in', async () => {
    const { page } = await rideWithoutBrowsingData();
    await comeBack(page);
    const riddenBefore = await secondsRidden(page);
    // The running ride must go on counting although its storage was emptied beneath it.
    await eventually(() => secondsRidden(page)).toBeGreaterThan(riddenBefore + 3);
    page.once('dialog', (dialog) => void dialog.accept());
    await reload(page);
    // The rider is unknown after the reload, so the offer to resume can come only after a new
    // sign-in.
    await signIn(page);
    await button(page, 'Resume').click();
    await eventually(() => secondsRidden(page)).toBeGreaterThan(riddenBefore);
  });

  test('it is there as soon as it is called saved, also without a network', async () => {
    const { device, page } = await rideWithoutBrowsingData();
    // Robin may have rides from earlier tests, so only the difference counts.
    const ridesBefore = (await ridesOf(robin)).length;
    await device.context.setOffline(true);
    await finishTour(page);
    await chooseFromWorkoutMenu(page, 'End Workout');
    await button(page, 'Save & Close').click();
    await page.getByText('Your ride has been saved').waitFor();
    // The page is closed as soon as it says that the ride is saved, so nothing that it still had
    // to do afterwards can help.
    await page.close();

    await device.context.setOffline(false);
    // A new page on the same device has to find the ride and send it to the service.
    await signIn(await device.open());
    await eventually(() => ridesOf(robin)).toHaveLength(ridesBefore + 1);
  });
});

test('with a screen reader, a ride is started, followed and ended by keyboard', async () => {
  const page = await (await application.newDevice('phone')).open();
  await signIn(page, 'sam');
  await loadWorkout(page, WORKOUT.name);
  const spoken = await recordTexts(page, '[role=log] > *');
  // Matches only while the button has the focus. Waiting for it shows that the application moved
  // the focus there by itself.
  const hasFocus = (name: string | RegExp) => button(page, name).and(page.locator(':focus'));
  const pressEnter = async () => {
    // Right after a change, the key would count as the second half of a double press.
    await page.waitForTimeout(600);
    await page.keyboard.press('Enter');
  };
  // Unlike `hasFocus`, this first moves to the button by keyboard, wherever the focus is.
  const press = async (name: string | RegExp) => {
    await reach(page, button(page, name));
    await pressEnter();
  };

  await chooseFromWorkoutMenu(page, 'Turn On Screen Reader Mode');
  // A name given as a string matches any part of the label, so the opening words of a text are
  // enough.
  const isRead = (text: string) => page.getByRole('group', { name: text }).and(page.locator(':focus')).waitFor();
  // Maps a part of each step's text to the button that leads on, in the order in which the tour
  // shows them.
  const tour = { 'just got better': 'Show Me', 'Tap the workout name': 'Next', 'Get information on past': 'Got it' };
  for (const [text, name] of Object.entries(tour)) {
    await isRead(text);
    await press(name);
  }
  await isRead('How motivated are you to train today?');
  await press('Elevated Motivation');
  await hasFocus(/^Start Workout/).waitFor();
  await pressEnter();
  // No trainer was paired in this test, so the warning is expected.
  await isRead('No Power Data');
  await press('close no power warning');

  await spoken('3');
  await spoken('Workout Started');
  await page
    .getByRole('main')
    .getByLabel(/^Target Power: \d+/)
    .waitFor();
  await hasFocus('pause workout').waitFor();
  await pressEnter();
  await hasFocus(/^Resume Workout(,|$)/).waitFor();
  await press('End Workout');
  await press('Save & Close');
  await spoken('Workout Complete!');
  // The answer given before the start arrives as 4. The list must have exactly one ride, which
  // holds because Sam rides in no other test here.
  await eventually(() => ridesOf(sam)).toMatchObject([{ motivation: 4 }]);
});

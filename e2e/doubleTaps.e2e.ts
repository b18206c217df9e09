/*
 * Checks that two taps in quick succession do no more than one tap should, even when the first tap
 * puts a different control under the finger. The taps go to fixed screen coordinates instead of to
 * an element, so the second one hits whatever has appeared there. The journeys then look at what
 * is open and at the seconds ridden to tell whether the second tap had an effect.
 */
import type { Locator, Page } from 'playwright-core';
import { afterAll, afterEach, beforeAll, expect, it } from 'vitest';
import { Application, screens, signIn } from './application';
import { button, openSection } from './controls';
import { openDevices, pairTestDevice } from './devices';
import { eventually } from './eventually';
import { chooseFromWorkoutMenu, finishTour } from './player';
import { secondsRidden } from './rides';

let application: Application;
beforeAll(async () => void (application = await Application.start()));
afterEach(() => application.putDevicesAway());
afterAll(() => application?.stop());

/** Taps twice at one place, whatever is there by the second time. */
async function doubleTap(page: Page, target: Locator): Promise<void> {
  // A trial click waits until the target is visible, still and unobstructed, but does not press
  // it, so the box measured below is that of a settled control.
  await target.click({ trial: true });
  // No rider aims at what came less than half a second ago. The page counts it, because it may be late itself.
  await page.evaluate(() => new Promise((resolve) => requestAnimationFrame(() => setTimeout(resolve, 600))));
  // Measured once, before the first tap, because the target may be gone by the second.
  const { x, y, width, height } = (await target.boundingBox())!;
  const tap = () => page.touchscreen.tap(x + width / 2, y + height / 2);
  await tap();
  await page.waitForTimeout(60);
  await tap();
  // What the second tap opened would show by now.
  await page.waitForTimeout(1000);
}

const loadButton = (page: Page) => page.getByTestId('loadworkoutFooterButton');

it.each(screens)('opens the details of a suggested workout once on a %s', async (screen) => {
  const page = await (await application.newDevice(screen)).open();
  await signIn(page);
  await openSection(page, 'Ondeck');
  await doubleTap(page, page.getByTestId('suggestion').first().getByRole('button'));
  // `waitFor` is strict, so two open panels with this button would fail here as well as none.
  await loadButton(page).waitFor();
});

it('loads a workout without opening another, and asks both questions before it overwrites a ride', async () => {
  const page = await (await application.newDevice('phone')).open();
  await signIn(page);
  await openDevices(page);
  await pairTestDevice(page, 'Trainer');
  await openSection(page, 'Workouts');
  await page.getByTestId('workoutCardTitle').nth(1).click();
  await doubleTap(page, loadButton(page));
  await page.getByTestId('workoutPlayer').waitFor();
  expect(await loadButton(page).count()).toBe(0);

  await finishTour(page);
  await chooseFromWorkoutMenu(page, 'Toggle Turbo Mode');
  await eventually(() => secondsRidden(page)).toBeGreaterThan(60);
  await button(page, 'pause workout').click();
  await button(page, /^Resume Workout(,|$)/).waitFor();
  // Read while paused, so that the number stands still and can be compared exactly at the end.
  const ridden = await secondsRidden(page);
  // One pixel from the left edge seeks back towards the start, which is what calls for a rewind.
  await page.getByTestId('seekCursor').click({ position: { x: 1, y: 20 } });
  await doubleTap(page, button(page, 'Rewind'));
  await page.getByText('Rewind Workout?').waitFor();
  await button(page, 'Cancel').click();
  // The second tap must not have answered the question that the first one opened, so nothing is
  // rewound.
  await eventually(() => secondsRidden(page)).toBe(ridden);
});

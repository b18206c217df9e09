/*
 * Checks that a failed ride leads to an offer of easier workouts, and that accepting it changes
 * the plan. A simulated rider first saves a plan and fails a workout through the service, so the
 * adaptation is pending before the browser opens. The page then previews the offer, leaves it open
 * while the layout of other screens is measured, and finally accepts it. The service's calendar
 * has the last word.
 */
import { SurveyOptionKind } from '@app/core/enumerations';
import { plannedRider, WATTS } from '@testing/plannedRider';
import type { Locator } from 'playwright-core';
import { afterAll, afterEach, beforeAll, expect, test } from 'vitest';
import { Application, signIn } from './application';
import { openCalendar } from './calendar';
import { button, openSection } from './controls';
import { eventually } from './eventually';

let application: Application;
beforeAll(async () => {
  application = await Application.start();
});
afterEach(() => application.putDevicesAway());
afterAll(() => application?.stop());

test('after a failed ride the rider previews easier workouts, and accepts them', async () => {
  const rider = plannedRider(application.service);
  await rider.savePlan();
  await rider.ride(WATTS.fails, SurveyOptionKind.Intensity);
  // The first changed workout, as the service reports it. Its name is looked for in the preview,
  // and its ids are compared at the end.
  const [adapted] = (await rider.send('GET', 'v1/customplans/adapt/status')).Activities.AddedOrModified;

  const page = await (await application.newDevice('phone')).open();
  await signIn(page);
  await openCalendar(page);
  // The plan arrives with the first synchronisation, and is checked whenever the calendar opens.
  await page.getByTestId('plannedActivityCard').first().waitFor({ state: 'attached', timeout: 120_000 });
  // Leaves the calendar and waits until it is gone, so that opening it again counts as a new visit
  // and triggers the check.
  await openSection(page, 'Workouts');
  await page.getByTestId('weekStrip').waitFor({ state: 'detached' });
  await openCalendar(page);
  // A locator is evaluated at each use, so this one serves on all the screens below.
  const offer = button(page, 'Adaptations Pending, Preview');
  await offer.click();

  const first = page.getByTestId('adaptedActivity').first();
  await first.getByText(adapted.Name, { exact: true }).click();
  await page.getByRole('heading', { name: 'Workout Details' }).waitFor();
  await page.keyboard.press('Escape');
  // Needs a second adapted workout. Escape then closes the preview without accepting, so the offer
  // stays.
  await button(page, 'Next').click();
  await page.getByText(/^Adaptation 2\//).waitFor();
  await page.keyboard.press('Escape');

  // Nothing that a rider needs stays under the offer: neither the end of a screen nor the buttons below it.
  const expectAbove = (upper: Locator, lower: Locator) =>
    eventually(async () => {
      const [above, below] = [await upper.boundingBox(), await lower.boundingBox()];
      // The gap between the lower edge of one and the upper edge of the other: a box at 100 with a
      // height of 40 above one at 150 leaves 10. An overlap is negative.
      return above && below && below.y - above.y - above.height;
    }).toBeGreaterThanOrEqual(0);
  await openSection(page, 'Career');
  // Places the mouse over the content, since the wheel scrolls what lies under the pointer.
  await page.getByRole('heading', { name: 'Fitness' }).hover();
  await page.mouse.wheel(0, 5000);
  await expectAbove(page.getByRole('note').last(), offer);
  await openSection(page, 'Settings');
  await page.getByRole('switch', { name: 'Screen Reader Mode' }).click();
  await page.keyboard.press('Escape');
  await openCalendar(page);
  await expectAbove(offer, button(page, 'Go forward one week'));

  await offer.click();
  await button(page, 'Accept Adaptations').click();
  await page.getByText('Adaptation Overview').waitFor({ state: 'detached' });
  await page.getByText('Adaptation Pending').first().waitFor({ state: 'detached' });
  // count() does not wait, so the texts above must have disappeared first.
  expect(await offer.count()).toBe(0);
  // The planned activity keeps its id and receives the new workout.
  expect(rider.calendar().find(({ id }) => id === adapted.Id)?.workoutId).toBe(adapted.WorkoutId);
});

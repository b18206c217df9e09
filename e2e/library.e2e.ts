/*
 * Follows a rider through the workout library on each kind of screen: the list, its zone filter,
 * the search and a workout's details. The network is cut once the application is kept on the
 * device, so all that follows works from local data. Lists change while data arrives, and
 * therefore most values are read again until they fit.
 */
import type { Page } from 'playwright-core';
import { afterAll, afterEach, beforeAll, expect, it } from 'vitest';
import { Application, screens, signIn, waitUntilKept } from './application';
import { eventually } from './eventually';
import { openLibrary } from './player';

let application: Application;
beforeAll(async () => void (application = await Application.start()));
afterEach(() => application.putDevicesAway());
afterAll(() => application?.stop());

const textsOf = (page: Page, testID: string) => page.getByTestId(testID).allTextContents();

it.each(screens)('a rider finds a workout on a %s without a network', async (screen) => {
  const device = await application.newDevice(screen, { serviceWorkers: 'allow' });
  const page = await device.open();
  await signIn(page);
  await openLibrary(page);
  const cards = page.getByTestId('workoutCard');
  await cards.first().waitFor();
  await waitUntilKept(page);
  await device.context.setOffline(true);

  // The list knows its rows' heights without measuring them, so they must be the cards' own.
  // Cards are found and measured in one step, because the first synchronisation may replace them at any moment.
  const list = page.getByTestId('workoutsList');
  const gaps = () =>
    list.evaluate((view) => {
      const boxes = [...view.querySelectorAll('[data-testid="workoutCard"]')].map((card) =>
        card.getBoundingClientRect(),
      );
      // The slice drops the first card, so index points to the card before the current one: a
      // bottom at 100 and a next top at 112 give 12. The set folds equal gaps into one, so a
      // single 12 stands for all of them.
      return [...new Set(boxes.slice(1).map(({ top }, index) => top - boxes[index]!.bottom))];
    });
  await eventually(gaps).toEqual([12]);

  const firstPage = await list.evaluate((view) => view.scrollHeight);
  // The assignment yields the height it scrolled to. Each attempt goes to the current end again,
  // until the list is more than twice as long as at first.
  await eventually(() => list.evaluate((view) => (view.scrollTop = view.scrollHeight))).toBeGreaterThan(2 * firstPage);
  // The list has grown, but the cards far from the view must not stay in the page.
  expect(await cards.count()).toBeLessThan(40);
  await list.evaluate((view) => (view.scrollTop = 0));

  await page.getByTestId('filterBarZonePicker').click();
  await page.getByRole('checkbox', { name: 'Threshold' }).click();
  await page.keyboard.press('Escape');
  const zones = async () => new Set((await textsOf(page, 'workoutZone')).map((text) => text.split(' ')[0]));
  await eventually(zones).toEqual(new Set(['Threshold']));

  await page.getByRole('searchbox').pressSequentially('ramp test');
  // The first search runs with the zone filter still on. Clearing must remove both, so the same
  // search is typed again without the filter.
  await page.getByRole('button', { name: 'Clear Search & Filters' }).click();
  await page.getByRole('searchbox').pressSequentially('ramp test');
  await eventually(async () => (await cards.count()) < 4).toBe(true);
  await cards.filter({ hasText: 'Ramp Test' }).first().click();
  await page.getByRole('button', { name: 'Load Workout' }).waitFor();
});

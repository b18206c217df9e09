/*
 * Plays a whole visit without a pointer and with doubled text: sign-in and pairing come from a
 * shared helper, then a short ride, its survey and the planning of a second workout follow by key.
 * Moving the focus is left to reach, which throws if the control is not found within a limited
 * number of presses. The final check reads the service's own table, so it covers saving as well as
 * the screen.
 */
import { plannedActivitiesOf } from '@service/tables/PlannedActivity';
import { ownerOn } from '@testing/detections';
import { SHORT_WORKOUT, shortenWorkout } from '@testing/shortWorkout';
import type { Locator, Page } from 'playwright-core';
import { afterEach, beforeAll, beforeEach, test } from 'vitest';
import { Application, type Device } from './application';
import { button } from './controls';
import { eventually } from './eventually';
import { reach } from './keyboard';
import { signInAndPair } from './shortRides';

let application: Application;
beforeAll(shortenWorkout);
beforeEach(async () => void (application = await Application.start()));
// Each test has its own application, so it is stopped here even if putting the devices away fails.
afterEach(() => application.putDevicesAway().finally(() => application.stop()));

const NEXT_WORKOUT = { id: 20103, name: 'Flat Horizon' };

/** Opens the application in a browser whose text is twice as large as usual. */
async function openWithLargeText({ context, address }: Device): Promise<Page> {
  const page = await context.newPage();
  const debugging = await context.newCDPSession(page);
  // Chromium's usual sizes are 16 and 13, so 32 and 26 are 200 %. They are set before the page
  // loads, so its first layout already uses them.
  await debugging.send('Page.setFontSizes', { fontSizes: { standard: 32, fixed: 26 } });
  await page.goto(address);
  return page;
}

test('with text at 200 %, a rider rides, answers the survey and plans a workout by keys alone', async () => {
  const page = await signInAndPair(application, 'phone', 'robin', openWithLargeText);
  // Without a way, reach falls back to its default, the Tab key.
  const press = async (control: string | Locator, way?: 'ArrowDown' | 'Shift+Tab') => {
    await reach(page, typeof control === 'string' ? button(page, control) : control, way);
    await page.keyboard.press('Enter');
  };
  const choice = (name: string) => page.getByRole('radio', { name, exact: true });
  const openWorkout = async (name: string) => {
    // Tab alone would lead on through the endless calendar.
    await press('Open menu', 'Shift+Tab');
    await press(page.getByRole('navigation').getByRole('link', { name: 'Workouts', exact: true }));
    await reach(page, page.getByRole('searchbox'));
    await page.keyboard.type(name);
    await press(page.getByTestId('workoutCard').filter({ hasText: name }));
  };

  await openWorkout(SHORT_WORKOUT.name);
  for (const name of ['Load Workout', 'Show Me', 'Next', 'Got it', 'Elevated Motivation', 'Workout Menu'])
    await press(name);
  await press(page.getByRole('menuitem', { name: 'Toggle Turbo Mode' }), 'ArrowDown');
  // Tab enters a group of radio buttons only once, so the first choice is reached by Tab and the
  // next one by the arrow key.
  await reach(page, choice('Easy'));
  await press(choice('Hard'), 'ArrowDown');
  await press('Submit');
  await press('Next');
  await page.getByTestId('rideDetails').waitFor();
  await page.keyboard.press('Escape');

  await openWorkout(NEXT_WORKOUT.name);
  await press('Schedule');
  await press('Add to Calendar');
  const planned = () => plannedActivitiesOf(ownerOn(application.service)).all();
  await eventually(() => planned().map(({ workoutId }) => workoutId)).toContain(NEXT_WORKOUT.id);
});

/*
 * Takes one workout through its life in the calendar as a single long test: scheduled, moved,
 * repeated, changed for some of its days, completed, replaced and deleted, and then adds a run
 * under bad connections. `openCalendar` signs in and returns the actions, which address days by
 * their distance from today. Most steps end in a count of cards over days 0 to 3, and each count
 * depends on the edits before it, so steps cannot be reordered or left out.
 */
import moment from 'moment';
import type { Page } from 'playwright-core';
import { afterAll, afterEach, beforeAll, expect, it } from 'vitest';
import { Application, signIn } from './application';
import { button, openSection } from './controls';
import { eventually } from './eventually';

let application: Application;
beforeAll(async () => void (application = await Application.start()));
afterEach(() => application.putDevicesAway());
afterAll(() => application?.stop());

const WORKOUT = 'Flat Horizon';

/** The calendar from today on. Days are counted from 0. */
async function openCalendar(page: Page) {
  await signIn(page, 'noor');
  await openSection(page, 'Calendar');
  // Today is taken from the page and not from the test's own clock, so both count from the same
  // date.
  const todayCell = await page.locator('[aria-current=date][data-testid^="date:"]').getAttribute('data-testid');
  // With today's cell at `date:2024-01-31`, the slice leaves `2024-01-31`, and day 1 becomes
  // `2024-02-01`.
  const idOf = (day: number) => moment(todayCell!.slice('date:'.length)).add(day, 'days').format('YYYY-MM-DD');
  const cardsOn = (day: number) =>
    page.getByTestId(`day:${idOf(day)}`).getByTestId(/^(plannedActivityCard|largeWorkoutCard)$/);
  // When a sheet lies over a screen with a button of the same name, the last one in the document
  // is pressed.
  const press = (name: string) => button(page, name).last().click();
  const choose = (name: string) => page.getByRole('radio', { name, exact: true }).click();
  return {
    press,
    choose,
    cardsOn,
    addTo: (day: number) => page.getByTestId(`date:${idOf(day)}`).click(),
    open: (day: number) =>
      cardsOn(day)
        .first()
        .click({ position: { x: 120, y: 20 } }),
    /** How many cards with the name stand on each of the first four days. */
    count: (hasText: string) => Promise.all([0, 1, 2, 3].map((day) => cardsOn(day).filter({ hasText }).count())),
    // The picker shows one month. If tomorrow is the first of a month, going from day 1 back to
    // day 0 needs the month before. `isVisible` answers at once without waiting, so the picker has
    // to be on the screen before it is asked.
    async pickDay(day: number) {
      await button(page, /^Date, /).click();
      await button(page, 'Previous month').waitFor();
      const cell = page.getByTestId(`day-${idOf(day)}`);
      if (!(await cell.isVisible())) await press('Previous month');
      await cell.click();
    },
    // Pass `occurrences` for a workout that repeats, where saving asks which of its days are
    // meant. Without it, no such question is answered.
    async save(occurrences?: string) {
      await press('Save');
      if (occurrences) {
        await choose(occurrences);
        await press('Confirm');
      }
      // The form is left only after the message, when the changes have been accepted.
      await page.getByTestId('savedMessage').waitFor();
      await page.keyboard.press('Escape');
    },
  };
}

it('a rider schedules, changes and deletes a workout, and adds a run', async () => {
  const device = await application.newDevice('phone');
  const page = await device.open();
  const { press, choose, cardsOn, addTo, open, count, pickDay, save } = await openCalendar(page);
  const close = () => page.keyboard.press('Escape');

  await addTo(1);
  await press('Workout, View Workouts to Add');
  await page.getByRole('searchbox').fill(WORKOUT);
  await page.getByTestId('workoutCardTitle').getByText(WORKOUT, { exact: true }).click();
  await button(page, 'Show Me').waitFor();
  await press('Show Me');
  await press('Got it!');
  await press('Schedule');
  await press('Add to Calendar');
  await eventually(() => count(WORKOUT)).toEqual([0, 1, 0, 0]);

  await open(1);
  await press('Edit Workout');
  // The workout moves from day 1 to day 0 and then repeats daily 4 times, which fills days 0, 1, 2
  // and 3 with one card each.
  await pickDay(0);
  await press('Repeating Does Not Repeat');
  await choose('Custom');
  await press('After');
  await page.getByLabel('Times to repeat').fill('4');
  await press('Confirm');
  await page.getByText('Repeats daily 4 times').waitFor();
  await save();
  await close();
  await eventually(() => count(WORKOUT)).toEqual([1, 1, 1, 1]);

  await open(2);
  await press('Edit Workout');
  await page.getByRole('checkbox', { name: /set workout time/ }).click();
  // Day 2 and those after it get a time, while days 0 and 1 stay without one. Day 3 shows the
  // first half of that with 12:00 AM, and day 1 the second half further down.
  await save('This and future uncompleted activities');
  await close();
  await open(3);
  await page.getByText(/^Scheduled • .* 12:00 AM/).waitFor();
  await close();

  // Outside versions come with the first synchronisation.
  await page.getByTestId('firstSyncBanner').waitFor({ state: 'detached' });
  await open(0);
  await press('Edit Workout');
  await press('Outside');
  // Only day 0 goes outside, so the following steps still find the other days as they were.
  await save('This activity only');
  await page.getByRole('switch', { name: 'Completed' }).click();
  await page.getByText(/^Completed •/).waitFor();
  await close();

  await open(1);
  // The pattern allows no colon after the bullet, so a time such as 12:00 AM would fail it.
  await page.getByText(/^Scheduled • [^:]*$/).waitFor();
  await press('Alternates');
  const alternate = page.getByTestId('alternatesContainer').getByTestId('workoutCardTitle').first();
  // Which alternate comes first is not fixed here, so its name is read before the click and
  // counted afterwards.
  const alternateName = await alternate.innerText();
  await alternate.click();
  await press('Replace');
  await press('Confirm');
  await eventually(() => count(alternateName)).toEqual([0, 1, 0, 0]);

  await open(2);
  await press('Delete Workout');
  await choose('This and future uncompleted activities');
  await press('Delete');
  // Cards are counted whatever their name, as day 1 now carries the alternate. Days 2 and 3 are
  // emptied, and the completed day 0 and day 1 remain.
  await eventually(() => Promise.all([0, 1, 2, 3].map((day) => cardsOn(day).count()))).toEqual([1, 1, 0, 0]);

  // A run that cannot be sent stays in its form, and two presses add it once.
  await addTo(3);
  await press('Add Run workout');
  await press('Add');
  await page.getByText('You must enter a name').waitFor();
  await page.getByLabel('Name', { exact: true }).fill('River loop');
  await page.getByTestId('minuteInput').fill('45');
  await press('Intensity');
  await choose('6 (Uncomfortable)');

  // The fault answers a single request, so the attempts after it meet a working service again.
  application.service.faults.set('PUT v3/plannedactivities', { status: 500, times: 1 });
  await press('Add');
  await page.getByText('Request failed').waitFor();
  await device.context.setOffline(true);
  await press('Add');
  await page.getByText('Internet connection required for submission').waitFor();
  expect(await page.getByLabel('Name', { exact: true }).inputValue()).toBe('River loop');
  // `splice` takes the warnings out of the device's list as it reads them. Those about the unsaved
  // edit are expected after the two failures, and no others may be among them.
  const warnings = device.complaints.splice(0);
  expect(warnings.filter((warning) => !warning.startsWith('An edit was not saved'))).toEqual([]);

  await device.context.setOffline(false);
  await page.getByText('Connection Error').waitFor({ state: 'hidden' });
  // Both clicks happen in one go inside the page, before it can react to the first by drawing a
  // disabled button. Two clicks sent from the test would leave it time for that.
  await button(page, 'Add').evaluate((add: HTMLElement) => [add.click(), add.click()]);
  await eventually(() => count('River loop')).toEqual([0, 0, 0, 1]);
  await open(3);
  await button(page, 'Edit').waitFor();
});

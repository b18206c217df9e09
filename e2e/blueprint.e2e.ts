/*
 * Walks two riders through building a training plan, from the wizard's first step to the calendar.
 * `openWizard` enters it, `choose` and `pickDay` fill in the steps, and `arriveAt` waits until a
 * step is the only one left on the page. Dates come from `dayId`, which counts from one start day,
 * so that picker, event card and calendar are checked against the same days. The first test adds
 * an event and reloads midway, while the second picks a goal instead and then changes a block of
 * the finished plan.
 */
import { sampleRiders } from '@service/sample/sampleRiders';
import moment from 'moment-timezone';
import type { Page } from 'playwright-core';
import { afterAll, afterEach, beforeAll, expect, it } from 'vitest';
import { Application, reload, signIn } from './application';
import { press } from './controls';

let application: Application;
beforeAll(async () => void (application = await Application.start()));
afterEach(() => application.putDevicesAway());
afterAll(() => application?.stop());

/** The second sample rider follows no plan yet. */
const { Username, TzdbIdentifier } = sampleRiders[1]!.member;
/**
 * The Monday of the week after next, in the rider's own time zone, and so 8 to 14 days ahead. On
 * Wednesday 10 June 2026, two weeks later is 24 June, and its week starts on Monday 22 June.
 */
const start = moment.tz(TzdbIdentifier).add(2, 'weeks').startOf('isoWeek');
/**
 * Moment's `add` changes the object it is called on, so without the clone each call would move
 * `start` for the next one. Counted from Monday 22 June, offset 83 is eleven weeks and six days
 * later, Sunday 13 September.
 */
const dayId = (offset: number) => start.clone().add(offset, 'days').format('YYYY-MM-DD');

const choose = (page: Page, name: string | RegExp) => page.getByRole('radio', { name }).click();

/** The step that slides out keeps its controls, so this waits until it has gone. */
async function arriveAt(page: Page, step: string): Promise<void> {
  await page.getByRole('tab', { name: step, selected: true }).waitFor();
  await expect.poll(() => page.getByTestId('blueprintPage').count(), { timeout: 60_000 }).toBe(1);
}

async function pickDay(page: Page, picker: string, offset: number): Promise<void> {
  await page.getByTestId(picker).click();
  const day = page.getByTestId(`day-${dayId(offset)}`);
  // `isVisible` answers at once, so the picker must be drawn before the loop asks. Otherwise a day
  // of the month in view would seem absent, and the loop would page past it. It only pages
  // forward, so the day must not lie before the month that the picker opens with.
  await page.getByRole('button', { name: 'Next month' }).waitFor();
  while (!(await day.isVisible())) await press(page, 'Next month');
  await day.click();
}

async function openWizard(page: Page): Promise<void> {
  await press(page, 'Open menu');
  await page.getByRole('link', { name: 'Training Plans', exact: true }).click();
  await press(page, 'Build Your Plan');
}

it('a plan is built around a race, outlives a reload, and lands on the calendar', async () => {
  const phone = await application.newDevice('phone', { timezoneId: 'Pacific/Auckland' });
  const page = await phone.open();
  await signIn(page, Username);
  await openWizard(page);

  await page.getByRole('textbox', { name: 'Plan Name' }).fill('Summer');
  await press(page, 'Next');
  await choose(page, /6-9 hours/);
  await choose(page, /Mid Volume/);
  await arriveAt(page, 'Experience');
  // Escape leads from Experience back to the volumes, where the earlier choice must still be
  // checked. Choosing it a second time must lead on again, although nothing changes.
  await page.keyboard.press('Escape');
  await page.getByRole('radio', { name: /Mid Volume/, checked: true }).click();
  await choose(page, /Advanced/);
  await arriveAt(page, 'Start Date');
  await pickDay(page, 'startDatePicker', 0);
  await press(page, 'Next');

  await arriveAt(page, 'Events');
  await press(page, 'Add Event');
  await page.getByTestId('nameInput').fill('Lakes Classic');
  await page.getByTestId('disciplinePicker').click();
  await choose(page, 'Gran Fondo');
  await pickDay(page, 'datePicker', 83);
  await page.getByTestId('hourInput').fill('4');
  await page.getByTestId('intensityPicker').click();
  await choose(page, '6 (Uncomfortable)');
  await press(page, 'Add');
  // The day is parsed and formatted in the same zone, that of the test process, so the date stays
  // the same although the page runs on Auckland's time.
  await page
    .getByTestId('eventCard')
    .getByText(moment(dayId(83)).format('ll'))
    .waitFor();

  // The reload drops what the page holds in memory. Continue can lead to the Events step with its
  // card only if the unfinished plan was stored.
  await reload(page);
  await openWizard(page);
  await press(page, 'Continue');
  await arriveAt(page, 'Events');
  await page.getByTestId('eventCard').getByText('Lakes Classic').waitFor();
  await press(page, 'Next');

  await press(page, 'Got It!');
  const durations = page.getByRole('button', { name: /Duration$/ });
  await durations.first().waitFor();
  // The longest one takes two lines beside its ride's intensity.
  const stickOut = await durations.evaluateAll((all) => {
    const rightOf = (element: Element) => element.getBoundingClientRect().right;
    // One pixel is left for rounding: beside a parent that ends at 300, a button ending at 300.6
    // passes and one at 301.5 is reported. Labels can leave the page where elements cannot, and
    // they show in the failure which button sticks out.
    return all.filter((each) => rightOf(each) > rightOf(each.parentElement!) + 1).map(({ ariaLabel }) => ariaLabel);
  });
  expect(stickOut).toEqual([]);
  await press(page, 'Review Plan');
  await arriveAt(page, 'Overview');
  await page.getByText('1 Event', { exact: true }).waitFor();
  // The second click must not add the plan twice. The locators below accept a single match, so a
  // doubled title or card on its day would fail them.
  await page.getByRole('button', { name: 'Add to Calendar' }).dblclick();
  await page
    .getByTestId(`day:${dayId(0)}`)
    .getByText('Summer')
    .waitFor();
  await page
    .getByTestId(`day:${dayId(1)}`)
    .getByTestId('plannedActivityCard')
    .waitFor();
});

it('a triathlete without events builds a plan, and changes one block of it', async () => {
  const tablet = await application.newDevice('tablet', { timezoneId: 'America/Los_Angeles' });
  const page = await tablet.open();
  await signIn(page);
  await openWizard(page);

  await page.getByRole('textbox', { name: 'Plan Name' }).fill('Three Sports');
  await press(page, 'Next');
  await choose(page, /6-9 hours/);
  await choose(page, /Mid Volume/);
  await choose(page, /Advanced/);
  await arriveAt(page, 'Start Date');
  await press(page, 'Next');
  await press(page, 'No Events');
  await page.getByTestId('goalPicker').click();
  await choose(page, 'Olympic Triathlon');
  await press(page, 'Next');
  await press(page, 'Got It!');
  await page.getByRole('group', { name: /^Swim/ }).first().waitFor();
  await press(page, 'Review Plan');
  await arriveAt(page, 'Overview');
  await page.getByTestId('tssChart').press('ArrowRight');
  await page.getByText('Planned TSS').waitFor();
  await press(page, 'Add to Calendar');

  const header = page.getByTestId('trainingContext');
  await header.getByRole('button', { name: /Base/ }).click({ timeout: 90_000 });
  // The button's name includes the current volume, so the wait for its new name shows that the
  // choice has arrived before Update is pressed.
  await press(page, 'Plan Volume Mid Volume');
  await choose(page, 'Low Volume');
  await page.getByRole('button', { name: 'Plan Volume Low Volume' }).waitFor();
  await press(page, 'Update');
  await press(page, 'Save');
  await page.getByTestId('savedMessage').waitFor();
  await press(page, 'Close');
  await expect.poll(() => page.getByRole('dialog').count(), { timeout: 60_000 }).toBe(0);

  await header.getByRole('button', { name: 'Three Sports' }).click();
  const blocks = page.getByTestId('overviewBlock');
  // The change must stay within the block it was made in, so the second one still has the volume
  // chosen in the wizard.
  await blocks.nth(0).getByText('Low Volume ·').waitFor();
  await blocks.nth(1).getByText('Mid Volume ·').waitFor();
});

/*
 * Takes four kinds of calendar entry through adding, editing and deleting on a phone, and checks
 * after each round that a tablet shows the same days. Entries are placed by day offsets that
 * `dayId` turns into dates in the member's time zone, not in that of either browser. Most saves go
 * through `submitTwice`, so the forms must also survive a refused request. Each such refusal
 * leaves a complaint on the phone, and the test accounts for them at the end.
 */
import { sampleRiders } from '@service/sample/sampleRiders';
import moment from 'moment-timezone';
import type { Page } from 'playwright-core';
import { afterAll, afterEach, beforeAll, expect, it } from 'vitest';
import { Application, type Device, signIn } from './application';
import { openCalendar } from './calendar';
import { press } from './controls';
import { eventually } from './eventually';

let application: Application;
beforeAll(async () => void (application = await Application.start()));
afterEach(() => application.putDevicesAway());
afterAll(() => application?.stop());

/**
 * Fixed once at load, so all dates of the journey stay consistent even if midnight passes.
 */
const today = moment.tz(sampleRiders[0]!.member.TzdbIdentifier);
/** An event cannot be added for today, and the member's midnight may pass during the journey. */
const dayId = (day: number) =>
  today
    .clone()
    .add(day + 1, 'days')
    .format('YYYY-MM-DD');
/**
 * Offsets for `dayId`, which adds one more: 1 is the day after tomorrow and 4 is five days ahead.
 */
const DAYS = [1, 2, 3, 4];

/** Panels that lie beneath others keep their controls, so the newest match is meant. */
const control = (page: Page, testId: string) => page.getByTestId(testId).last();
const cardsOn = (page: Page, day: number) =>
  page.getByTestId(`day:${dayId(day)}`).getByTestId(/^(annotation|plannedActivity)Card$/);

async function choose(page: Page, picker: string, choice: string): Promise<void> {
  await control(page, picker).click();
  await page.getByRole('radio', { name: choice, exact: true }).click();
}

/**
 * The days used lie at most five days ahead, so turning one month is enough.
 */
async function pickDay(page: Page, picker: string, day: number): Promise<void> {
  await control(page, picker).click();
  const cell = page.getByTestId(`day-${dayId(day)}`);
  // `isVisible` answers at once without waiting, so the picker has to be open before it is asked.
  await page.getByRole('button', { name: 'Next month' }).waitFor();
  if (!(await cell.isVisible())) await press(page, 'Next month');
  await cell.click();
}

/**
 * Leaves the form open and without an intensity, since the steps that follow differ between
 * disciplines.
 */
async function startEvent(page: Page, day: number, name: string, discipline: string): Promise<void> {
  await page.getByTestId(`date:${dayId(day)}`).click();
  await press(page, 'Add event');
  await control(page, 'nameInput').fill(name);
  await choose(page, 'disciplinePicker', discipline);
  await choose(page, 'racePriorityPicker', 'B - Event that supports goal event');
}

async function enterEffort(page: Page): Promise<void> {
  await control(page, 'hourInput').fill('2');
  await choose(page, 'intensityPicker', '6 (Uncomfortable)');
}

/**
 * Counts dialogs in the whole page, so panels lying beneath the top one must be gone too.
 */
const panelsClosed = (page: Page) => eventually(() => page.getByRole('dialog').count()).toBe(0);

/** The service refuses the first attempt. The form says so, and the second attempt needs no typing. */
async function submitTwice(page: Page, button: string, request: string): Promise<void> {
  // Has to be set before the first press. The key joins the method and the path of the request
  // that this form sends.
  application.service.faults.set(request, { status: 500, times: 1 });
  await press(page, button);
  await page.getByRole('alert').getByText('Request failed').waitFor();
  await press(page, button);
}

async function deleteOpenEntry(page: Page): Promise<void> {
  await press(page, 'Delete');
  await page.getByTestId('confirmButton').click();
  await panelsClosed(page);
}

async function openOn(device: Device): Promise<Page> {
  const page = await device.open();
  await signIn(page);
  await openCalendar(page);
  return page;
}

/** For each day, the names on its cards. */
async function expectDays(page: Page, expected: readonly string[]): Promise<void> {
  // Picks only the known names out of the card texts, so a new name in the journey must be added
  // to this pattern. Without a match the result is null, which `read` turns into an empty string.
  const namesOn = async (day: number) =>
    (await cardsOn(page, day).allTextContents()).join(' ').match(/Crit|Kermesse|Tour|Giro|Flu|Cold|Lake|Sea/g);
  // Sorting makes the order of the cards irrelevant: Tour, Flu, Tour reads as `Flu Tour Tour`.
  const read = () => Promise.all(DAYS.map(async (day) => (await namesOn(day))?.sort().join(' ') ?? ''));
  await eventually(read).toEqual(expected);
}

it('a race, a triathlon, a stage race and time off are added, edited and deleted', async () => {
  // The two zones are most of a day apart, so the browsers often disagree on the date, yet both
  // must show each entry on the same day.
  const phone = await application.newDevice('phone', { timezoneId: 'Pacific/Auckland' });
  const tablet = await application.newDevice('tablet', { timezoneId: 'America/Los_Angeles' });
  const [page, other] = await Promise.all([openOn(phone), openOn(tablet)]);
  const expectOnBoth = async (expected: readonly string[]) => {
    await page.getByTestId(`day:${dayId(1)}`).evaluate((day) => day.scrollIntoView());
    await expectDays(page, expected);
    // The tablet is told to fetch the changes made on the phone, and is read only after that.
    await press(other, 'Sync data');
    await expectDays(other, expected);
  };

  await startEvent(page, 1, 'Crit', 'Criterium');
  await enterEffort(page);
  await submitTwice(page, 'Add', 'PUT v3/plannedactivities');
  await panelsClosed(page);

  await startEvent(page, 2, 'Lake', 'Olympic Triathlon');
  await choose(page, 'intensityPicker', '9 (Race Pace)');
  await press(page, 'Next');
  await press(page, 'Next');
  await press(page, 'Next');
  await submitTwice(page, 'Add', 'PUT v1/calendarscheduling/stage-race');
  await panelsClosed(page);

  await startEvent(page, 3, 'Tour', 'Stage Race');
  await press(page, 'Next');
  await enterEffort(page);
  await press(page, 'Add Stage');
  // The first stage stays on day 3 and the added one goes to day 4.
  await pickDay(page, 'datePicker', 4);
  await enterEffort(page);
  await press(page, 'Save');
  await panelsClosed(page);

  await page.getByTestId(`date:${dayId(3)}`).click();
  await press(page, 'Add annotation');
  await control(page, 'nameInput').fill('Flu');
  await page.getByRole('radio', { name: 'Time Off' }).click();
  // The time off covers days 3 and 4, so its card is expected on both.
  await pickDay(page, 'endDatePicker', 4);
  await submitTwice(page, 'Save', 'PUT v4/annotations');
  await panelsClosed(page);
  // The triathlon yields four cards on its single day. The stage race yields two cards on each of
  // its two days.
  await expectOnBoth(['Crit', 'Lake Lake Lake Lake', 'Flu Tour Tour', 'Flu Tour Tour']);

  const openCard = (day: number, name: string) => cardsOn(page, day).getByText(name, { exact: true }).first().click();
  await openCard(1, 'Crit');
  await press(page, 'Edit');
  await control(page, 'nameInput').fill('Kermesse');
  await submitTwice(page, 'Update', 'PUT v3/plannedactivities');
  await panelsClosed(page);

  await openCard(2, 'Lake');
  await control(page, 'nameInput').fill('Sea');
  await submitTwice(page, 'Update', 'PUT v1/calendarscheduling/stage-race');
  await panelsClosed(page);

  // Only one of the two Tour cards on each day takes the new name, hence `Giro Tour` below.
  await openCard(3, 'Tour');
  await control(page, 'nameInput').fill('Giro');
  await press(page, 'Update');
  await panelsClosed(page);

  await openCard(3, 'Flu');
  await press(page, 'Edit');
  await control(page, 'nameInput').fill('Cold');
  // Moving the start to day 4 takes the entry off day 3 and leaves it on day 4 alone.
  await pickDay(page, 'startDatePicker', 4);
  await submitTwice(page, 'Save', 'PUT v4/annotations');
  // Here the panels stay open after saving, so they are closed by key, but not before the save is
  // confirmed.
  await page.getByTestId('savedMessage').waitFor();
  await page.keyboard.press('Escape');
  await page.keyboard.press('Escape');
  await panelsClosed(page);
  await expectOnBoth(['Kermesse', 'Sea Sea Sea Sea', 'Giro Tour', 'Cold Giro Tour']);

  // One deletion per entry has to clear all its cards: the four of the triathlon, and the stages
  // still named Tour along with Giro.
  for (const [day, name] of [
    [1, 'Kermesse'],
    [2, 'Sea'],
    [3, 'Giro'],
    [4, 'Cold'],
  ] as const) {
    await openCard(day, name);
    await deleteOpenEntry(page);
  }
  await expectOnBoth(['', '', '', '']);
  // `submitTwice` runs six times on the phone, with one refusal each. `splice` also empties the
  // list.
  expect(phone.complaints.splice(0)).toEqual(Array(6).fill(expect.stringContaining('An edit was not saved')));
});

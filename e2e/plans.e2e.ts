import { sampleRiders } from '@service/sample/sampleRiders';
import moment from 'moment-timezone';
import type { Locator, Page } from 'playwright-core';
import { afterAll, afterEach, beforeAll, expect, it } from 'vitest';
import { Application, signIn } from './application';
import { openSection, press } from './controls';
import { eventually } from './eventually';

let application: Application;
beforeAll(async () => void (application = await Application.start()));
afterEach(() => application.putDevicesAway());
afterAll(() => application?.stop());

/** This rider has no plan yet. */
const { member } = sampleRiders[1]!;
/** Far enough ahead that no day of the plans has passed in any zone. */
const monday = moment.tz(member.TzdbIdentifier).startOf('isoWeek').add(2, 'weeks');
const dayId = (day: number) => monday.clone().add(day, 'days').format('YYYY-MM-DD');

const panelsClosed = (page: Page) => eventually(() => page.getByRole('dialog').count()).toBe(0);

async function pickDay(page: Page, day: number): Promise<void> {
  const cell = page.getByTestId(`day-${dayId(day)}`);
  await page.getByRole('button', { name: 'Next month' }).waitFor();
  for (let month = 0; month < 2 && !(await cell.isVisible()); month++) await press(page, 'Next month');
  await cell.click();
}

/** The banner closes by itself, so the page presses it in the frame in which it finds it. */
const followBanner = (page: Page) =>
  page.waitForFunction(
    () => {
      const banner = document.querySelector<HTMLElement>('[data-testid=viewOnCalendarButton]');
      banner?.click();
      return banner !== null;
    },
    undefined,
    { timeout: 60_000 },
  );

/** The upper edge of a card holds no control. */
const GRIP = { position: { x: 100, y: 8 } };

async function dragByFinger(card: Locator, day: Locator): Promise<void> {
  const finger = await card.page().context().newCDPSession(card.page());
  const touch = async (type: 'touchStart' | 'touchMove', target: Locator) => {
    const { x, y } = (await target.boundingBox())!;
    const touchPoints = [{ x: x + GRIP.position.x, y: y + GRIP.position.y }];
    await finger.send('Input.dispatchTouchEvent', { type, touchPoints });
  };
  await touch('touchStart', card);
  // The card lifts once the finger has rested on it.
  await eventually(() => card.evaluate(({ style }) => style.transform)).not.toBe('');
  await touch('touchMove', day);
  await finger.send('Input.dispatchTouchEvent', { type: 'touchEnd', touchPoints: [] });
}

async function addToCalendar(page: Page, start: number): Promise<void> {
  await press(page, 'Next');
  await page.getByTestId('planStartPicker').click();
  await pickDay(page, start);
  await press(page, 'Add to Calendar');
}

it('schedules plans from the hub and a day, separates them, and deletes one', async () => {
  const device = await application.newDevice('phone', { timezoneId: 'Pacific/Auckland' });
  const page = await device.open();
  const cardsOn = (day: number, kind: string) => page.getByTestId(`day:${dayId(day)}`).getByTestId(`${kind}Card`);
  await signIn(page, member.Username);

  await openSection(page, 'Training Plans');
  await press(page, 'View Base Phase');
  // The catalogue comes late in the first synchronisation.
  await page.getByTestId('planCard').first().click({ timeout: 90_000 });
  await press(page, 'Schedule');
  const weekday = (name: string) => page.getByRole('group', { name });
  const rideOn = (name: string) => weekday(name).getByRole('group', { name: /^Ride/ });
  await rideOn('Tuesday').focus();
  for (const key of ['Space', 'ArrowDown', 'Space']) await page.keyboard.press(key);
  await rideOn('Wednesday').hover(GRIP);
  await page.mouse.down();
  // The dragged card covers the day under the mouse.
  await weekday('Monday').hover({ force: true });
  await page.mouse.up();
  // The browser cancels a touch to which a busy page does not answer in time.
  await eventually(async () => {
    if (await rideOn('Monday').isVisible()) await dragByFinger(rideOn('Monday'), weekday('Wednesday'));
    return rideOn('Wednesday').isVisible();
  }).toBe(true);
  await Promise.all([followBanner(page), addToCalendar(page, 0)]);
  await cardsOn(2, 'plannedActivity').waitFor();
  expect(await cardsOn(1, 'plannedActivity').count()).toBe(0);

  await page.getByTestId(`date:${dayId(1)}`).click();
  await press(page, 'Training Plan, View Training Plans to Add');
  await press(page, 'View Build Phase');
  await page.getByTestId('planCard').first().click();
  await press(page, 'Schedule');
  await addToCalendar(page, 1);

  await page.getByText('We noticed some overlapping Custom Plans').waitFor();
  await cardsOn(1, 'plannedActivity').waitFor();
  const build = page.getByRole('group', { name: /Build/ });
  await build.getByRole('button', { name: 'Delete' }).click();
  await page.getByRole('heading', { name: 'Delete This Plan?' }).waitFor();
  await press(page, 'Cancel');
  await build.getByRole('button', { name: /^Start Date/ }).click();
  await pickDay(page, 28);
  await press(page, 'Update Plan');
  await panelsClosed(page);
  // Only the first plan is left in this week, and it has no ride on Tuesday.
  await eventually(() => cardsOn(1, 'plannedActivity').count()).toBe(0);

  await cardsOn(0, 'annotation').first().click();
  await page.getByTestId('planDetails').waitFor();
  await press(page, 'Delete');
  await page.getByRole('heading', { name: 'Delete This Plan?' }).waitFor();
  await press(page, 'Delete');
  await eventually(() => cardsOn(2, 'plannedActivity').count()).toBe(0);
});

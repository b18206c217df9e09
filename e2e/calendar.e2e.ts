/*
 * Drives the calendar's list by finger, wheel, keys and screen reader, and checks which day stands
 * at its top or holds the focus. `place` and `firstDay` read the position from the drawn rows,
 * whose test ids carry their dates. The list loads weeks and scrolls in its own time, so the tests
 * poll for a position, or let it come to rest, before they act again. All tests share one service,
 * and what they plan or change there is set up before the rider signs in.
 */
import { sampleRiders } from '@service/sample/sampleRiders';
import { giveYearOfTraining } from '@service/sample/yearOfTraining';
import { planAhead } from '@testing/detections';
import { SHORT_WORKOUT } from '@testing/shortWorkout';
import moment from 'moment-timezone';
import type { Page } from 'playwright-core';
import { afterAll, afterEach, beforeAll, expect, it, onTestFinished, vi } from 'vitest';
import { Application, reload, screens, signIn, waitUntilKept } from './application';
import { comeToRest, openCalendar } from './calendar';
import { button } from './controls';
import { eventually } from './eventually';

let application: Application;
beforeAll(async () => void (application = await Application.start()));
afterEach(() => application.putDevicesAway());
afterAll(() => application?.stop());

const { Id, TzdbIdentifier } = sampleRiders[0]!.member;
const idOf = (day: moment.Moment) => day.format('YYYY-MM-DD');

/** The first day that shows in the list, and how far its top lies from the list's. */
const place = (page: Page) =>
  page.getByTestId('calendarList').evaluate((list) => {
    const { top } = list.getBoundingClientRect();
    const days = [...list.querySelectorAll<HTMLElement>('[data-testid^="day:"]')];
    // A row that reaches at most one pixel below the list's top counts as gone, which absorbs
    // rounding.
    const first = days.find((day) => day.getBoundingClientRect().bottom > top + 1);
    // The slice takes "day:" off, so "day:2027-06-10" gives "2027-06-10". With the list's top at
    // 100 and the row's at 80, the offset is -20: the row has slid 20 points under the edge.
    return first && { id: first.dataset.testid!.slice(4), offset: Math.round(first.getBoundingClientRect().top - top) };
  });
/**
 * Days are read as UTC midnights, so the difference between two of them is a whole number, with no
 * clock change in between.
 */
const firstDay = async (page: Page) => moment.utc((await place(page))?.id);

async function dragDown(page: Page): Promise<void> {
  // Touches sent through the debugging protocol go through the browser's own input handling, so it
  // scrolls the list as under a finger. Events dispatched by a script in the page would not scroll
  // it.
  const finger = await page.context().newCDPSession(page);
  const touch = (type: 'touchStart' | 'touchMove' | 'touchEnd', y?: number) =>
    finger.send('Input.dispatchTouchEvent', { type, touchPoints: y === undefined ? [] : [{ x: 200, y }] });
  await touch('touchStart', 250);
  for (const y of [300, 400, 500, 600]) await touch('touchMove', y);
  await touch('touchEnd');
  await comeToRest(page);
}

it('a rider moves through the calendar without a network, by finger, wheel, keys and screen reader', async () => {
  giveYearOfTraining(application.service, Id, { rides: 2, plannedActivities: 6, days: 6 });
  // The page is reloaded offline further down, which needs a service worker to answer for the
  // network.
  const device = await application.newDevice('phone', { timezoneId: 'Pacific/Auckland', serviceWorkers: 'allow' });
  const page = await device.open();
  await signIn(page);
  await openCalendar(page);
  await page.getByTestId('workoutRecordCard').first().waitFor({ state: 'attached' });
  await page.getByTestId('plannedActivityCard').first().waitFor();
  // What has not been stored by now could not be fetched again once the network is off.
  await waitUntilKept(page);
  await device.context.setOffline(true);
  await reload(page);
  await openCalendar(page);

  // Today is the rider's day by the account's time zone, which may differ from the day on the
  // device in Auckland.
  const today = moment.tz(TzdbIdentifier!);
  await eventually(() => place(page)).toEqual({ id: idOf(today), offset: 0 });
  await eventually(() => page.getByTestId('workoutRecordCard').count()).toBe(2);
  // Rows are placed without being measured, so every day's cards must end 12 points above its own end.
  const spare = await page.locator('[data-testid^="day:"]').evaluateAll((days) =>
    days.map((day) => {
      const lastCard = day.lastElementChild!.lastElementChild!.lastElementChild!;
      return day.getBoundingClientRect().bottom - lastCard.getBoundingClientRect().bottom;
    }),
  );
  expect(new Set(spare)).toEqual(new Set([12]));

  const daysFromToday = async () => (await firstDay(page)).diff(moment.utc(idOf(today)), 'days');
  // Each try presses the key again before it measures, so the number of presses adapts to the
  // height of the rows. The wheel below works likewise.
  await eventually(() => page.keyboard.press('PageDown').then(daysFromToday)).toBeGreaterThan(40);
  await page.mouse.move(200, 500);
  await eventually(() => page.mouse.wheel(0, -2000).then(daysFromToday)).toBeLessThan(-120);
  await comeToRest(page);

  // The list is put 20 points into its first Monday, and must stay there while earlier weeks load above it.
  const list = page.getByTestId('calendarList');
  await list.evaluate((view) => (view.scrollTop = 44 + 20));
  // The position starts at 64 and nobody scrolls, so it passes 2000 only once rows have been added
  // above. The offset of -20 then shows that the same spot stayed in view.
  await eventually(() => list.evaluate((view) => view.scrollTop)).toBeGreaterThan(2000);
  const monday = await firstDay(page);
  expect([monday.isoWeekday(), (await place(page))?.offset]).toEqual([1, -20]);
  expect(await page.getByTestId('monthTitle').getAttribute('aria-label')).toBe(monday.format('MMMM YYYY'));
  expect(await page.getByTestId('weekStrip').getAttribute('aria-label')).toBe(`Week ${monday.isoWeek()}`);

  await dragDown(page);
  await eventually(async () => (await firstDay(page)).isBefore(monday)).toBe(true);

  // The drag left the list months back, perhaps in the previous year. Starting from today, one
  // press of Next year leads to the year expected below.
  await button(page, 'Today, Go to current date').click();
  await page.getByTestId('monthTitle').click();
  await button(page, 'Next year').click();
  await button(page, `Jan ${today.year() + 1}`).click();
  await eventually(() => place(page)).toEqual({ id: `${today.year() + 1}-01-01`, offset: 0 });

  await page.evaluate(() => localStorage.setItem('screen-reader', 'on'));
  await reload(page);
  await openCalendar(page);
  await button(page, 'Go forward one week').click();
  // Without the clone, `startOf` and `add` would move `today` itself, which is still needed for
  // the focus check at the end.
  const next = today.clone().startOf('isoWeek').add(1, 'week');
  await page.getByText(`${next.format('MMMM Do')} through`).waitFor({ state: 'attached' });
  expect(await page.locator('[data-testid^="day:"]').count()).toBe(7);
  await button(page, 'Today, Go to current date').click();
  await page
    .getByTestId(`date:${idOf(today)}`)
    .and(page.locator(':focus'))
    .waitFor();
});

it('lets a rider in Toronto load the workout of this evening, when Greenwich already has tomorrow', async () => {
  // Only the date is faked, so timers keep running and polling still works. At 01:30 UTC on 11
  // June it is 21:30 on 10 June in Toronto, four hours behind.
  vi.useFakeTimers({ toFake: ['Date'], now: Date.parse('2027-06-11T01:30:00Z') });
  // Registered at once, so that a failure does not leave the false date to the tests that follow.
  onTestFinished(() => void vi.useRealTimers());
  const { accounts } = application.service;
  accounts.members.set(Id, { ...accounts.members.get(Id)!, TzdbIdentifier: 'America/Toronto' });
  planAhead(application.service, SHORT_WORKOUT.id, 'this-evening', -1);
  const page = await (await application.newDevice('phone', { timezoneId: 'America/Toronto' })).open();
  await signIn(page);
  await openCalendar(page);
  await page.getByTestId('day:2027-06-10').getByRole('button', { name: 'Load Workout' }).waitFor();
});

it.each(screens)('leads the Tab key on a %s from day to day, and back out of the list', async (screen) => {
  const page = await (await application.newDevice(screen)).open();
  // The rides and plans of another rider would still come in, and push the row with the focus out of sight.
  await signIn(page, 'sam');
  await openCalendar(page);
  const list = page.getByTestId('calendarList');
  await list.and(page.locator(':focus')).waitFor();
  // Gives the row's test id, an empty string when the focus is in the list but in no row, and null
  // when it is outside the list.
  const focusedDay = () =>
    list.evaluate((view) => {
      const { activeElement } = document;
      return view.contains(activeElement)
        ? (activeElement!.closest<HTMLElement>('[data-testid^="day:"]')?.dataset.testid ?? '')
        : null;
    });

  const skip = button(page, 'Skip List').and(page.locator(':focus'));
  await page.keyboard.press('Tab');
  await skip.waitFor();
  const first = await firstDay(page);
  // A day with several controls takes several presses but counts once. The set keeps the order of
  // arrival, so the comparison below also fails on a skipped day, or on a stop outside the rows.
  const days = new Set<string | null>();
  let presses = 0;
  // A busy machine draws and scrolls late. A press before that leads out of the list.
  const isReady = () =>
    list.evaluate((view) => {
      const drawn = [...view.querySelectorAll('[data-testid^="day:"]')];
      const current = drawn.findIndex((day) => day.contains(document.activeElement));
      // With the focus in no row, there is nothing to wait for. Otherwise the next row must be
      // drawn, and the current one must reach more than 20 points into view.
      if (current < 0) return true;
      const { top, bottom } = view.getBoundingClientRect();
      const place = drawn[current]!.getBoundingClientRect();
      return current < drawn.length - 1 && place.bottom > top + 20 && place.top < bottom - 20;
    });
  const press = async (key: string) => {
    await eventually(isReady).toBe(true);
    await page.keyboard.press(key);
  };
  for (; days.size < 14 && presses < 60; presses++) {
    await press('Tab');
    days.add(await focusedDay());
  }
  expect([...days]).toEqual([...days].map((_, index) => `day:${idOf(first.clone().add(index, 'days'))}`));
  const hasLeftRows = () => list.evaluate((view) => view === document.activeElement);
  // The way back gets six presses more than the way out took: after 20 presses forward, up to 26
  // lead back. The limit ends the loop if the focus never reaches the list itself.
  for (; presses > -6 && !(await hasLeftRows()); presses--) await press('Shift+Tab');
  expect(await hasLeftRows()).toBe(true);

  await page.keyboard.press('Tab');
  await skip.waitFor();
  await page.keyboard.press('Enter');
  await page.keyboard.press('Tab');
  // After Skip List, a single Tab must land outside the list, not on its first row.
  expect(await focusedDay()).toBe(null);
});

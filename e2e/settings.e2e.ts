/*
 * Checks the settings screen in a browser: that choices survive a reload and reach the service,
 * that tools show for an administrator, and that sliders tell a sideways drag from a scroll. Each
 * test opens a device of its own and goes through `openSettings`, while the application behind
 * them is shared. The last test sends raw touches and also follows the calendar list, because both
 * depend on how the browser itself scrolls.
 */
import type { Page } from 'playwright-core';
import { afterAll, afterEach, beforeAll, expect, it } from 'vitest';
import { Application, reload, signIn } from './application';
import { comeToRest, openCalendar } from './calendar';
import { eventually } from './eventually';

let application: Application;
beforeAll(async () => void (application = await Application.start()));
afterEach(() => application.putDevicesAway());
afterAll(() => application?.stop());

async function openSettings(page: Page): Promise<void> {
  await page.getByRole('button', { name: 'Open menu' }).click();
  await page.getByRole('navigation').getByText('Settings').click();
  // The switch stands for the whole screen. Later counts of zero do not wait, so they would pass
  // on a screen that is still empty.
  await page.getByRole('switch', { name: 'Graph Cadence' }).waitFor();
}

it('keeps the settings over a reload, and changes the language at once', async () => {
  const page = await (await application.newDevice('phone')).open();
  // With `checked` given, the locator finds the switch only in that state. A click through it
  // therefore also proves what the setting was before.
  const toggle = (name: string, checked?: boolean) => page.getByRole('switch', { name, checked });
  await signIn(page, 'robin');
  await openSettings(page);
  await toggle('Interval Sounds', true).click();
  await toggle('Graph Cadence', false).click();
  // End takes the slider to its maximum of 30, which returns below as `PowerSmoothingPeriod` and,
  // after the reload, as the text "30 Seconds".
  await page.getByRole('slider', { name: 'Power Smoothing' }).press('End');
  await page.getByLabel('Wheel Circumference').fill('2136');
  await toggle('Screen Reader Mode', false).click();
  expect(await page.getByText(/Admin Settings|Apple/).count()).toBe(0);
  // The settings reach the service some time after the clicks, so it is polled for up to a minute
  // before the page reloads.
  await expect
    .poll(() => application.service.accounts.members.get(1001), { timeout: 60_000 })
    .toMatchObject({ PowerSmoothingPeriod: 30, WheelCircumference: 2136 });

  await reload(page);
  await openSettings(page);
  await page.getByText('30 Seconds').waitFor();
  await toggle('Interval Sounds', false).waitFor();
  await toggle('Graph Cadence', true).waitFor();
  await toggle('Screen Reader Mode', true).click();

  await page.getByTestId('languagePicker').click();
  await page.getByRole('radio', { name: 'Deutsch - German' }).click();
  await page.getByTestId('confirmButton').click();
  // The message is already in German although nothing has been reloaded since the choice.
  await page.getByText('Sprache erfolgreich geändert!').waitFor();
});

it('shows an administrator the tools, but nothing of the watch', async () => {
  const page = await (await application.newDevice('tablet')).open();
  await signIn(page, 'noor');
  await openSettings(page);
  await page.getByRole('button', { name: 'Clear Dismissed Survey' }).click();
  await page.getByText('Successfully Cleared Dismiss Survey').waitFor();
  expect(await page.getByText(/Apple|Workout Kit/).count()).toBe(0);
});

it('a finger scrolls over sliders without moving them, and two quick presses on "Today" lead there', async () => {
  // Motion is left on, so that the list is still travelling when the second press on "Today"
  // comes.
  const device = await application.newDevice('phone', { reducedMotion: 'no-preference' });
  const page = await device.open();
  const browserTools = await page.context().newCDPSession(page);
  const touch = (type: 'touchStart' | 'touchMove' | 'touchEnd', ...touchPoints: { x: number; y: number }[]) =>
    browserTools.send('Input.dispatchTouchEvent', { type, touchPoints });
  /** With real touches, the browser itself decides whether the finger scrolls. */
  const drag = async (x: number, y: number, across: number, down: number) => {
    await touch('touchStart', { x, y });
    // Ten small moves make a path the browser can judge. A drag of 200 to the side goes in steps
    // of 20.
    for (let step = 1; step <= 10; step++)
      await touch('touchMove', { x: x + (across * step) / 10, y: y + (down * step) / 10 });
    // A finger that rests before it lifts does not fling.
    await page.waitForTimeout(100);
    await touch('touchEnd');
  };
  await signIn(page, 'sam');
  await openSettings(page);

  const slider = page.getByRole('slider', { name: 'Power Smoothing' });
  // A trial click does everything but click: it scrolls the slider into view and waits until it
  // stands still. The box measured next would otherwise be out of date.
  await slider.click({ trial: true });
  const { x, y, width } = (await slider.boundingBox())!;
  // The finger goes from a quarter of the width to three quarters, which is about 22 of the 30
  // seconds and so above 20.
  await drag(x + width / 4, y + 20, width / 2, 0);
  const seconds = Number(await slider.inputValue());
  expect(seconds).toBeGreaterThan(20);
  // A quick flick of the thumb, which is 24 wide, is over after a single move.
  const thumb = { x: x + 12 + ((width - 24) * seconds) / 30, y: y + 20 };
  // The middle of the thumb travels from 12 to the width less 12. At a width of 324 and 24 seconds
  // it is at 12 + 300 * 24 / 30 = 252. A third of the width is 108 to the left, or 10.8 seconds
  // less, well past the 5 that are asked for.
  await touch('touchStart', thumb);
  await touch('touchMove', { ...thumb, x: thumb.x - width / 3 });
  await touch('touchEnd');
  const chosen = await slider.inputValue();
  expect(Number(chosen)).toBeLessThan(seconds - 5);
  // This drag starts on the slider too, but goes straight up. The page has to move and the value
  // has to stay.
  await drag(x + width / 4, y + 20, 0, -200);
  await eventually(async () => (await slider.boundingBox())!.y).toBeLessThan(y);
  expect(await slider.inputValue()).toBe(chosen);

  await page.keyboard.press('Escape');
  await openCalendar(page);
  const list = page.getByTestId('calendarList');
  const placeOfToday = () =>
    list.evaluate((view) => {
      // The result is the distance from the top of the list to today's block, and 0 means that
      // today is at the top. If today is not in the document there is no number at all, which also
      // differs from 0.
      const today = view.querySelector('[aria-current=date]')?.closest('[data-testid^="day:"]');
      return today && today.getBoundingClientRect().top - view.getBoundingClientRect().top;
    });
  await eventually(placeOfToday).toBe(0);
  await drag(200, 750, 0, -600);
  expect(await placeOfToday()).not.toBe(0);
  // The second press comes when the first one has already moved the list.
  await page.getByRole('button', { name: 'Today' }).evaluate((today: HTMLElement) => {
    // The listener runs in the page, since a press sent from the test might arrive after the
    // motion has ended.
    const view = document.querySelector('[data-testid=calendarList]')!;
    const start = view.scrollTop;
    view.addEventListener('scroll', function pressAgain() {
      // The second press waits for 100 pixels of travel. The listener goes before it clicks, so
      // there is no third press.
      if (Math.abs(view.scrollTop - start) < 100) return;
      view.removeEventListener('scroll', pressAgain);
      today.click();
    });
    today.click();
  });
  // The place is read only once afterwards, so the list must have stopped.
  await comeToRest(page);
  expect(await placeOfToday()).toBe(0);
});

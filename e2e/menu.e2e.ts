import type { Page } from 'playwright-core';
import { afterAll, afterEach, beforeAll, describe, expect, it, onTestFinished } from 'vitest';
import { Application, screens, SCREENS, signIn } from './application';
import { launchChromium } from './chromium';
import { eventually } from './eventually';

let application: Application;
beforeAll(async () => void (application = await Application.start()));
afterEach(() => application.putDevicesAway());
// The hook also runs when the start failed and nothing was assigned, and the `?.` keeps a second
// error from joining the first.
afterAll(() => application?.stop());

/** Every entry of the menu, and the title that its section shows. */
const SECTIONS = {
  'Getting Started': 'Getting Started',
  Career: 'Career',
  Calendar: 'Calendar',
  Ondeck: 'Ondeck',
  Workouts: 'Workouts',
  'Training Plans': 'Tidewise Plans',
  Devices: 'Devices',
  Account: 'Account',
};

/** The library's header has a search field in place of a title, and the calendar's has the month. */
function title(page: Page, text: string) {
  const header = page.getByRole('banner');
  if (text === 'Workouts') return header.getByRole('searchbox');
  // For the calendar the text is not compared, so a match shows that the section is open and says
  // nothing about the month.
  return text === 'Calendar'
    ? header.getByTestId('monthTitle')
    : header.getByRole('heading', { name: text, exact: true });
}
const menuButton = (page: Page) => page.getByRole('button', { name: 'Open menu' });
/**
 * The exact name, looked up inside the navigation only, keeps a link of the same name elsewhere on
 * the page from matching.
 */
const entry = (page: Page, name: string) => page.getByRole('navigation').getByRole('link', { name, exact: true });

/** Moves a finger over the screen, from one place to the other. */
async function swipe(page: Page, from: number, to: number): Promise<void> {
  // Playwright's own touchscreen can only tap, so the drag goes through the browser's debugging
  // protocol.
  const finger = await page.context().newCDPSession(page);
  // An end of touch has no `x` and so sends an empty list of points. The comparison with
  // `undefined` lets 0 stay a valid place.
  const touch = (type: 'touchStart' | 'touchMove' | 'touchEnd', x?: number) =>
    finger.send('Input.dispatchTouchEvent', { type, touchPoints: x === undefined ? [] : [{ x, y: 400 }] });
  const steps = 10;
  await touch('touchStart', from);
  // The way is cut into ten equal moves: from 20 to 320 the finger passes 50, 80 and so on, and
  // the tenth move lands on 320 exactly.
  for (let step = 1; step <= steps; step++) await touch('touchMove', from + ((to - from) * step) / steps);
  await touch('touchEnd');
  await finger.detach();
}

describe.each(screens)('on a %s', (screen) => {
  it('leads to every section by pointer, and back', async () => {
    const device = await application.newDevice(screen);
    const page = await device.open();
    await signIn(page, 'noor');
    for (const [name, text] of Object.entries(SECTIONS)) {
      await menuButton(page).click();
      await entry(page, name).click();
      await title(page, text).waitFor();
    }
    // Activity Sync is not in `SECTIONS` because its Back button leads to Account, which is
    // checked here as well.
    await menuButton(page).click();
    await entry(page, 'Activity Sync').click();
    await title(page, 'Activity Sync').waitFor();
    await page.getByRole('button', { name: 'Back' }).click();
    await title(page, 'Account').waitFor();
    // A single step back reaches Career although many sections were opened before, so the sections
    // must not pile up in the history.
    await page.goBack();
    await title(page, 'Career').waitFor();
  });

  it('leads to every section by keyboard, and back', async () => {
    const device = await application.newDevice(screen);
    const page = await device.open();
    await signIn(page, 'noor');
    // Walks the page with Tab as a rider without a pointer would, and presses Enter once the
    // wanted element has the focus. It does not wait for the element to appear, so callers wait
    // for the menu first.
    const press = async (name: string) => {
      const target = page.getByLabel(name, { exact: true });
      for (let presses = 0; presses < 20; presses++) {
        // `evaluateAll` also runs when nothing matches and then gives false, so a missing element
        // costs a Tab and no timeout.
        if (await target.evaluateAll((elements) => elements.includes(document.activeElement as HTMLElement)))
          return page.keyboard.press('Enter');
        // The count is 1 only while the skip button itself has the focus. Enter then jumps over
        // the list, whose entries could otherwise use up the 20 presses.
        const isBeforeList = await page.getByRole('button', { name: 'Skip List' }).and(page.locator(':focus')).count();
        if (isBeforeList) await page.keyboard.press('Enter');
        await page.keyboard.press('Tab');
      }
      throw new Error(`The Tab key does not lead to "${name}"`);
    };
    for (const [name, text] of Object.entries(SECTIONS)) {
      await press('Open menu');
      await entry(page, name).waitFor();
      await press(name);
      await title(page, text).waitFor();
      // Pressed again at once, the key would count as pressed twice.
      await page.waitForTimeout(600);
    }
    await press('Open menu');
    await entry(page, 'Career').waitFor();
    // The first Escape may only close the menu, which is why Account must still be shown. The
    // second one leaves the section.
    await page.keyboard.press('Escape');
    await entry(page, 'Career').waitFor({ state: 'hidden' });
    await title(page, 'Account').waitFor();
    await page.keyboard.press('Escape');
    await title(page, 'Career').waitFor();
  });

  it('comes out with a swipe from the left, but not before the rider is in', async () => {
    const device = await application.newDevice(screen);
    const page = await device.open();
    await page.getByTestId('usernameInput').waitFor();
    await swipe(page, 20, 320);
    expect(await page.getByRole('navigation').isVisible()).toBe(false);

    await signIn(page, 'robin');
    // This swipe is long enough but starts away from the edge: on a page 400 wide it would run
    // from 160 to 360. It must not bring the menu out.
    await swipe(page, page.viewportSize()!.width * 0.4, page.viewportSize()!.width * 0.9);
    expect(await page.getByRole('navigation').isVisible()).toBe(false);
    await swipe(page, 20, 320);
    await entry(page, 'Career').waitFor();
    // While the menu still slides in, it takes no swipe.
    await eventually(async () => {
      // The swipe is repeated until the entry is gone, because an early one may be ignored.
      await swipe(page, 320, 20);
      return entry(page, 'Career').isVisible();
    }).toBe(false);
  });
});

it('signs a rider out, and shows the next one nothing of the last', async () => {
  const page = await (await application.newDevice('phone')).open();
  const search = page.getByRole('banner').getByRole('searchbox');
  const openWorkouts = async () => {
    await menuButton(page).click();
    await entry(page, 'Workouts').click();
  };
  await signIn(page, 'robin');
  await openWorkouts();
  await search.fill('ramp');
  await menuButton(page).click();
  await page.getByText('Log Out').click();

  await signIn(page, 'noor');
  await openWorkouts();
  // Both riders use the same page without a reload in between, so a search text that was kept in
  // memory would show up here.
  expect(await search.inputValue()).toBe('');
});

it('follows a link that is opened while it runs, and goes back from there', async () => {
  const page = await (await application.newDevice('phone')).open();
  await signIn(page, 'noor');
  // Setting the hash does not load the page anew, so the running application has to notice the
  // change itself.
  const follow = (link: string) => page.evaluate((hash) => void (location.hash = hash), link);
  await follow('velantor://calendar');
  await title(page, 'Calendar').waitFor();
  await follow('velantor://nowhere');
  // Nothing is expected to happen after an unknown link, so there is nothing to wait for but time.
  await page.waitForTimeout(200);
  expect(await title(page, 'Calendar').isVisible()).toBe(true);
  // One step leads from the calendar to Career, so the unknown link must not have left a step of
  // its own.
  await page.goBack();
  await title(page, 'Career').waitFor();
});

it('follows a link into the installed application, which runs already and is only brought forward', async () => {
  const browser = await launchChromium('', { ...SCREENS.phone, locale: 'en-US', reducedMotion: 'reduce' });
  // Vitest runs these callbacks in reverse order, so the uninstall that is registered later still
  // finds the browser open.
  onTestFinished(() => browser.close());
  const { address } = application.service;
  const tools = await browser.browser()!.newBrowserCDPSession();
  await tools.send('PWA.install', { manifestId: address, installUrlOrBundleUrl: address });
  // The entry in the machine's own menu would stay.
  onTestFinished(async () => void (await tools.send('PWA.uninstall', { manifestId: address })));
  const launch = (link: string) => tools.send('PWA.launch', { manifestId: address, url: `${address}#${link}` });

  // The application takes over the empty tab.
  const [page] = browser.pages() as [Page];
  // The link arrives before anyone has signed in, and must still lead to the calendar afterwards.
  await launch('velantor://calendar');
  await signIn(page);
  await title(page, 'Calendar').waitFor();
  await menuButton(page).click();
  const menu = page.getByRole('navigation');
  await menu.waitFor();
  // With the menu open, Back may only close it and has to leave the calendar in place.
  await page.goBack();
  await menu.waitFor({ state: 'hidden' });
  expect(await title(page, 'Calendar').isVisible()).toBe(true);
  // This time the application is running already, so the same `page` has to change its section.
  await launch('velantor://devices');
  await title(page, 'Devices').waitFor();
});

it('says where a link ends that has no website to lead to', async () => {
  const device = await application.newDevice('phone');
  const page = await device.open();
  // Waiting for the new page begins before the click, since it could otherwise open unnoticed.
  const [website] = await Promise.all([device.context.waitForEvent('page'), page.getByText(/^sign up/i).click()]);
  await website.getByRole('heading', { name: 'No website comes with this installation' }).waitFor();
});

/*
 * Tests the interface components in a gallery page of their own, served by a Vite server that is
 * started here, without the rest of the application. The layer and form tests run once per device,
 * on pages opened beforehand and shared within a device, so each test must leave its page with no
 * layer in the way of the next. The list tests open and close pages of their own. Layers are
 * judged from several sides: the accessibility tree, the element under a touch, and the path of
 * the Tab key.
 */
import { createRequire } from 'node:module';
import { fileURLToPath } from 'node:url';
import type { BrowserContext, Page } from 'playwright-core';
import { createServer, type ViteDevServer } from 'vite';
import { afterAll, beforeAll, describe, expect, it } from 'vitest';
import { launchChromium } from './chromium';

/**
 * Resolves against this module, so the folder from which the tests are started does not matter.
 */
const here = (path: string) => fileURLToPath(new URL(path, import.meta.url));
const axe = createRequire(import.meta.url).resolve('axe-core');

const devices = [
  { device: 'phone', tablet: 0, viewport: { width: 390, height: 844 } },
  { device: 'tablet', tablet: 1, viewport: { width: 1180, height: 820 } },
] as const;
type Device = (typeof devices)[number];

let server: ViteDevServer;
let browser: BrowserContext;
let pages: Page[];

beforeAll(async () => {
  // Port 0 lets the system choose a free one, which `openGallery` reads back from `resolvedUrls`.
  // The root is the gallery folder, so the folder above must be allowed explicitly for its sources
  // to be served.
  server = await createServer({
    configFile: here('../vite.config.ts'),
    root: here('./gallery'),
    cacheDir: here('../node_modules/.vite/gallery'),
    logLevel: 'error',
    server: { host: '127.0.0.1', port: 0, hmr: false, fs: { allow: [here('..')] } },
  });
  await server.listen();
  browser = await launchChromium();
  // `Promise.all` keeps the order, so a page has the same index as its device.
  pages = await Promise.all(devices.map(openGallery));
});

afterAll(async () => {
  // Either may be undefined here if the setup failed halfway.
  await browser?.close();
  await server?.close();
});

async function openGallery({ tablet, viewport }: Device): Promise<Page> {
  const page = await browser.newPage();
  await page.setViewportSize(viewport);
  await page.goto(`${server.resolvedUrls!.local[0]}?tablet=${tablet}`);
  await page.locator('[data-testid^="section-"]').first().waitFor();
  return page;
}

/** What a screen reader finds: the names of the dialogs, and of the buttons. */
async function readScreen(page: Page) {
  const tools = await page.context().newCDPSession(page);
  const { nodes } = await tools.send('Accessibility.getFullAXTree');
  await tools.detach();
  // The full tree also lists nodes that assistive technology skips, so ignored ones are filtered
  // out.
  const names = (role: string) =>
    nodes.filter((node) => !node.ignored && node.role?.value === role).map((node) => String(node.name?.value));
  return { dialogs: names('dialog'), buttons: names('button') };
}

const focusedName = (page: Page) => page.evaluate(() => document.activeElement?.getAttribute('aria-label') ?? null);

/** Samples many points of the screen, and returns the layers that a touch would hit. */
const touchedLayers = (page: Page) =>
  page.evaluate(() => {
    // On the phone, 390 by 844, this makes 10 columns and 21 rows, 210 points in all. Null stands
    // for a point outside every dialog, so a page that can still be touched beside a layer shows
    // up in the result.
    const names = new Set<string | null>();
    for (let x = 5; x < innerWidth; x += 40) {
      for (let y = 5; y < innerHeight; y += 40) {
        const layer = document.elementFromPoint(x, y)?.closest('[role="dialog"]');
        names.add(layer?.ariaLabelledByElements?.[0]?.textContent ?? null);
      }
    }
    return [...names];
  });

/** Where the Tab key leads. Past the last control it leaves the page for the browser's own, and comes back. */
async function tabbedLayers(page: Page) {
  // A null in the set means that the focus reached a control outside every dialog. Only the stop
  // at the body is dropped.
  const names = new Set<string | null>();
  for (let press = 0; press < 14; press++) {
    await page.keyboard.press('Tab');
    const name = await page.evaluate(() => {
      const { activeElement, body } = document;
      return activeElement === body
        ? 'the browser'
        : (activeElement?.closest('[role="dialog"]')?.ariaLabelledByElements?.[0]?.textContent ?? null);
    });
    names.add(name);
  }
  names.delete('the browser');
  return [...names];
}

/**
 * Buttons inside an inert part are left out, so a layer beneath cannot be pressed by mistake. The
 * name is matched by its beginning.
 */
const pressTopmost = (page: Page, name: string) =>
  page.locator(`button[aria-label^="${name}"]:not([inert] *)`).last().click();

describe.each(devices)('on a $device', (device) => {
  let page: Page;
  beforeAll(async () => {
    // Read inside the hook because `pages` is still undefined while the suites are being
    // collected.
    page = pages[devices.indexOf(device)]!;
    // Chromium rarely paints a page that is in the background.
    await page.bringToFront();
  });

  // Each layer is opened from the one before it, so the order of the list is the order of the
  // stack.
  it('gives presses, keys and the screen reader to the top layer alone, and closes the newest first', async () => {
    const layers = [
      ['Panel', 'Ride details'],
      ['Sheet', 'Yellow day'],
      ['Picker', 'Share'],
      ['Modal', 'Resume Workout?'],
      ['Confirmation', 'Delete this plan?'],
    ] as const;
    for (const [opener, title] of layers) {
      // The banner is put up first, so that the checks below also cover it: it must not take
      // touches, focus or a place among the dialogs.
      if (opener === 'Confirmation') await pressTopmost(page, 'Lasting banner');
      await pressTopmost(page, opener);
      await expect.poll(() => readScreen(page)).toMatchObject({ dialogs: [title] });
      await expect.poll(() => touchedLayers(page)).toEqual([title]);
      expect(await tabbedLayers(page)).toEqual([title]);
    }

    // The two ways back alternate: the confirmation at index 4 closes by Escape, the modal at
    // index 3 by going back in the history, and so on down to the panel.
    const goBack = [() => page.keyboard.press('Escape'), () => page.evaluate(() => history.back())];
    for (const [index, [opener]] of [...layers.entries()].reverse()) {
      await goBack[index % 2]!();
      // Closing a layer must return the focus to the button that opened it.
      await expect.poll(() => focusedName(page)).toBe(opener);
      // The layer beneath must be back for the screen reader, or no dialog at all after the last
      // one.
      expect((await readScreen(page)).dialogs).toEqual(index > 0 ? [layers[index - 1]![1]] : []);
    }
    expect((await readScreen(page)).buttons).toContain('Panel');
    // A layer that has slid away must be unmounted, not just off screen.
    await expect.poll(() => page.getByRole('dialog').count()).toBe(0);
  });

  it('has no serious accessibility fault', async () => {
    await page.addScriptTag({ path: axe });
    // Half faded out, a text has too little contrast.
    await page.getByTestId('savedMessage').first().waitFor({ state: 'hidden' });
    // The inner function runs in the page and cannot see variables of the test, so the selector is
    // handed over as an argument.
    const findFaults = (part: string) =>
      page.evaluate(async (where) => {
        const { violations } = await (window as unknown as { axe: typeof import('axe-core') }).axe.run(where);
        return violations
          .filter(({ impact }) => impact === 'serious' || impact === 'critical')
          .map(({ id, nodes }) => `${id}: ${nodes.map(({ html }) => html.slice(0, 200)).join('\n')}`);
      }, part);
    expect(await findFaults('html')).toEqual([]);
    // The fields of the form open layers over it.
    for (const opener of ['Sheet', 'Modal', 'Confirmation', 'Help', 'Add event', 'Type', 'Date']) {
      await pressTopmost(page, opener);
      // Gives the layer time to finish its entrance, since a half-faded text would be reported for
      // its contrast.
      await page.waitForTimeout(400);
      expect(await findFaults('[role="dialog"]:not([inert])')).toEqual([]);
      // The event form stays open because `Type` and `Date` are fields on it. The Escape after the
      // loop closes it.
      if (opener !== 'Add event') await page.keyboard.press('Escape');
    }
    await page.keyboard.press('Escape');
    await expect.poll(() => focusedName(page)).toBe('Add event');
  });

  it('shows what is wrong with a form after the first submission, and keeps what was typed when a save fails', async () => {
    await pressTopmost(page, 'Add event');
    const form = page.getByRole('dialog', { name: 'Add Event' });
    await form.getByLabel('Name').fill('Hill climb');
    expect(await form.getByText('Required').count()).toBe(0);
    await pressTopmost(page, 'Save');
    // The name is already filled in, so the four messages belong to other fields.
    await expect.poll(() => form.getByText('Required').count()).toBe(4);
    // The focus moves to a field that needs an answer, so the Enter below opens its choices
    // without a click.
    await expect.poll(() => focusedName(page)).toBe('Type');

    await page.keyboard.press('Enter');
    await page.getByRole('radio', { name: 'Time trial' }).click();
    await pressTopmost(page, 'Date');
    await page.keyboard.press('Enter');
    await form.getByLabel('Duration').fill('1:00');
    await form.getByLabel('Distance').fill('30');
    // This save fails and the next one succeeds with the same entries, so nothing is typed again
    // in between.
    await pressTopmost(page, 'Save');
    await form.getByText('The event was not saved.').waitFor();
    expect(await form.getByLabel('Name').inputValue()).toBe('Hill climb');
    await pressTopmost(page, 'Save');
    await form.getByText('Saved').waitFor();
  });
});

it('a long list keeps its place and its jump while rows come in above', async () => {
  const page = await browser.newPage();
  await page.emulateMedia({ reducedMotion: 'no-preference' });
  await page.goto(`${server.resolvedUrls!.local[0]}?section=Lists`);
  const list = page.getByTestId('longList');
  // Measures from the top of the list to the top of the row: 0 is flush, and -30 means scrolled 30
  // pixels past. A row that is not in the document gives null, and the poll goes on.
  const placeOf = (day: number) =>
    expect.poll(
      () =>
        list.evaluate((view, day) => {
          const row = view.querySelector(`[data-testid=day${day}]`);
          return row && row.getBoundingClientRect().top - view.getBoundingClientRect().top;
        }, day),
      { timeout: 60_000 },
    );
  const addEarlierDays = () => page.getByRole('button', { name: 'Add earlier days' }).click();
  await placeOf(0).toBe(0);

  await list.hover();
  await page.mouse.wheel(0, 30);
  await placeOf(0).toBe(-30);
  // Kept for the end, where the glide and the rows added above must not have counted as scrolling
  // by the rider.
  const riderScrolls = await page.getByTestId('riderScrolls').textContent();
  expect(riderScrolls).not.toContain(': 0');
  await addEarlierDays();
  await placeOf(0).toBe(-30);

  await page.getByRole('button', { name: 'Glide to day 300' }).click();
  // The rows come in right after the glide is started, and it must still end with day 300 at the
  // top.
  await addEarlierDays();
  await placeOf(300).toBe(0);
  expect(await page.getByTestId('riderScrolls').textContent()).toBe(riderScrolls);
  await page.close();
});

it('the Tab key leads through a long list and back the same way, whatever comes in meanwhile', async () => {
  const page = await browser.newPage();
  await page.goto(`${server.resolvedUrls!.local[0]}?section=Lists`);
  // The row must be in the document before the key is pressed, or the focus would have nowhere to
  // go. Afterwards the focus has to be on something inside that row.
  const press = async (key: string, day: number) => {
    const row = page.getByTestId(`day${day}`);
    await row.waitFor({ state: 'attached' });
    await page.keyboard.press(key);
    await row.locator(':focus').waitFor();
  };
  const skip = page.getByRole('button', { name: 'Skip List' });
  await page.getByTestId('day0').waitFor();
  await skip.focus();
  for (let day = 0; day <= 6; day++) await press('Tab', day);
  // A dispatched event, unlike a real click, leaves the focus on day 6, from where the way back
  // begins.
  await page.getByRole('button', { name: 'Add to day 3' }).dispatchEvent('click');
  for (let day = 5; day >= 0; day--) await press('Shift+Tab', day);
  // One more step from day 0 must leave the list at the button where the journey started.
  await page.keyboard.press('Shift+Tab');
  await skip.and(page.locator(':focus')).waitFor();
  await page.close();
});

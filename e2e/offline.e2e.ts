/*
 * Checks what still works without a network or with a failing web service, and how the copy of the
 * application on the device is made and replaced. Tests that rely on that copy allow service
 * workers and call `waitUntilKept` before they cut the network or change the files. Two tests
 * alter the served files, so they start an application of their own on a temporary copy of `PAGES`
 * and clear it up themselves. The others share one application, whose devices are put away after
 * each test.
 */
import { SHORT_WORKOUT, shortenWorkout } from '@testing/shortWorkout';
import { cp, mkdtemp, readdir, readFile, rename, rm, writeFile } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import type { Page } from 'playwright-core';
import { afterAll, afterEach, beforeAll, expect, it, onTestFinished } from 'vitest';
import { Application, comeBack, PAGES, reload, signIn, waitUntilKept } from './application';
import { openSection } from './controls';
import { loadWorkout, openLibrary } from './player';
import { rideToTheEnd, signInAndPair } from './shortRides';

let application: Application;
beforeAll(shortenWorkout);
beforeAll(async () => void (application = await Application.start()));
afterEach(() => application.putDevicesAway());
afterAll(() => application?.stop());

const connectionError = (page: Page) => page.getByText('Connection Error');

it('starts without a network once it was loaded, and tells when the network is back', async () => {
  const device = await application.newDevice('phone', { serviceWorkers: 'allow' });
  const page = await device.open();
  await signIn(page);
  // Without a finished copy on the device, the reload below would have nothing to load from.
  await waitUntilKept(page);

  await device.context.setOffline(true);
  await reload(page);
  await connectionError(page).waitFor();
  await page.getByRole('button', { name: 'Open menu' }).waitFor();
  await device.context.setOffline(false);
  await connectionError(page).waitFor({ state: 'hidden' });
});

it('lets a known rider train while the web service answers with errors only', async () => {
  const page = await (await application.newDevice('phone', { serviceWorkers: 'allow' })).open();
  await signIn(page);
  await openLibrary(page);
  await page.getByRole('searchbox').fill('Ridge Walk');
  // Seeing the workout's card proves that the library has arrived before the service begins to
  // fail.
  await page.getByTestId('workoutCardTitle').getByText('Ridge Walk', { exact: true }).waitFor();
  application.service.faults.set('*', { status: 500 });
  // The application is shared with the tests that follow, and they would run into the same errors.
  onTestFinished(() => application.service.faults.clear());
  await reload(page);
  await loadWorkout(page, 'Ridge Walk');
});

it('finds every screen in and after a ride that loses the network before the device has a copy of the application', async () => {
  // Reduces paths and addresses to the bare names of the screen files, so that both lists can be
  // compared: `assets/ride-screens-AbCd1234.js` becomes `ride-screens-AbCd1234.js`. The `$` drops
  // compressed copies such as `.js.br`, other files give nothing, and sorting makes the order of
  // loading irrelevant.
  const screensOf = (files: string[]) => files.flatMap((file) => /[\w-]+-screens-.{8}\.js$/.exec(file) ?? []).sort();
  const all = screensOf(await readdir(join(PAGES, 'assets')));
  const loaded: string[] = [];
  // The listener is attached before the page opens, or the first requests would be missing from
  // `loaded`.
  const page = await signInAndPair(application, 'phone', 'robin', (device) => {
    device.context.on('requestfinished', (request) => loaded.push(request.url()));
    return device.open();
  });
  await loadWorkout(page, SHORT_WORKOUT.name);
  // The lists must be equal, so a screen file that is fetched twice fails the test just as a
  // missing one does.
  await expect.poll(() => screensOf(loaded), { timeout: 120_000 }).toEqual(all);
  await page.context().setOffline(true);
  await rideToTheEnd(page);

  await page.getByTestId('workoutRecordCard').click();
  await page.getByTestId('rideDetails').waitFor();
  await page.keyboard.press('Escape');
  await page.getByTestId('rideDetails').waitFor({ state: 'detached' });
  await openSection(page, 'Account');
  await page.getByText('Robin Alder').waitFor();
});

it('opens at any path, with the web service and without it', async () => {
  const device = await application.newDevice('phone', { serviceWorkers: 'allow' });
  const page = await device.open('calendar/');
  await page.getByTestId('usernameInput').waitFor();
  await waitUntilKept(page);
  // This page exists by itself, and the service worker must not answer with the start page in its
  // place.
  await page.goto(`${device.address}no-website.html`);
  await page.getByRole('heading', { name: 'No website comes with this installation' }).waitFor();

  await device.context.setOffline(true);
  // No network is left, so the start page has to come from the device. The nested path matters
  // because relative addresses resolve against it: `assets/x.js` would become `a/assets/x.js`.
  await page.goto(`${device.address}a/b`);
  await page.getByTestId('usernameInput').waitFor();
});

it('tells of a network that drops while it is used, and takes the banner away when it is back', async () => {
  const device = await application.newDevice('tablet', { serviceWorkers: 'allow' });
  const page = await device.open();
  await signIn(page);
  await waitUntilKept(page);
  // This makes sure that the banner below is due to the lost network and was not there before.
  expect(await connectionError(page).count()).toBe(0);

  await device.context.setOffline(true);
  // Coming back to the application asks the web service for news.
  await comeBack(page);
  await connectionError(page).waitFor();
  await page.getByRole('button', { name: 'Learn More' }).click();
  await page.getByRole('button', { name: 'Got it!' }).click();
  await device.context.setOffline(false);
  await connectionError(page).waitFor({ state: 'hidden' });
});

it('is copied onto the device when the rider comes back, if that failed at the start', async () => {
  const pages = await mkdtemp(join(tmpdir(), 'velantor-pages-'));
  await cp(PAGES, pages, { recursive: true });
  const [icon, away] = [join(pages, 'icons/icon.svg'), join(pages, 'away')];
  // With a file missing the copy cannot be completed. A browser drops the registration of a
  // service worker whose first installation fails, which the poll below waits for.
  await rename(icon, away);
  const incomplete = await Application.start(pages);
  const page = await (await incomplete.newDevice('phone', { serviceWorkers: 'allow' })).open();
  await page.getByTestId('usernameInput').waitFor();
  const isTrying = () => page.evaluate(async () => !!(await navigator.serviceWorker.getRegistration()));
  await expect.poll(isTrying).toBe(false);

  await rename(away, icon);
  // The page is not reloaded, so coming back must be enough to start another attempt.
  await comeBack(page);
  await waitUntilKept(page);
  // The shared `afterEach` knows nothing of this application, so its devices are put away here,
  // before it stops.
  await incomplete.putDevicesAway();
  await incomplete.stop();
  await rm(pages, { recursive: true });
});

it('is a new version after a reload, and the open page keeps what it still needs of the old one', async () => {
  const pages = await mkdtemp(join(tmpdir(), 'velantor-pages-'));
  await cp(PAGES, pages, { recursive: true });
  // Replaces text in a served file and removes its compressed copies, which would still hold the
  // old text. The check at the end is there because `replace` changes nothing, and says nothing,
  // when the pattern does not match.
  const rewrite = async (name: string, from: RegExp, to: string) => {
    const text = await readFile(join(pages, name), 'utf8');
    await Promise.all(['.br', '.gz'].map((form) => rm(join(pages, name + form), { force: true })));
    await writeFile(join(pages, name), text.replace(from, to));
    expect(text).toMatch(from);
  };
  const updated = await Application.start(pages);
  const device = await updated.newDevice('phone', { serviceWorkers: 'allow' });
  const page = await device.open();
  await waitUntilKept(page);

  // A captive portal's login page must not be cached as a new version.
  const startPage = await readFile(join(pages, 'index.html'), 'utf8');
  // `[^]` matches line breaks too, so the whole page is replaced.
  await rewrite('index.html', /^[^]*$/, 'Welcome to our hotel');
  // A browser installs a new service worker only if its script differs, and the changed name makes
  // it differ.
  await rewrite('service-worker.js', /velantor-[0-9a-f]{12}/, 'velantor-111111111111');
  await page.evaluate(async () => {
    const { installing } = await (await navigator.serviceWorker.ready).update();
    // The loop ends when the installation has either succeeded or failed. The reload then has to
    // show the old page in both cases.
    while (installing?.state === 'installing') await new Promise((resolve) => setTimeout(resolve, 20));
  });
  await reload(page);
  expect(await page.title()).toMatch(/Velantor$/);

  // The hotel's text has no title to replace, so the real start page is put back first.
  await writeFile(join(pages, 'index.html'), startPage);
  await rewrite('index.html', /<title>.*<\/title>/, '<title>Velantor, the next version</title>');
  await rewrite('service-worker.js', /velantor-[0-9a-f]{12}/, 'velantor-000000000000');
  await page.evaluate(async () => {
    // The listener is in place before the event is sent, so that a quick change of the controller
    // is not missed.
    const replaced = new Promise((resolve) => navigator.serviceWorker.addEventListener('controllerchange', resolve));
    // Like an installed application, which is only ever resumed.
    document.dispatchEvent(new Event('visibilitychange'));
    await replaced;
  });
  // The names are read before the reload, while the open page may still need files of the old
  // version. Exactly two are expected, so the hotel's version must not have left a cache behind.
  const versions = await page.evaluate(() => caches.keys());
  await reload(page);

  expect(versions).toHaveLength(2);
  expect(await page.title()).toMatch(/Velantor, the next version$/);
  await updated.putDevicesAway();
  await updated.stop();
  await rm(pages, { recursive: true });
});

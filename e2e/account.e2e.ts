/*
 * Tests sign-in, sign-out and the storage of credentials against the real web service. The first
 * two journeys share one application, while a sign-in that the service never answers waits in the
 * background for the last test. The block in the middle has its own service and one browser
 * profile on disk, and its three tests build on each other: the first signs in and leaves data
 * behind, the second searches the closed profile, and the third opens it again and signs out.
 */
import { hashPassword } from '@service/accounts/password';
import { sampleRiders } from '@service/sample/sampleRiders';
import { type RunningService, startService } from '@service/startService';
import { mkdtemp, rm } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import type { Page } from 'playwright-core';
import { afterAll, beforeAll, describe, expect, it, vi } from 'vitest';
import {
  Application,
  comeBack,
  Device,
  enterCredentials,
  PAGES,
  passwordOf,
  signIn,
  waitUntilKept,
} from './application';
import { launchChromium } from './chromium';
import { encodingsOf, findInFiles } from './findInFiles';
import { textsOf } from './texts';

/**
 * The tests sign in as "robin" and read the stored member by this Id, so the first sample rider
 * must be the one with that username.
 */
const robin = sampleRiders[0]!.member;
const welcome = (page: Page) => page.getByTestId('onboardingSkip');
const errorSaying = (page: Page, text: string) => page.getByTestId('loginError').getByText(text);

let application: Application;
/**
 * The seconds until the application reported an unresponsive web service. The other journeys run while this is pending.
 */
let silence: Promise<number>;

// Starts the slow journey early, so that its half minute passes while the others run. The fault
// strikes once and is used up by this sign-in, which is why the request is awaited before the hook
// ends.
beforeAll(async () => {
  application = await Application.start();
  const page = await (await application.newDevice('phone')).open();
  application.service.faults.set('GET v4/members', { hangs: true, times: 1 });
  // Registered before the form is sent, or the request could slip by unseen.
  const asked = page.waitForRequest('**/v4/members');
  await enterCredentials(page, 'robin');
  await asked;
  const start = Date.now();
  const told = errorSaying(page, 'Velantor is not answering. Please try again in a moment.').waitFor({
    timeout: 60_000,
  });
  silence = told.then(() => (Date.now() - start) / 1000);
  // Keeps a failure from counting as an unhandled rejection while no test awaits it. The last test
  // still receives it, because `silence` itself stays rejected.
  silence.catch(() => undefined);
});
afterAll(() => application?.stop());

describe('a rider', () => {
  it('is told why a sign-in fails, and later why the session ended', async () => {
    const { accounts, faults } = application.service;
    accounts.add({ ...robin, Id: 6, Username: 'kim', Email: 'kim@velantor.example' }, hashPassword('first'));
    const device = await application.newDevice('phone');
    const page = await device.open();
    await enterCredentials(page, 'kim', 'wrong');
    await errorSaying(page, 'The username or password you entered is incorrect. Please try again.').waitFor();
    // Strikes a single request, so the next attempt with the same password meets only the missing
    // network.
    faults.set('GET v4/members', { status: 500, times: 1 });
    await enterCredentials(page, 'kim', 'first');
    await errorSaying(page, 'Unexpected Error').waitFor();
    await device.context.setOffline(true);
    await enterCredentials(page, 'kim', 'first');
    await errorSaying(page, 'Trouble connecting to Velantor. Check your network.').waitFor();
    await device.context.setOffline(false);
    // The message must go by itself once the network is back, before anything is sent again.
    await page.getByTestId('loginError').waitFor({ state: 'detached' });

    await enterCredentials(page, 'kim', 'first');
    await welcome(page).click();
    await page.getByRole('button', { name: 'Open menu' }).click();
    await page.getByText('Settings').click();
    // The password changes behind the back of the open session. The page notices when the rider
    // returns to the tab.
    expect(accounts.changePassword(6, 'first', 'second')).toBe(true);
    await comeBack(page);
    await errorSaying(page, 'You were logged out. Your username or password may have changed.').waitFor();
    await enterCredentials(page, 'kim', 'second');
    await page.getByRole('banner').waitFor();
    // Checked here because putDevicesAway is not called between these tests. It would also close
    // the page on which `silence` depends.
    expect(device.complaints).toEqual([]);
  });

  it('signs in by keyboard, with any characters, and finds nothing of the previous rider', async () => {
    const { accounts } = application.service;
    // Basic credentials use the colon as their separator, and btoa throws on characters beyond
    // Latin-1, such as the "ł" in the username below. Both must survive the way to the service.
    const password = 'Straße: 坂を上る 🚵';
    accounts.add(
      { ...robin, Id: 7, Username: 'jürgen:ł', Email: 'juergen@velantor.example', Locale: 'de' },
      hashPassword(password),
    );
    accounts.add({ ...robin, Id: 8, Username: 'zoë', Email: 'zoe@exämple.de' }, hashPassword(password));
    const device = await application.newDevice('tablet');
    const page = await device.open();
    // Only the first field is focused. Enter after the name has to lead to the password field, and
    // Enter after the password has to send the form.
    const typeCredentials = async (name: string) => {
      await page.getByTestId('usernameInput').focus();
      for (const text of [name, password]) {
        await page.keyboard.type(text);
        await page.keyboard.press('Enter');
      }
    };
    await typeCredentials('jürgen:ł');
    // The device is set to English, so the German button shows that the account's own language was
    // applied.
    await page.getByRole('button', { name: 'Weiter' }).waitFor();
    await welcome(page).click();
    await page.getByRole('button', { name: 'Menü öffnen' }).click();
    await page.getByText('Abmelden').click();

    // Signs in by e-mail address this time. The English button that follows shows that the
    // previous rider's German is gone.
    await typeCredentials('zoe@exämple.de');
    await page.getByRole('button', { name: 'Next' }).waitFor();
    expect(device.complaints).toEqual([]);
  });
});

describe('a browser that is closed and opened again', () => {
  let folder: string;
  let service: RunningService;
  let device: Device;
  /** Everything that the page sent, except the header that carries the credentials. */
  const sent: string[] = [];

  // Port 0 lets the system pick a free one. A restart passes the earlier port, since what a
  // browser stores belongs to an origin, and the port is part of it.
  const start = async (port = 0) => {
    service = await startService({ port, staticFolder: PAGES, dataFile: join(folder, 'service.sqlite') });
  };
  // Opens the same profile with a new Device. The listeners are attached before the page opens, so
  // its first requests are recorded too.
  const openAgain = async () => {
    device = new Device(await launchChromium(join(folder, 'profile')), service.address);
    device.context.on('console', (message) => sent.push(message.text()));
    device.context.on('request', (request) => sent.push(request.url(), request.postData() ?? ''));
    return device.open();
  };
  // Looks the member up anew at each call, because a restart replaces `service`.
  const stored = () => service.accounts.members.get(robin.Id);

  beforeAll(async () => {
    folder = await mkdtemp(join(tmpdir(), 'velantor-account-'));
    await start();
  });
  // The browser closes before the folder is deleted, as its profile lies inside.
  afterAll(async () => {
    await device?.context.close();
    await service?.stop();
    await rm(folder, { recursive: true, force: true });
  });

  it('goes on without the web service, and merges the changes of two devices when it is back', async () => {
    // A setting that neither device touches. It must survive the merge of the two changes below.
    service.accounts.members.set(robin.Id, { ...robin, IsWorkoutTextHidden: true });
    const before = await openAgain();
    await enterCredentials(before, 'robin');
    await welcome(before).waitFor();
    // Without the cached application, the start without a service further down would show nothing.
    await waitUntilKept(before);
    await device.context.close();

    const other = await application.newDevice('tablet');
    // Borrows the context of the application's tablet, but opens the address of this block's
    // service.
    const elsewhere = await new Device(other.context, service.address).open();
    await signIn(elsewhere);
    await changeLanguage(elsewhere, 'de');
    await vi.waitFor(() => expect(stored()).toMatchObject({ Locale: 'de' }), 60_000);
    await elsewhere.close();

    // Read before the stop, for the restart on the same address.
    const { port } = service;
    await service.stop();
    const page = await openAgain();
    await page.getByText('Connection Error').waitFor();
    await welcome(page).click();
    await page.getByRole('button', { name: 'Open menu' }).click();
    await page.getByRole('navigation').getByText('Settings').click();
    // The switch is on and this turns it off, which is stored the other way round, as
    // IsSoundMuted: true.
    await page.getByRole('switch', { name: 'Interval Sounds', checked: true }).click();
    await page.goBack();

    await start(port);
    const german = await textsOf('de');
    // The German label shows that the other device's change has reached this page.
    await page.getByRole('button', { name: german['Open menu']! }).waitFor();
    await page.getByText(german['Connection Error']!).waitFor({ state: 'detached' });
    const joined = { Locale: 'de', IsSoundMuted: true, IsWorkoutTextHidden: true };
    await vi.waitFor(() => expect(stored()).toMatchObject(joined), 60_000);
  });

  it('holds no password in readable form, and has sent none', async () => {
    await device.context.close();
    const profile = join(folder, 'profile');
    const password = passwordOf('robin');
    // A cross-check: this log text must be found, or finding no password would prove nothing about
    // the files.
    expect(await findInFiles(profile, '(1001) logged in')).not.toEqual([]);
    expect(await findInFiles(profile, password)).toEqual([]);

    const isIn = (text: string) => encodingsOf(password).some((form) => Buffer.from(text).includes(form));
    // The same cross-check for the requests: the password has to be recognised inside a Base64
    // header before its absence from `sent` means anything.
    expect(isIn(`Basic ${btoa(`robin:${password}`)}`)).toBe(true);
    expect(sent.join()).toContain('/api/v4/members');
    expect(sent.filter(isIn)).toEqual([]);
  });

  // Relies on the first test, whose rider is still signed in and now has German as the language.
  // No credentials are entered, so the banner shows that the stored session was used.
  it('keeps not even the encrypted password of a rider who has signed out', async () => {
    const page = await openAgain();
    await page.getByRole('banner').waitFor();
    const encrypted = Buffer.from(await page.evaluate(readEncryptedPassword));
    const profile = join(folder, 'profile');
    // The browser may just be rewriting its files.
    await vi.waitFor(async () => expect(await findInFiles(profile, encrypted)).not.toEqual([]), 10_000);
    await page.getByRole('button', { name: 'Menü öffnen' }).click();
    await page.getByText('Abmelden').click();
    // Polls, since the browser may take a while to drop deleted data from its files.
    await vi.waitFor(async () => expect(await findInFiles(profile, encrypted)).toEqual([]), 60_000);
  });
});

it('tells after half a minute that a sign-in is not answered', async () => {
  // Slightly under 30, because the clock starts when the test sees the request, a little after the
  // application sent it.
  expect(await silence).toBeGreaterThan(29);
  expect(await silence).toBeLessThan(40);
});

/** Runs in the page. */
async function readEncryptedPassword(): Promise<number[]> {
  // Defined inside because only the source of the outer function reaches the page.
  const resultOf = <T>(request: IDBRequest<T>) =>
    new Promise<T>((resolve) => (request.onsuccess = () => resolve(request.result)));
  const bucket = await navigator.storageBuckets!.open('velantor-secrets');
  const database = await resultOf(bucket.indexedDB.open('velantor-secrets'));
  const { content } = await resultOf(database.transaction('secrets').objectStore('secrets').get('password'));
  database.close();
  // Plain numbers survive the way back from the page, and the caller turns them into a Buffer
  // again.
  return [...new Uint8Array(content)];
}

/** Changes the browser's language. The emulation raises no event for that, so this dispatches one. */
async function changeLanguage(page: Page, acceptLanguage: string): Promise<void> {
  const browserTools = await page.context().newCDPSession(page);
  const userAgent = await page.evaluate(() => navigator.userAgent);
  // The command requires a user agent, so the present one is passed back unchanged.
  await browserTools.send('Emulation.setUserAgentOverride', { userAgent, acceptLanguage });
  await page.evaluate(() => dispatchEvent(new Event('languagechange')));
}

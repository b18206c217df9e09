/*
 * Checks the application's start, from the first installation to the login, and the ways in which
 * it can be disturbed. Init scripts, routes and quotas are put in place before the page opens,
 * because the start begins with the navigation. The tests then wait for the text that the rider
 * sees and, where the cause can be removed, remove it and try again. Other results come from
 * recorded status texts or from copies of the device's files and database. Faults made on purpose
 * leave complaints on the device, which the tests that expect them empty at their end.
 */
import { allMigrations } from '@app/data/migrations/runMigrations';
import { openMemoryDatabase } from '@platform/sqlite/openMemoryDatabase';
import { readFile } from 'node:fs/promises';
import type { Page } from 'playwright-core';
import { afterAll, afterEach, beforeAll, describe, expect, it } from 'vitest';
import { Application, type Device, PAGES } from './application';
import { copyDatabase, copyFiles } from './deviceData';

let application: Application;
beforeAll(async () => void (application = await Application.start()));
afterEach(() => application.putDevicesAway());
afterAll(() => application?.stop());

const login = (page: Page) => page.getByTestId('usernameInput');
const tryAgain = (page: Page) => page.getByRole('button', { name: 'Try Again' });

/** Every text that the page shows while it starts. */
async function recordTexts({ context }: Device): Promise<(page: Page) => Promise<string[]>> {
  // An init script runs in each new document before the page's own scripts, so no early text is
  // missed. It also means that the list begins empty again after a reload.
  await context.addInitScript(() => {
    const texts: string[] = [];
    Object.assign(window, { shownTexts: texts });
    const note = () => {
      // The observer reports many changes that leave the status as it was, so empty texts and
      // direct repeats are skipped. A text that returns after another one is noted again.
      const text = document.querySelector('[role="status"]')?.textContent ?? '';
      if (text && text !== texts.at(-1)) texts.push(text);
    };
    // The document itself is observed because the status element does not exist yet when this
    // runs.
    new MutationObserver(note).observe(document, { subtree: true, childList: true, characterData: true });
  });
  return (page) => page.evaluate(() => (window as unknown as { shownTexts: string[] }).shownTexts);
}

/** What an installation leaves on the device. */
async function installedState(page: Page) {
  const files = await copyFiles(page);
  const database = await copyDatabase(page);
  // One row holds both counts, so its columns can be spread into the result beside the folders and
  // the number of workout files.
  const counts = await database.execute(
    'SELECT count(*) AS workouts, (SELECT count(*) FROM Migration) AS migrations FROM Workout',
  );
  return {
    ...counts.rows.item(0),
    folders: await files.getFiles(''),
    files: (await files.getFiles('Workouts')).length,
  };
}

/** Packages a changed database with the application. */
async function startFrom({ context }: Device, change: string): Promise<void> {
  // The database is read from the built pages, changed in memory and exported, so the file on disk
  // stays as it is for other tests. Only this device's context gets the changed copy, and only if
  // the route is set before its page opens.
  const database = await openMemoryDatabase(new Uint8Array(await readFile(`${PAGES}/www/container.sqlite`)));
  await database.execute(change);
  const body = Buffer.from(await database.export());
  await context.route('**/www/container.sqlite', (route) => route.fulfill({ body }));
}

describe('the first start', () => {
  it('installs the application, tells how far it is, and arrives at the login', async () => {
    const device = await application.newDevice('phone', { serviceWorkers: 'allow' });
    const textsOf = await recordTexts(device);
    const page = await device.open();
    await login(page).waitFor();
    const shares = (await textsOf(page))
      .map((text) => /^Finishing Install (\d+)%$/.exec(text)?.[1])
      .filter((share) => share !== undefined);
    expect(shares.length).toBeGreaterThan(4);
    // The shares are strings, so they are compared as numbers; sorted as text, "100" would come
    // before "20".
    expect(shares).toEqual(shares.toSorted((a, b) => Number(a) - Number(b)));

    await page.reload();
    await login(page).waitFor();
    // The list was begun anew by the reload, so it holds the second start alone, which must not
    // install again.
    expect((await textsOf(page)).join()).not.toContain('Install');
  });

  it('ends in the same state when it was ended at any moment and started again', async () => {
    const untouched = await (await application.newDevice('phone', { serviceWorkers: 'allow' })).open();
    await login(untouched).waitFor();
    const expected = await installedState(untouched);

    const device = await application.newDevice('phone', { serviceWorkers: 'allow' });
    // The pages share one device, so each start finds what the one before left behind. The growing
    // pauses, from 100 to 700 milliseconds, end the start at different points.
    for (const pause of [100, 300, 500, 700]) {
      const page = await device.open();
      await page.waitForTimeout(pause);
      await page.close();
    }
    const page = await device.open();
    await login(page).waitFor();
    expect(await installedState(page)).toEqual(expected);
    // Two installations that both stored nothing would be equal too, so the number of files is
    // checked as well.
    expect(expected.files).toBeGreaterThan(100);
  });

  it('runs the migrations that are left, and tells of them', async () => {
    const device = await application.newDevice('phone');
    const textsOf = await recordTexts(device);
    // A migration without its row in this table counts as still to be run, so deleting the row is
    // enough to bring it back.
    await startFrom(device, "DELETE FROM Migration WHERE name = 'PlanTable_migration'");
    const page = await device.open();
    await login(page).waitFor();
    const texts = await textsOf(page);
    // Texts from the installation come first and are cut away. If "Migrating data" never appeared,
    // indexOf gives -1, the slice keeps one text at most, and the comparison fails.
    expect(texts.slice(texts.indexOf('Migrating data'))).toEqual([
      'Migrating data',
      'Altering Table',
      'Getting old data',
      expect.any(String),
    ]);
    // The count is complete again only if the repeated migration has also been recorded.
    expect(await installedState(page)).toMatchObject({ migrations: allMigrations().length });
  });
});

describe('a screen whose code does not arrive', () => {
  it.each(['Try Again', 'Reload'])('says so in its place, and is loaded after "%s"', async (name) => {
    const device = await application.newDevice('phone');
    await device.context.route('**/assets/LoginView-*.js', (route) => route.abort());
    const page = await device.open();
    await page.getByText('It could not be loaded. Check your network, then try again.').waitFor();
    // The route has to go before the click, or the second attempt would be stopped like the first.
    await device.context.unrouteAll();
    await page.getByRole('button', { name }).click();
    await login(page).waitFor();
    device.complaints.splice(0);
  });
});

describe('a start that fails', () => {
  it('says what to do at an address that is not secure', async () => {
    const device = await application.newDevice('phone');
    // Plain http with an ordinary host name is no secure context for the browser. The host need
    // not exist, because the route answers each request with the same path from the device's real
    // address.
    await device.context.route('http://bike.example/**', async (route) => {
      const url = route.request().url().replace('http://bike.example/', device.address);
      await route.fulfill({ response: await device.context.request.get(url) });
    });
    const page = await device.context.newPage();
    await page.goto('http://bike.example/');
    await page.getByText('Velantor needs a secure address').waitFor();
    // Chromium says that it ignores a header there.
    device.complaints.splice(0);
  });

  // Each row holds the end of the test's name, a function that breaks one browser feature, and a
  // part of the advice expected for it. The functions are sent to the page as source text, so they
  // must not use variables of this file.
  it.each<[string, () => void, string]>([
    [
      'may not save data',
      () => (LockManager.prototype.request = () => Promise.reject(new DOMException('denied', 'SecurityError'))),
      'allow "On-device site data"',
    ],
    [
      'gives no files, as in a private window',
      () => {
        StorageManager.prototype.getDirectory = () => Promise.reject(new DOMException('denied', 'SecurityError'));
        // An ordinary function is needed here, because "this" has to be the worker whose message
        // is replaced by an error event.
        Worker.prototype.postMessage = function () {
          this.dispatchEvent(new ErrorEvent('error'));
        };
      },
      'Open Velantor in a normal window',
    ],
    ['blocks WebAssembly', () => Reflect.deleteProperty(globalThis, 'WebAssembly'), 'allow "JavaScript optimization"'],
    [
      'does not answer',
      () => (IDBFactory.prototype.open = () => new EventTarget() as IDBOpenDBRequest),
      'Restart the browser',
    ],
    [
      'does not say whether another tab has the data',
      () => (LockManager.prototype.request = () => new Promise(() => {})),
      'Restart the browser',
    ],
  ])('names the remedy where the browser %s', async (_, break_, remedy) => {
    const device = await application.newDevice('phone');
    await device.context.addInitScript(break_);
    const page = await device.open();
    await page.getByText(remedy).waitFor();
    await tryAgain(page).waitFor();
    device.complaints.splice(0);
  });

  it('names the remedy where the browser never gives its files', async () => {
    const device = await application.newDevice('phone');
    // Init scripts do not run in workers. The same line is therefore used twice: as an init script
    // for the page, and in front of the storage worker's own code.
    const silence = 'StorageManager.prototype.getDirectory = () => new Promise(() => {});\n';
    await device.context.addInitScript(silence);
    await device.context.route('**/assets/storage.worker-*.js', async (route) => {
      const response = await route.fetch();
      // Passing the response on keeps its status and headers, while the body is replaced by the
      // changed script.
      await route.fulfill({ response, body: silence + (await response.text()) });
    });
    const page = await device.open();
    await page.getByText('Restart the browser').waitFor();
    device.complaints.splice(0);
  });

  it('says that a migration failed, tries it again, and goes on without it', async () => {
    const device = await application.newDevice('phone');
    // Deleting the row makes the migration run again, and the trigger refuses the new row that
    // would record it. The trigger stays in the database, so a second attempt fails in the same
    // way and only "Continue" leads on.
    await startFrom(
      device,
      `DELETE FROM Migration WHERE name = 'PlanTable_migration';
       CREATE TRIGGER refuse BEFORE INSERT ON Migration WHEN new.name = 'PlanTable_migration'
       BEGIN SELECT RAISE (ABORT, 'refused'); END`,
    );
    const page = await device.open();
    await page.getByText('Your data could not be updated to this version. Nothing was lost.').waitFor();
    await tryAgain(page).click();
    await page.getByText('Your data could not be updated to this version. Nothing was lost.').waitFor();
    await page.getByRole('button', { name: 'Continue' }).click();
    await login(page).waitFor();
  });

  it.each(['container.sqlite', 'Workouts.zip'])('installs no %s that was cut off on the way', async (name) => {
    const device = await application.newDevice('phone');
    // Just the first 81,920 bytes are served, with an ordinary successful status, so the request
    // itself does not look like a failure.
    const content = await readFile(`${PAGES}/www/${name}`);
    // The database engine would accept a file that ends after a whole page.
    await device.context.route(`**/www/${name}`, (route) => route.fulfill({ body: content.subarray(0, 8192 * 10) }));
    const page = await device.open();
    await page.getByText('The first start needs an internet connection. Check your network, then try again.').waitFor();
    await device.context.unrouteAll();
    await tryAgain(page).click();
    await login(page).waitFor();
    device.complaints.splice(0);
  });

  // The two quotas let the start run out of space after different amounts of data.
  it.each([100_000, 1_500_000])(
    'says that the disk is full at %i bytes, and starts once there is room',
    async (quotaSize) => {
      const device = await application.newDevice('phone');
      const page = await device.context.newPage();
      const browserTools = await device.context.newCDPSession(page);
      const origin = new URL(device.address).origin;
      // The limit is set while the page is still blank, so it already holds for the first byte
      // that the application stores.
      await browserTools.send('Storage.overrideQuotaForOrigin', { origin, quotaSize });
      await page.goto(device.address);
      await page.getByText('There is no space left on this device. Free some space, then try again.').waitFor();
      await tryAgain(page).click();
      await page.getByText('There is no space left on this device.').waitFor();
      // Without a quotaSize the override ends, and the origin has its normal space again.
      await browserTools.send('Storage.overrideQuotaForOrigin', { origin });
      await tryAgain(page).click();
      await login(page).waitFor();
      // The full disk also made logging fail, so those complaints are expected.
      device.complaints.splice(0);
    },
  );
});

/*
 * Runs the app's storage in Chromium, on a small page that a Vite server delivers and that offers
 * the parts under test as `window.kit`. The work happens inside `page.evaluate`, which can only
 * hand plain data back, so whatever a later step needs again is kept on `window`. Pages are closed
 * after each test, but the browser context and its stored files are shared. That is why tests
 * clear the table or look only for their own rows. Reloads, second tabs, quotas and cleared data
 * stand in for what happens to a rider's browser.
 */
import { mkdtemp, rm } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { fileURLToPath } from 'node:url';
import type { BrowserContext, Page } from 'playwright-core';
import { createServer, type ViteDevServer } from 'vite';
import { afterAll, afterEach, beforeAll, expect, it } from 'vitest';
import { launchChromium } from './chromium';

/**
 * Paths are resolved from this module, so the directory the tests are started in does not matter.
 */
const here = (path: string) => fileURLToPath(new URL(path, import.meta.url));

let cache: string;
let server: ViteDevServer;
let browser: BrowserContext;

beforeAll(async () => {
  // Vite gets a cache directory of its own, which is removed at the end.
  cache = await mkdtemp(join(tmpdir(), 'velantor-vite-'));
  // No configuration file is read, so the aliases have to be given here. They lead out of the
  // root, which `fs.allow` permits. Port 0 takes any free port, and `openPage` learns the address
  // from `resolvedUrls`. Without discovery and hot replacement, Vite has less reason to reload a
  // page in the middle of a test.
  server = await createServer({
    configFile: false,
    root: here('./storage'),
    cacheDir: cache,
    logLevel: 'error',
    resolve: { alias: { '@app': here('../app'), '@platform': here('../platform') } },
    optimizeDeps: { noDiscovery: true },
    server: { host: '127.0.0.1', port: 0, hmr: false, fs: { allow: [here('..')] } },
  });
  await server.listen();
  browser = await launchChromium();
});

afterAll(async () => {
  // The page's server goes after the browser that uses it, and the cache after the server. The
  // `?.` covers a start that failed halfway.
  await browser?.close();
  await server?.close();
  await rm(cache, { recursive: true, force: true });
});

afterEach(async () => {
  // A page left open could keep the files or the lock from the next test.
  await Promise.all(browser.pages().map((page) => page.close()));
});

async function openPage(): Promise<Page> {
  const page = await browser.newPage();
  await page.goto(server.resolvedUrls!.local[0]!);
  return page;
}

/** Simulates a change to another tab. The test runner keeps every page visible. */
async function leave(page: Page): Promise<void> {
  await page.evaluate(() => {
    // The property on the document itself hides the inherited one. It has to be set before the
    // event, because listeners read it when they are called.
    Object.defineProperty(document, 'visibilityState', { value: 'hidden' });
    document.dispatchEvent(new Event('visibilitychange'));
  });
}

it('keeps what was reported as written, and nothing half, when the page reloads in the middle of it', async () => {
  const page = await openPage();
  // The count lives in the test's process, so it outlasts the reload.
  let linesDone = 0;
  await page.exposeFunction('reportLine', (count: number) => void (linesDone = count));
  const halfway = new Promise<void>((resolve) => void page.exposeFunction('reportHalfway', resolve));

  await page.evaluate(async () => {
    const { db, files } = await window.kit.open();
    await files.write('ride.txt', '');
    // Less memory than a batch needs, so that unfinished work is on the disk when the page goes.
    await db.executeSql('PRAGMA cache_size = -200');
    const insertBatch = (batch: number, then: () => unknown) =>
      db.transaction(async (transaction) => {
        // 500 rows of 2000 characters are about 1 MB, and a negative cache size counts in KiB, so
        // only 200 KiB fit. SQLite must write pages out before the commit.
        const rows = Array.from({ length: 500 }, () => [batch, 'x'.repeat(2000)]);
        await Promise.all(
          rows.map((row) => transaction.executeStatement('INSERT INTO Ride (batch, name) VALUES (?, ?)', row)),
        );
        // It runs after the inserts but before the commit, so a promise that never settles keeps
        // the transaction open.
        await then();
      });
    await insertBatch(1, () => undefined);
    // The second batch is not awaited, as it never ends. `halfway` tells the test when to reload
    // instead.
    void insertBatch(2, async () => {
      // The first 50 lines are awaited and reported one by one. The other 4950 are only asked for,
      // so the reload meets them at an unknown point.
      for (let line = 0; line < 50; line++)
        await files.append('ride.txt', `line ${line}\n`).then(() => window.reportLine(line + 1));
      for (let line = 50; line < 5000; line++) void files.append('ride.txt', `line ${line}\n`);
      void window.reportHalfway();
      await new Promise(() => undefined);
    });
  });
  await halfway;
  await page.reload();

  const found = await page.evaluate(async () => {
    const { db, files } = await window.kit.open();
    const check = await db.readStatement('PRAGMA integrity_check');
    const batches = await db.readStatement('SELECT batch, count(*) AS rows FROM Ride GROUP BY batch');
    return { check: check.item(0), batches: [...batches], text: await files.read('ride.txt') };
  });
  expect(found.check).toEqual({ integrity_check: 'ok' });
  // The first batch was committed and has to be complete, while nothing of the second may show.
  expect(found.batches).toEqual([{ batch: 1, rows: 500 }]);
  const lines = found.text.split('\n').slice(0, -1);
  expect(linesDone).toBe(50);
  // More lines than the reported 50 may have reached the disk. Those found must run from 0 without
  // a gap.
  expect(lines.length).toBeGreaterThanOrEqual(linesDone);
  expect(lines).toEqual(lines.map((_, line) => `line ${line}`));
});

it('starts a new database with the seed, and never an old one', async () => {
  const page = await openPage();
  const names = await page.evaluate(async () => {
    const { storage, db } = await window.kit.open();
    await db.executeSql("DELETE FROM Ride; INSERT INTO Ride (name) VALUES ('seeded');");
    const source = await storage.openDatabase('/databases/test.sqlite');
    // The second argument supplies the content for a database that does not exist yet.
    const copy = await storage.openDatabase('/databases/copy.sqlite', () => source.export());
    await copy.execute("INSERT INTO Ride (name) VALUES ('written')");
    await copy.close();
    // The seed is offered again, and the source still holds only `seeded`. Had it been used,
    // `written` would be gone.
    const again = await storage.openDatabase('/databases/copy.sqlite', () => source.export());
    const { rows } = await again.execute('SELECT group_concat(name) AS names FROM Ride');
    return rows.item(0);
  });
  expect(names).toEqual({ names: 'seeded,written' });
});

it('says that the disk is full, and goes on once there is room', async () => {
  const page = await openPage();
  const browserTools = await browser.newCDPSession(page);
  const origin = new URL(page.url()).origin;
  // The `void` keeps the opened storage from being sent back to the test as a result.
  await page.evaluate(async () => void (window.opened = await window.kit.open()));
  const write = () =>
    page.evaluate(async () => {
      const { db, files } = window.opened;
      const large = 'x'.repeat(3_000_000);
      // There are three outcomes: `done`, true for a full disk, and false for any other failure,
      // which would fail the test.
      const outcome = (work: Promise<unknown>) =>
        work.then(
          () => 'done',
          (failure) => window.kit.isDiskFull(failure),
        );
      // All three are started together, so the small file also shows that a failure does not block
      // the work beside it.
      return Promise.all([
        outcome(
          db.transaction((transaction) => transaction.executeStatement('INSERT INTO Ride (name) VALUES (?)', [large])),
        ),
        outcome(files.write('large.txt', large)),
        outcome(files.write('small.txt', 'small')),
      ]);
    });
  // A quota of 1 MB is too little for either text of 3,000,000 characters, but leaves room for the
  // small file.
  await browserTools.send('Storage.overrideQuotaForOrigin', { origin, quotaSize: 1_000_000 });
  expect(await write()).toEqual([true, true, 'done']);
  // Without a size, the override is lifted and the usual quota applies again.
  await browserTools.send('Storage.overrideQuotaForOrigin', { origin });
  expect(await write()).toEqual(['done', 'done', 'done']);
});

it('gives the data to one tab, and to another that takes over', async () => {
  const first = await openPage();
  const hold = (page: Page) =>
    page.evaluate(async () => {
      // The callback runs when another tab takes the lock. It closes the storage first and sets
      // `lost` afterwards, so `lost` means that the files are free.
      window.lock = new window.kit.TabLock(
        'test',
        () => void window.opened.storage.close().then(() => (window.lost = true)),
      );
      return window.lock.acquire();
    });
  expect(await hold(first)).toBe(true);
  await first.evaluate(async () => {
    window.opened = await window.kit.open();
    await window.opened.files.write('owner.txt', 'first');
  });

  const second = await openPage();
  // Asking for a lock that is held answers false and leaves the holder undisturbed.
  expect(await hold(second)).toBe(false);
  const owner = await second.evaluate(async () => {
    // The storage is opened only after the takeover, when the first tab has had to give it up.
    await window.lock.takeOver();
    window.opened = await window.kit.open();
    return window.opened.files.read('owner.txt');
  });
  expect(owner).toBe('first');
  // The write below must fail because the storage is closed, so the test first waits until that
  // has happened.
  await first.waitForFunction(() => window.lost);
  const refused = first.evaluate(() => window.opened.files.write('owner.txt', 'first again'));
  await expect(refused).rejects.toThrow('closed');

  await second.reload();
  // The reload ended the second page's hold. It gets the lock anew, so the first tab has not taken
  // it back in the meantime.
  expect(await hold(second)).toBe(true);
});

it('lets another tab have the files while the page is frozen, and goes on with them afterwards', async () => {
  const first = await openPage();
  await first.evaluate(async () => {
    const { storage, files } = (window.opened = await window.kit.open());
    await files.write('ride.txt', 'first, ');
    storage.suspend();
  });
  const second = await openPage();
  await second.evaluate(async () => {
    const { storage, db } = await window.kit.open();
    await db.executeSql("INSERT INTO Ride (name) VALUES ('second')");
    // The second page gives the files back, as the first one is about to resume with them.
    await storage.close();
  });
  const found = await first.evaluate(async () => {
    const { storage, db, files } = window.opened;
    // Neither the resuming nor the append is awaited. The reads after them must still see the
    // other tab's row and the appended text, so calls made meanwhile have to wait their turn.
    void storage.resume(Promise.resolve());
    void files.append('ride.txt', 'first again');
    const rides = await db.readStatement('SELECT name FROM Ride ORDER BY id DESC LIMIT 1');
    return [rides.item(0), await files.read('ride.txt')];
  });
  expect(found).toEqual([{ name: 'second' }, 'first, first again']);
});

it('keeps the files of a frozen page while something is being written', async () => {
  const page = await openPage();
  const names = await page.evaluate(async () => {
    const { storage, db, files } = await window.kit.open();
    const writing = files.write('ride.txt', 'x'.repeat(10_000_000));
    // An empty timeout lets the write of 10 MB get under way before the page is suspended.
    await new Promise((resolve) => setTimeout(resolve));
    storage.suspend();
    await writing;
    await db.transaction(async (transaction) => {
      await transaction.executeStatement("INSERT INTO Ride (name) VALUES ('half')");
      // This time the suspension falls between two statements of one transaction, and the second
      // must still find its database.
      storage.suspend();
      await transaction.executeStatement("INSERT INTO Ride (name) VALUES ('whole')");
    });
    // Rows of earlier tests may still be in the table, so only the two names are read.
    const rides = await db.readStatement(
      "SELECT group_concat(name) AS names FROM Ride WHERE name IN ('half', 'whole')",
    );
    return rides.item(0);
  });
  expect(names).toEqual({ names: 'half,whole' });
});

// Two occasions must lead to the discovery that files are missing: time passing and the page being
// hidden. Both run the same test.
it.each<[when: string, pass: (page: Page) => Promise<void>]>([
  ['after some minutes', (page) => page.clock.runFor('05:00')],
  ['when the rider leaves', leave],
])('saves everything in new files when the browser has deleted the old ones, %s', async (_, pass) => {
  const page = await browser.newPage();
  // The clock is replaced before the page loads, so that the page's timers obey it. `runFor` then
  // passes five minutes without waiting for them.
  await page.clock.install();
  await page.goto(server.resolvedUrls!.local[0]!);
  await page.evaluate(async () => {
    const { storage, db, files } = (window.opened = await window.kit.open());
    // The callback tells when new files have taken the place of the deleted ones.
    storage.watchFiles(() => (window.replaced = true));
    await db.executeSql("DELETE FROM Ride; INSERT INTO Ride (name) VALUES ('before, ')");
    await files.write('ride.txt', 'before, ');
  });
  const browserTools = await browser.newCDPSession(page);
  const origin = new URL(page.url()).origin;
  // The data is cleared while the page still has its storage open, which it goes on using.
  await browserTools.send('Storage.clearDataForOrigin', { origin, storageTypes: 'all' });
  const write = (name: string) =>
    page.evaluate(async (name) => {
      const { db, files } = window.opened;
      await Promise.all([db.executeSql(`INSERT INTO Ride (name) VALUES ('${name}')`), files.append('ride.txt', name)]);
    }, name);
  // This is written after the deletion and before the replacement, so the new files must include
  // it as well as what came before.
  await write('deleted, ');
  await pass(page);
  await page.waitForFunction(() => window.replaced);
  await write('after');

  // The reload drops all that the page holds in memory, so what is read next comes from the new
  // files.
  await page.reload();
  const found = await page.evaluate(async () => {
    const { db, files } = await window.kit.open();
    const rides = await db.readStatement("SELECT group_concat(name, '') AS names FROM Ride");
    return [rides.item(0), await files.read('ride.txt')];
  });
  expect(found).toEqual([{ names: 'before, deleted, after' }, 'before, deleted, after']);
});

it('replaces deleted files also after a full disk has prevented it, and in the middle of a transaction', async () => {
  const page = await openPage();
  await page.evaluate(async () => {
    const { db } = (window.opened = await window.kit.open());
    await db.executeSql("DELETE FROM Ride; INSERT INTO Ride (name) VALUES ('before, ')");
  });
  const browserTools = await browser.newCDPSession(page);
  const origin = new URL(page.url()).origin;
  await browserTools.send('Storage.clearDataForOrigin', { origin, storageTypes: 'all' });
  await browserTools.send('Storage.overrideQuotaForOrigin', { origin, quotaSize: 1_000_000 });
  // The lookup has to fail here. Had it succeeded, the result would not be true.
  const isFull = await page.evaluate(() => window.opened.storage.lookUpFiles().catch(window.kit.isDiskFull));
  expect(isFull).toBe(true);
  await browserTools.send('Storage.overrideQuotaForOrigin', { origin });
  await page.evaluate(async () => {
    const { storage, db } = window.opened;
    let lookingUp = Promise.resolve();
    await db.transaction(async (transaction) => {
      await transaction.executeStatement("INSERT INTO Ride (name) VALUES ('half, ')");
      // The lookup starts between two inserts and is awaited only after the transaction, so that
      // neither has to wait for the other inside it.
      lookingUp = storage.lookUpFiles();
      // The worker waits for less than that.
      await new Promise((resolve) => setTimeout(resolve, 300));
      await transaction.executeStatement("INSERT INTO Ride (name) VALUES ('whole')");
    });
    await lookingUp;
  });

  await page.reload();
  const names = await page.evaluate(async () => {
    const { db } = await window.kit.open();
    return (await db.readStatement("SELECT group_concat(name, '') AS names FROM Ride")).item(0);
  });
  // `before` was saved before the deletion, and the other two come from the transaction that the
  // lookup cut into. All three must be in the new files.
  expect(names).toEqual({ names: 'before, half, whole' });
});

it('leaves alone what another tab has saved since a full disk prevented the replacement of deleted files', async () => {
  const first = await openPage();
  await first.evaluate(async () => void (window.opened = await window.kit.open()));
  const browserTools = await browser.newCDPSession(first);
  const origin = new URL(first.url()).origin;
  await browserTools.send('Storage.clearDataForOrigin', { origin, storageTypes: 'all' });
  await browserTools.send('Storage.overrideQuotaForOrigin', { origin, quotaSize: 10_000 });
  const isFull = await first.evaluate(() => window.opened.storage.lookUpFiles().catch(window.kit.isDiskFull));
  expect(isFull).toBe(true);
  await browserTools.send('Storage.overrideQuotaForOrigin', { origin });
  const second = await openPage();
  await second.evaluate(async () => {
    const { storage, files } = await window.kit.open();
    await files.write('ride.txt', 'second');
    // The second tab closes its storage, so it is not in the way when the first looks again.
    await storage.close();
  });
  // The first tab still has a replacement outstanding from its failed attempt. By now there are
  // newer files, and it must not write its own state over them.
  await first.evaluate(() => window.opened.storage.lookUpFiles());
  expect(await second.evaluate(async () => (await window.kit.open()).files.read('ride.txt'))).toBe('second');
});

it('keeps time in a worker', async () => {
  const page = await openPage();
  const calls = await page.evaluate(async () => {
    const timers = new window.kit.WorkerTimers();
    const heard: string[] = [];
    // In the 200 milliseconds until `end` there is time for about ten ticks of 20. Asking for more
    // than three leaves room for a slow machine.
    const ticking = timers.setInterval('tick', 0, 20, () => heard.push('tick'));
    // Disposed of at once, this timer must never be heard, although its 10 milliseconds pass long
    // before the end.
    timers.setTimeout('never', 10, () => heard.push('never')).dispose();
    await new Promise<void>((resolve) => timers.setTimeout('end', 200, resolve));
    ticking.dispose();
    const before = heard.length;
    // After `dispose`, another 100 milliseconds would be enough for about five ticks, and none may
    // come.
    await new Promise((resolve) => setTimeout(resolve, 100));
    // The set reduces the ticks to one entry, so a single `never` among them would show.
    return { heard: [...new Set(heard)], ticks: before, later: heard.length - before };
  });
  expect(calls).toMatchObject({ heard: ['tick'], later: 0 });
  expect(calls.ticks).toBeGreaterThan(3);
});

it('writes a row ahead of the many files that were to be written first', async () => {
  const page = await openPage();
  const order = await page.evaluate(async () => {
    const { db, files } = await window.kit.open();
    const done: string[] = [];
    const ride = 'x'.repeat(600_000);
    // Eight files of 600,000 characters, 4.8 million in all, are asked for before the row.
    const rides = Array.from({ length: 8 }, (_, index) => files.write(`ride-${index}.txt`, ride));
    await Promise.all([
      Promise.all(rides).then(() => done.push('files')),
      db.executeSql("INSERT INTO Ride (name) VALUES ('small')").then(() => done.push('row')),
    ]);
    return done;
  });
  // `files` is noted when the last of the eight is done. The row came last and must finish before
  // that, so it does not wait for the whole queue.
  expect(order).toEqual(['row', 'files']);
});

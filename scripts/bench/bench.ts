/*
 * Measures the speed of the application part by part and prints the figures as tables. `bench`
 * picks the parts by name and runs them in turn. A part builds the pages it needs in a shared
 * temporary folder, passes them to a measuring function, and hands the figures to its own print
 * function. All of these end in `print`, which lines up the columns. The aims are plain text
 * beside the figures: missing one does not make the run fail.
 */
import { copyFile, mkdir, mkdtemp, readFile, rm } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { PAGES } from '../../e2e/application';
import { buildPage } from './buildPage';
import type { DatabaseFigures } from './database/measureDatabase';
import { measureCalendar, measureSlowPhone } from './measureCalendar';
import { measureInBrowser, measureInMemory } from './measureDatabases';
import { type FirstSyncFigures, measureFirstSync } from './measureFirstSync';
import { type LibraryFigures, measureLibrary } from './measureLibrary';
import { measureRest, type RestFigures } from './measureRest';
import {
  type EarlyAndLate,
  measureRide,
  measureRideOnScreen,
  type RideFigures,
  type ScreenFigures,
} from './measureRide';
import { measureStart, type StartFigures } from './measureStart';
import type { FrameFigures } from './scrollFrames';

/**
 * Relative to the root of a built page. The same path is read in `PAGES` and written in the pages
 * built here.
 */
const PACKAGED = 'www/container.sqlite';

/** Each part works by itself and prints its own lines. The folder is for the pages that it builds. */
const PARTS: Readonly<Record<string, (folder: string) => Promise<void>>> = {
  async start(folder) {
    // The empty page is the yardstick: the start of the application is given as a multiple of its
    // start.
    const empty = join(folder, 'empty');
    await buildPage('./empty-page', empty);
    printStart(await measureStart(PAGES, empty));
  },
  sync: async () => printFirstSync(await measureFirstSync(PAGES)),
  rest: async () => printRest(await measureRest(PAGES)),
  async database(folder) {
    const page = await buildPageWithDatabase('database', folder);
    // Both measurements begin with the same packaged database, in the browser as a file of the
    // page and in memory as these bytes.
    const packaged = new Uint8Array(await readFile(join(PAGES, PACKAGED)));
    printDatabase(await measureInBrowser(page), await measureInMemory(packaged));
  },
  async ride(folder) {
    const page = await buildPageWithDatabase('ride', folder);
    printRide(await measureRide(page), await measureRideOnScreen(page));
  },
  library: async (folder) => printLibrary(await measureLibrary(await buildPageWithDatabase('library', folder))),
  async calendar() {
    printCalendar(await measureCalendar(PAGES));
    printSlowPhone(await measureSlowPhone(PAGES));
  },
};

/**
 * Runs the named parts, or all of them. They print ratios of times taken in one run, counts and sizes, because times
 * from different machines cannot be compared.
 */
export async function bench(names: readonly string[]): Promise<void> {
  // Checked before anything is built, so a misspelt name late in the list does not cost the time
  // of the parts before it.
  const unknown = names.find((name) => !(name in PARTS));
  if (unknown) throw new Error(`There is no part ${unknown}, only ${Object.keys(PARTS).join(', ')}`);
  const folder = await mkdtemp(join(tmpdir(), 'velantor-bench-'));
  try {
    // Awaited one by one, because parts that ran together would compete for the processor and
    // distort each other's times.
    for (const name of names.length > 0 ? names : Object.keys(PARTS)) await PARTS[name]!(folder);
  } finally {
    // Runs also when a part throws, so built pages and copied databases do not pile up in the
    // system's temporary folder.
    await rm(folder, { recursive: true, force: true });
  }
}

/**
 * `name` is both the source folder handed to `buildPage` and the folder of the result, so parts
 * with different names do not overwrite each other. The page has to be built first: `mkdir` makes
 * `www` alone and fails if the folder around it is missing.
 */
async function buildPageWithDatabase(name: string, folder: string): Promise<string> {
  const page = join(folder, name);
  await buildPage(`./${name}`, page);
  await mkdir(join(page, 'www'));
  await copyFile(join(PAGES, PACKAGED), join(page, PACKAGED));
  return page;
}

function printLibrary({ page, frames, longFrames }: LibraryFigures): void {
  print('A library of 5,000 workouts', [
    ['a page with its count, against the same SQL in the engine alone', times(page), 'aim: 1.5'],
    [`frames over 50 ms, of ${frames} while all of them scroll by`, String(longFrames), 'aim: 0'],
  ]);
}

function printCalendar({ frames, longFrames }: FrameFigures): void {
  print('A calendar of three years: 470 rides with their plans and pictures', [
    [`frames over 50 ms, of ${frames} while all of it loads and scrolls by`, String(longFrames), 'aim: 0'],
  ]);
}

function printSlowPhone({ frames, longFrames }: FrameFigures): void {
  print('A calendar with runs and outdoor rides, on a processor four times slower', [
    [`frames over 50 ms, of ${frames} in six seconds of scrolling`, String(longFrames), 'aim: 3'],
  ]);
}

function printStart({ secondStart, downloads }: StartFigures): void {
  print('Start', [
    [
      'a second start until the home screen has its content, against an empty page of the same toolkit',
      times(secondStart),
      'aim: 7',
    ],
  ]);
  // Spreading makes a new array, so sorting by size, largest first, leaves the figures as they
  // were.
  const files = [...downloads].sort(([, one], [, other]) => other - one);
  const total = files.reduce((sum, [, size]) => sum + size, 0);
  // The six largest files get a row each and the others share one: 20 files give six rows and "14
  // more". The total is summed in bytes before rounding, so it can differ slightly from the sum of
  // the rows.
  print('Downloaded before the first screen of a new installation', [
    ...files.slice(0, 6).map(([path, size]) => [path, kilobytes(size)]),
    [`${files.length - 6} more`, kilobytes(files.slice(6).reduce((sum, [, size]) => sum + size, 0))],
    ['all', kilobytes(total), 'aim: 900 kB'],
  ]);
}

/**
 * Here `longFrames` is a share of the duration, not a count as in the calendar and library
 * figures: 0.12 prints as "12 %".
 */
function printFirstSync({ duration, longFrames, bytes }: FirstSyncFigures): void {
  print('The first synchronisation of a year: 250 rides of an hour, 400 planned activities', [
    ['against fetching and parsing the same answers', times(duration), 'aim: 3.5'],
    ['share of that time in tasks that block the screen for 100 ms or more', `${Math.round(100 * longFrames)} %`],
    ['on the wire', kilobytes(bytes), 'aim: 32,500 kB'],
  ]);
}

function printDatabase(browser: DatabaseFigures, memory: DatabaseFigures): void {
  // For figures that are ratios to the bare engine. `redraws` is a plain count, so it is printed
  // in a table of its own below.
  const row = (text: string, name: keyof DatabaseFigures) => [
    text,
    times(browser[name]),
    times(memory[name]),
    'aim: 2.5',
  ];
  print('10,000 rides, against the engine alone with one prepared statement', [
    ['', 'browser', 'memory'],
    row('saved in a batch', 'save'),
    row('read through a repository', 'readRepository'),
    row('read through a query set', 'readQuerySet'),
  ]);
  print('1,000 rides on an open screen, all saved in a batch', [
    ['redraws', String(browser.redraws), String(memory.redraws), 'aim: 1'],
  ]);
}

function printRide(alone: EarlyAndLate<RideFigures>, onScreen: EarlyAndLate<ScreenFigures>): void {
  // Shows a figure early and late in the ride, then its growth: 4 ms that become 4.8 ms give "1.2
  // x". `NoInfer` lets the type of `name` come from that argument alone, so the compiler rejects a
  // name that the given figures lack, such as `median` with `alone`.
  const row = <Name extends string>(
    text: string,
    { early, late }: EarlyAndLate<Record<NoInfer<Name>, number>>,
    name: Name,
    format: (value: number) => string,
    aim = '',
  ) => [text, format(early[name]), format(late[name]), times(late[name] / early[name]), aim];
  print('The first and the last ten minutes of a three-hour ride', [
    ['', 'first', 'last'],
    row('the work of one tick, 99th percentile', alone, 'work', milliseconds, '  aim: 5 ms and 1.2'),
    row('until that second is on the disk', alone, 'untilOnDisk', milliseconds),
    row('heap', alone, 'heap', kilobytes),
    row('a tick with the screen, until painted, median', onScreen, 'median', milliseconds),
    row('the same, 99th percentile', onScreen, 'slowest', milliseconds, '  aim: 16 ms and 1.2'),
  ]);
}

function printRest(figures: readonly RestFigures[]): void {
  print('Left open on a phone, with sixteen weeks of training', [
    ['', 'main thread', 'storage'],
    ...figures.map(({ name, share, storageCalls }) => [name, percent(share), `${storageCalls.toFixed(1)}/s`]),
  ]);
}

/**
 * Takes a fraction: 0.034 becomes "3.4 %".
 */
const percent = (share: number) => `${(100 * share).toFixed(1)} %`;
const milliseconds = (time: number) => `${time.toFixed(1)} ms`;
const times = (ratio: number) => `${ratio.toFixed(1)} x`;
/**
 * Counts 1000 bytes to a kilobyte, as the aims in kB must be read too.
 */
const kilobytes = (bytes: number) => `${Math.round(bytes / 1000)} kB`;

/**
 * The first cell of a row is its label, padded to the longest label. The other cells are aligned
 * right in columns of 12. A heading row therefore starts with an empty label, which puts its words
 * above the right columns. Rows may differ in length, and a cell that is too long is not cut but
 * pushes the rest of its row to the right.
 */
function print(title: string, rows: readonly (readonly string[])[]): void {
  const width = Math.max(...rows.map(([text]) => text!.length));
  const lines = rows.map(
    ([text, ...cells]) => `  ${text!.padEnd(width)}${cells.map((cell) => cell.padStart(12)).join('')}`,
  );
  console.log(`\n${title}\n${lines.join('\n')}`);
}

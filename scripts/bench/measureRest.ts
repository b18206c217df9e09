import { startService } from '@service/startService';
import { planAhead } from '@testing/detections';
import { setTimeout as pause } from 'node:timers/promises';
import type { Page } from 'playwright-core';
import { signIn } from '../../e2e/application';
import { openCalendar, untilSynchronised } from '../../e2e/calendar';
import { launchChromium } from '../../e2e/chromium';
import { openDevices, pairTestDevice } from '../../e2e/devices';
import { finishTour, loadWorkout, openLibrary } from '../../e2e/player';

/** A screen has settled when it has asked the storage for nothing this long, in milliseconds. */
const QUIET = 4000;
/** A screen that never settles is measured after this many milliseconds. */
const LONGEST_WAIT = 60_000;
const WATCHED = 10_000;

const WORKOUT = { id: 20402, name: 'Ridge Walk' };

export interface RestFigures {
  readonly name: string;
  /** The main thread's processor time, as a share of the time that passed. */
  readonly share: number;
  /** The number of calls to the storage worker in a second. */
  readonly storageCalls: number;
}

declare global {
  interface Window {
    storageCalls: number;
  }
}

/** Opens the screens that riders leave open, and measures what the device does without any input. */
export async function measureRest(application: string): Promise<readonly RestFigures[]> {
  const service = await startService({ staticFolder: application, withHistory: true });
  planAhead(service, WORKOUT.id, 'next', 1);
  try {
    const fromCalendar = await onNewPhone(service.address, async (page) => {
      const home = await watch(page, 'home');
      await openDevices(page);
      await pairTestDevice(page, 'Trainer');
      await openCalendar(page);
      const calendar = await watch(page, 'the calendar');
      await page.getByTestId('plannedActivityCard').getByText(WORKOUT.name).first().click();
      await page.getByTestId('loadworkoutFooterButton').click();
      await finishTour(page);
      return [home, calendar, await watch(page, 'a ride loaded from there')];
    });
    const fromLibrary = await onNewPhone(service.address, async (page) => {
      await openDevices(page);
      await pairTestDevice(page, 'Trainer');
      await openLibrary(page);
      const library = await watch(page, 'the library');
      await loadWorkout(page, WORKOUT.name);
      await finishTour(page);
      return [library, await watch(page, 'a ride loaded from there')];
    });
    return [...fromCalendar, ...fromLibrary];
  } finally {
    await service.stop();
  }
}

/** Each gets a page that has just started, with the rider's data on the device. */
async function onNewPhone<Figures>(address: string, look: (page: Page) => Promise<Figures>): Promise<Figures> {
  const browser = await launchChromium('', { viewport: { width: 390, height: 844 }, hasTouch: true, isMobile: true });
  try {
    const page = await browser.newPage();
    await page.addInitScript(countStorageCalls);
    await page.goto(address);
    await signIn(page);
    await openCalendar(page);
    await untilSynchronised(page);
    await page.reload();
    await page.getByRole('banner').waitFor();
    return await look(page);
  } finally {
    await browser.close();
  }
}

/** Only calls to the storage worker have arguments. */
function countStorageCalls(): void {
  window.storageCalls = 0;
  const post = Worker.prototype.postMessage;
  Worker.prototype.postMessage = function count(this: Worker, message: unknown, ...rest: []) {
    if (typeof message === 'object' && message && 'args' in message) window.storageCalls++;
    post.call(this, message, ...rest);
  };
}

async function settle(page: Page): Promise<void> {
  const end = Date.now() + LONGEST_WAIT;
  const look = () => page.evaluate(() => window.storageCalls);
  for (let [calls, seen] = [await look(), -1]; calls !== seen && Date.now() < end;) {
    await pause(QUIET);
    [seen, calls] = [calls, await look()];
  }
}

async function watch(page: Page, name: string): Promise<RestFigures> {
  await settle(page);
  const debugging = await page.context().newCDPSession(page);
  await debugging.send('Performance.enable', { timeDomain: 'threadTicks' });
  const look = async () => {
    const storageCalls = await page.evaluate(() => window.storageCalls);
    const { metrics } = await debugging.send('Performance.getMetrics');
    const work = metrics.find((metric) => metric.name === 'TaskDuration')!.value;
    return { time: performance.now() / 1000, work, storageCalls };
  };
  const before = await look();
  await pause(WATCHED);
  const after = await look();
  await debugging.detach();
  const seconds = after.time - before.time;
  return {
    name,
    share: (after.work - before.work) / seconds,
    storageCalls: (after.storageCalls - before.storageCalls) / seconds,
  };
}

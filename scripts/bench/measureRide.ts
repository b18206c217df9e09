import { sampleRiders } from '@service/sample/sampleRiders';
import { startService } from '@service/startService';
import type { BrowserContextOptions, Page } from 'playwright-core';
import { launchChromium } from '../../e2e/chromium';
import type { TickTime } from './ride/main';

/** Ten minutes of a ride: the 99th percentile of its ticks in milliseconds, and the heap in bytes at its end. */
export interface RideFigures extends TickTime {
  readonly heap: number;
}

/** Ten minutes of a ride on screen: the milliseconds from a tick until its frame is painted. */
export interface ScreenFigures {
  readonly median: number;
  readonly slowest: number;
}

export type EarlyAndLate<Figures> = Record<'early' | 'late', Figures>;

const TEN_MINUTES = 600;
const PHONE: BrowserContextOptions = { viewport: { width: 390, height: 844 }, deviceScaleFactor: 3 };

/** The ride without a screen. */
export function measureRide(page: string): Promise<EarlyAndLate<RideFigures>> {
  return rideThreeHours(page, false, async (tab) => {
    const ticks = await tab.evaluate((count) => window.timeTicks(count), TEN_MINUTES);
    const debugging = await tab.context().newCDPSession(tab);
    await debugging.send('HeapProfiler.collectGarbage');
    const { usedSize } = await debugging.send('Runtime.getHeapUsage');
    const slowest = (name: keyof TickTime) =>
      percentile(
        ticks.map((tick) => tick[name]),
        0.99,
      );
    return { work: slowest('work'), untilOnDisk: slowest('untilOnDisk'), heap: usedSize };
  });
}

/** The ride on a phone held upright, which shows both charts. */
export function measureRideOnScreen(page: string): Promise<EarlyAndLate<ScreenFigures>> {
  return rideThreeHours(page, true, async (tab) => {
    await tab.getByTestId('mainChart').locator('canvas').waitFor();
    const frames = await tab.evaluate((count) => window.timeFrames(count), TEN_MINUTES);
    return { median: percentile(frames, 0.5), slowest: percentile(frames, 0.99) };
  });
}

/** Rides in the browser, as fast as the disk allows, with a simulated trainer. */
async function rideThreeHours<Figures>(
  page: string,
  withScreen: boolean,
  tenMinutes: (tab: Page) => Promise<Figures>,
): Promise<EarlyAndLate<Figures>> {
  const service = await startService({ staticFolder: page });
  const browser = await launchChromium('', PHONE);
  try {
    const tab = await browser.newPage();
    await tab.goto(service.address);
    const { member, password } = sampleRiders[0]!;
    await tab.evaluate((args) => window.startRide(...args), [member.Username, password, withScreen] as const);
    const early = await tenMinutes(tab);
    await tab.evaluate(() => window.skipMinutes(160));
    return { early, late: await tenMinutes(tab) };
  } finally {
    await browser.close();
    await service.stop();
  }
}

function percentile(times: readonly number[], share: number): number {
  return times.toSorted((one, other) => one - other)[Math.ceil(share * times.length) - 1]!;
}

import { sampleRiders } from '@service/sample/sampleRiders';
import { startService } from '@service/startService';
import { launchChromium } from '../../e2e/chromium';
import type { TickTime } from './ride/main';

/** Ten minutes of a ride: the 99th percentile of its ticks in milliseconds, and the heap in bytes at its end. */
export interface RideFigures extends TickTime {
  readonly heap: number;
}

/** Rides for three hours in the browser, as fast as the disk allows, with a simulated trainer and no screen. */
export async function measureRide(page: string): Promise<{ early: RideFigures; late: RideFigures }> {
  const service = await startService({ staticFolder: page });
  const browser = await launchChromium();
  try {
    const tab = await browser.newPage();
    const debugging = await browser.newCDPSession(tab);
    await tab.goto(service.address);
    const { member, password } = sampleRiders[0]!;
    await tab.evaluate(({ name, password }) => window.startRide(name, password), { name: member.Username, password });

    const tenMinutes = async (): Promise<RideFigures> => {
      const ticks = await tab.evaluate(() => window.timeTicks(600));
      await debugging.send('HeapProfiler.collectGarbage');
      const { usedSize } = await debugging.send('Runtime.getHeapUsage');
      const percentile = (name: keyof TickTime) =>
        ticks.map((tick) => tick[name]).sort((one, other) => one - other)[Math.ceil(0.99 * ticks.length) - 1]!;
      return { work: percentile('work'), untilOnDisk: percentile('untilOnDisk'), heap: usedSize };
    };
    const early = await tenMinutes();
    await tab.evaluate(() => window.skipMinutes(160));
    return { early, late: await tenMinutes() };
  } finally {
    await browser.close();
    await service.stop();
  }
}

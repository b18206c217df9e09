import { sampleRiders } from '@service/sample/sampleRiders';
import { startService } from '@service/startService';
import { launchChromium } from '../../e2e/chromium';

export interface LibraryFigures {
  /** The time of one page over that of the same statements in the bare engine. */
  readonly page: number;
  readonly frames: number;
  readonly longFrames: number;
}

/** Pages through a library of 5,000 workouts, and then scrolls through its list on a phone's screen. */
export async function measureLibrary(page: string): Promise<LibraryFigures> {
  const service = await startService({ staticFolder: page });
  const browser = await launchChromium();
  try {
    const tab = await browser.newPage();
    await tab.setViewportSize({ width: 390, height: 844 });
    await tab.goto(service.address);
    const { member, password } = sampleRiders[0]!;
    await tab.evaluate(({ name, password }) => window.fillLibrary(name, password), { name: member.Username, password });
    const ratio = await tab.evaluate(() => window.timePages());
    await tab.evaluate(() => window.showLibrary());
    await tab.getByTestId('workoutCard').first().waitFor();
    return { page: ratio, ...(await tab.evaluate(() => window.scrollThrough())) };
  } finally {
    await browser.close();
    await service.stop();
  }
}

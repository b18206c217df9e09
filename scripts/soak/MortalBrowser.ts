import type { BrowserContext, Page } from 'playwright-core';
import { launchChromium } from '../../e2e/chromium';
import { button } from '../../e2e/controls';
import { secondsOf } from '../../e2e/rides';

const CLOCK_REPORT = 'clock ';
const PATIENCE = 60_000;

/** One run of a browser, whose profile stays on the disk after it is killed. */
export class MortalBrowser {
  /** The highest time that the player's clock has shown. */
  secondsShown = 0;
  firstSecondShown: number | null = null;

  private constructor(
    private readonly context: BrowserContext,
    readonly page: Page,
  ) {
    page.on('console', (message) => {
      const text = message.text();
      if (!text.startsWith(CLOCK_REPORT)) return;
      const seconds = secondsOf(text.slice(CLOCK_REPORT.length));
      this.firstSecondShown ??= seconds;
      this.secondsShown = Math.max(this.secondsShown, seconds);
    });
  }

  static async open(profile: string, address: string): Promise<MortalBrowser> {
    const context = await launchChromium(profile, { viewport: { width: 390, height: 844 }, reducedMotion: 'reduce' });
    context.setDefaultTimeout(PATIENCE);
    await context.addInitScript(reportClock, CLOCK_REPORT);
    const browser = new MortalBrowser(context, await context.newPage());
    const { page } = browser;
    await page.addLocatorHandler(page.getByText('Missed Survey'), () => button(page, 'Skip').click());
    await page.goto(address);
    return browser;
  }

  /** Returns a function that ends all of the browser's processes at once, with no chance to save anything. */
  async aim(): Promise<() => Promise<void>> {
    const session = await this.context.browser()!.newBrowserCDPSession();
    const { processInfo } = await session.send('SystemInfo.getProcessInfo');
    const leader = processInfo.find(({ type }) => type === 'browser')!.id;
    return async () => {
      const closed = this.context.waitForEvent('close');
      process.kill(-leader, 'SIGKILL');
      await closed;
    };
  }

  close(): Promise<void> {
    return this.context.close();
  }
}

/** Runs in the page. A killed page cannot be asked what it showed, so it tells each second as it appears. */
function reportClock(prefix: string): void {
  let last: string | undefined;
  new MutationObserver(() => {
    const clock = document.querySelector('[data-testid=totalTimeStat]')?.textContent;
    if (clock && clock !== last) console.debug(prefix + clock);
    last = clock;
  }).observe(document, { subtree: true, childList: true, characterData: true });
}

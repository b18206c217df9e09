import { startService } from '@service/startService';
import { setTimeout as pause } from 'node:timers/promises';
import type { BrowserContext, Request } from 'playwright-core';
import { signIn, waitUntilKept } from '../../e2e/application';
import { launchChromium } from '../../e2e/chromium';
import { median } from './median';

const RUNS = 9;
/** The pause between two starts, in milliseconds. A closed tab releases the rider's data only a little later. */
const REST = 500;
/** On the home screen, all cards come at once. */
const HOME = '[data-testid=careerFtp]';
const HEADING = 'h1';
/** After the first synchronisation, the pictures of a year's rides are drawn in the background. */
export const PICTURES = 20_000;

export interface StartFigures {
  /** What came over the network until the first screen of a new installation could be used, by path. */
  readonly downloads: ReadonlyMap<string, number>;
  /** The time from the request until the home screen has its content, over that of an empty page until its heading. */
  readonly secondStart: number;
}

/** Starts the built application in a browser that has never seen it, signs the first sample rider in, and starts it again. */
export async function measureStart(application: string, emptyPage: string): Promise<StartFigures> {
  const service = await startService({ staticFolder: application, withHistory: true });
  const empty = await startService({ staticFolder: emptyPage });
  const browser = await launchChromium();
  try {
    const downloads = await installAndSignIn(browser, service.address);
    await timeOfStart(browser, empty.address, HEADING);
    await timeOfStart(browser, service.address, HOME);
    const ratios: number[] = [];
    for (let run = 0; run < RUNS; run++) {
      const emptyPage = await timeOfStart(browser, empty.address, HEADING);
      ratios.push((await timeOfStart(browser, service.address, HOME)) / emptyPage);
    }
    return { downloads, secondStart: median(ratios) };
  } finally {
    await browser.close();
    await Promise.all([service.stop(), empty.stop()]);
  }
}

async function installAndSignIn(browser: BrowserContext, address: string): Promise<ReadonlyMap<string, number>> {
  const page = await browser.newPage();
  const requests: Request[] = [];
  page.on('requestfinished', (request) => requests.push(request));
  await page.goto(address);
  const password = page.locator('input[type=password]');
  await password.waitFor();
  const downloads = await sizesOf(requests);

  await signIn(page);
  await waitUntilKept(page);
  await pause(PICTURES);
  await page.close();
  return downloads;
}

/** The sizes come from the service, because the browser does not report them for every worker and font. */
async function sizesOf(requests: readonly Request[]): Promise<ReadonlyMap<string, number>> {
  const files = new Set(requests.map((request) => request.url()).filter((url) => url.startsWith('http')));
  const headers = { 'Accept-Encoding': 'gzip, deflate, br' };
  const sizes = [...files].map(async (url) => {
    const answer = await fetch(url, { method: 'HEAD', headers });
    return [new URL(url).pathname, Number(answer.headers.get('Content-Length'))] as const;
  });
  return new Map(await Promise.all(sizes));
}

/** The time until the wanted element has been painted, by the page's own clock. */
async function timeOfStart(browser: BrowserContext, address: string, selector: string): Promise<number> {
  await pause(REST);
  const page = await browser.newPage();
  await page.addInitScript(noteArrival, selector);
  await page.goto(address);
  const time = await page.waitForFunction(() => window.arrivedAt);
  const value = await time.jsonValue();
  await page.close();
  return value!;
}

declare global {
  interface Window {
    arrivedAt?: number;
  }
}

function noteArrival(selector: string): void {
  const look = () => {
    if (!document.querySelector(selector)) return;
    observer.disconnect();
    requestAnimationFrame(() => setTimeout(() => (window.arrivedAt = performance.now())));
  };
  const observer = new MutationObserver(look);
  observer.observe(document, { childList: true, subtree: true });
}

/*
 * Signs in to the built application in a fresh browser, times the synchronisation that follows,
 * and divides it by the time that a plain page needs to fetch the same addresses one after
 * another. The application's page notes its long tasks as it runs, while its read requests are
 * collected from outside and then replayed on the second page.
 */
import { sampleRiders } from '@service/sample/sampleRiders';
import { giveYearOfTraining } from '@service/sample/yearOfTraining';
import { startService } from '@service/startService';
import type { Page } from 'playwright-core';
import { enterCredentials } from '../../e2e/application';
import { launchChromium } from '../../e2e/chromium';

const FIRST_REQUEST = '/v1/prime';
const LAST_REQUEST = '/v1/surveyresponses';
const NOTICEABLE = 100;

export interface FirstSyncFigures {
  /** The synchronisation's time over that of fetching and parsing the same responses in sequence. */
  readonly duration: number;
  /** The share of the synchronisation during which a noticeably long task held the screen. */
  readonly longFrames: number;
  /** The size of all answers as they were sent. */
  readonly bytes: number;
}

interface Read {
  readonly url: string;
  readonly headers: Record<string, string>;
}

declare global {
  interface Window {
    longTasks: { readonly start: number; readonly duration: number }[];
  }
}

/** Signs a rider with a year of training in to a new installation of the built application. */
export async function measureFirstSync(application: string): Promise<FirstSyncFigures> {
  const service = await startService({ staticFolder: application });
  const browser = await launchChromium();
  try {
    const { member } = sampleRiders[0]!;
    giveYearOfTraining(service, member.Id, { rides: 250 });
    const page = await browser.newPage();
    const reads: Read[] = [];
    page.on('request', (request) => {
      const isRead = request.method() === 'GET' && request.url().startsWith(service.apiAddress);
      if (isRead) reads.push({ url: request.url(), headers: request.headers() });
    });
    // Has to be registered before the navigation, so that the observer is in place before the
    // application's own scripts run.
    await page.addInitScript(noteTimes);
    await page.goto(service.address);
    await page.evaluate(async () => void (await navigator.serviceWorker.ready));

    // Waiting starts before the credentials are entered, or the request could finish unnoticed.
    const ended = page.waitForEvent('requestfinished', {
      predicate: (request) => request.url().endsWith(LAST_REQUEST),
      timeout: 600_000,
    });
    await enterCredentials(page, member.Username);
    await ended;
    const { start, end, bytes, longTasks } = await timesOfSync(page);
    await page.close();

    const bare = await browser.newPage();
    // This page has the API's origin and does not load the application, so the replay measures
    // just the fetching and parsing.
    await bare.goto(`${service.apiAddress}v1/ping`);
    const timeBare = () => bare.evaluate(fetchAndParse, reads.slice(reads.findIndex(isFirst)));
    // The faster of two runs, so that a busy moment of the machine does not flatter the application.
    const bareTime = Math.min(await timeBare(), await timeBare());
    // For example, tasks of 150, 250 and 80 milliseconds in a synchronisation of 4,000 give (150 +
    // 250) / 4,000 = 0.1, as the last is below the threshold.
    const blocking = longTasks.filter((task) => task.start >= start && task.duration >= NOTICEABLE);
    return {
      duration: (end - start) / bareTime,
      longFrames: blocking.reduce((sum, task) => sum + task.duration, 0) / (end - start),
      bytes,
    };
  } finally {
    await browser.close();
    await service.stop();
  }
}

const isFirst = ({ url }: Read) => url.endsWith(FIRST_REQUEST);

function timesOfSync(page: Page) {
  return page.evaluate((first) => {
    const requests = performance.getEntriesByType('resource') as PerformanceResourceTiming[];
    const answers = requests.slice(requests.findIndex(({ name }) => name.endsWith(first)));
    const bytes = answers.reduce((sum, { encodedBodySize }) => sum + encodedBodySize, 0);
    // The end is the moment of this call, after the last request has finished, on the same clock
    // as the start and the long tasks.
    return { start: answers[0]!.startTime, end: performance.now(), bytes, longTasks: window.longTasks };
  }, FIRST_REQUEST);
}

function noteTimes(): void {
  // Browsers keep 250 entries by default and drop further ones, which would then be absent from
  // the byte count.
  performance.setResourceTimingBufferSize(10_000);
  window.longTasks = [];
  new PerformanceObserver((tasks) => {
    for (const { startTime, duration } of tasks.getEntries()) window.longTasks.push({ start: startTime, duration });
  }).observe({ type: 'longtask' });
}

/**
 * Playwright sends this function to the page as source, so it can use nothing from the module
 * around it.
 */
async function fetchAndParse(reads: readonly Read[]): Promise<number> {
  const start = performance.now();
  for (const { url, headers } of reads) {
    const answer = await fetch(url, { headers });
    if (!answer.ok) throw new Error(`${url} answered with ${answer.status}`);
    await answer.json();
  }
  return performance.now() - start;
}

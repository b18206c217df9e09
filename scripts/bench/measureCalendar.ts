import { sampleRiders } from '@service/sample/sampleRiders';
import { giveYearOfTraining } from '@service/sample/yearOfTraining';
import { type RunningService, startService } from '@service/startService';
import moment from 'moment';
import { setTimeout as pause } from 'node:timers/promises';
import type { Page } from 'playwright-core';
import { signIn } from '../../e2e/application';
import { openCalendar, untilSynchronised } from '../../e2e/calendar';
import { launchChromium } from '../../e2e/chromium';
import { PICTURES } from './measureStart';
import { type FrameFigures, POINTS_A_FRAME, scrollFrames } from './scrollFrames';

const DAYS = 3 * 365;
/** The processor of a cheap phone is this many times slower than that of this machine. */
const SLOWNESS = 4;
/** Points a frame, which are 2,400 a second: the speed of a rider who looks for a week of last month. */
const SEARCHING = 40;

/** Scrolls the built application's calendar from today three years back. */
export async function measureCalendar(application: string): Promise<FrameFigures> {
  const service = await startService({ staticFolder: application });
  giveYearOfTraining(service, sampleRiders[0]!.member.Id, { rides: 470, plannedActivities: 500, days: DAYS });
  const oldest = `[data-testid="day:${moment().subtract(DAYS, 'days').format('YYYY-MM-DD')}"]`;
  return onPhone(service, (page) => scrollBack(page, POINTS_A_FRAME, `() => !!document.querySelector('${oldest}')`));
}

/** Scrolls for six seconds through weeks with runs and outdoor rides, on a slow processor. */
export async function measureSlowPhone(application: string): Promise<FrameFigures> {
  const service = await startService({ staticFolder: application, withHistory: true });
  return onPhone(service, async (page) => {
    await pause(PICTURES);
    const debugging = await page.context().newCDPSession(page);
    await debugging.send('Emulation.setCPUThrottlingRate', { rate: SLOWNESS });
    return scrollBack(page, SEARCHING, `((end) => () => performance.now() > end)(performance.now() + 6000)`);
  });
}

/** Opens the calendar on a phone's screen, with the rider's data on the device. */
async function onPhone(service: RunningService, scroll: (page: Page) => Promise<FrameFigures>): Promise<FrameFigures> {
  const browser = await launchChromium('', { viewport: { width: 390, height: 844 }, hasTouch: true, isMobile: true });
  try {
    const page = await browser.newPage();
    page.setDefaultTimeout(600_000);
    await page.goto(service.address);
    await signIn(page);
    await openCalendar(page);
    await untilSynchronised(page);
    // A new launch has nothing cached, so every week is read from the database as it scrolls in.
    await page.reload();
    await openCalendar(page);
    await untilSynchronised(page);
    return await scroll(page);
  } finally {
    await browser.close();
    await service.stop();
  }
}

/** `isDone` is the source of a function. */
function scrollBack(page: Page, step: number, isDone: string): Promise<FrameFigures> {
  const list = `document.querySelector('[data-testid=calendarList]')`;
  return page.evaluate<FrameFigures>(`(${String(scrollFrames)})(${list}, ${-step}, ${isDone})`);
}

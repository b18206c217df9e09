import { sampleRiders } from '@service/sample/sampleRiders';
import { giveYearOfTraining } from '@service/sample/yearOfTraining';
import { startService } from '@service/startService';
import moment from 'moment';
import { signIn } from '../../e2e/application';
import { openCalendar, untilSynchronised } from '../../e2e/calendar';
import { launchChromium } from '../../e2e/chromium';
import { type FrameFigures, POINTS_A_FRAME, scrollFrames } from './scrollFrames';

const DAYS = 3 * 365;

/** Scrolls the built application's calendar from today three years back, on a phone's screen. */
export async function measureCalendar(application: string): Promise<FrameFigures> {
  const service = await startService({ staticFolder: application });
  const browser = await launchChromium('', { viewport: { width: 390, height: 844 }, hasTouch: true, isMobile: true });
  try {
    giveYearOfTraining(service, sampleRiders[0]!.member.Id, { rides: 470, plannedActivities: 500, days: DAYS });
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

    const oldest = `[data-testid="day:${moment().subtract(DAYS, 'days').format('YYYY-MM-DD')}"]`;
    const list = `document.querySelector('[data-testid=calendarList]')`;
    const isDone = `() => !!document.querySelector('${oldest}')`;
    return await page.evaluate<FrameFigures>(`(${String(scrollFrames)})(${list}, ${-POINTS_A_FRAME}, ${isDone})`);
  } finally {
    await browser.close();
    await service.stop();
  }
}

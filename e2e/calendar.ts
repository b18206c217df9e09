import type { Page } from 'playwright-core';
import { openSection } from './controls';

/** One synchronisation asks for the next within this many milliseconds of its end. */
const LONGEST_PAUSE = 3000;

export async function openCalendar(page: Page): Promise<void> {
  await openSection(page, 'Calendar');
  await page.getByTestId('weekStrip').waitFor();
}

/** Waits on the calendar until its synchronisation button has been free for a while. */
export async function untilSynchronised(page: Page): Promise<void> {
  const button = page.getByRole('button', { name: 'Sync data' });
  await button.evaluate(async (element, pause) => {
    for (let freeSince = Date.now(); Date.now() - freeSince < pause;) {
      await new Promise((resume) => setTimeout(resume, 50));
      if (element.ariaDisabled === 'true') freeSince = Date.now();
    }
  }, LONGEST_PAUSE);
}

/** The browser animates a wheel's turn and a fling, and would carry on from wherever the list is put meanwhile. */
export const comeToRest = (page: Page): Promise<void> =>
  page.getByTestId('calendarList').evaluate(async (list) => {
    for (let stillFrames = 0; stillFrames < 20;) {
      const before = list.scrollTop;
      await new Promise(requestAnimationFrame);
      stillFrames = list.scrollTop === before ? stillFrames + 1 : 0;
    }
  });

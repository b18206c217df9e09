import type { Locator, Page } from 'playwright-core';

/** More than any screen needs. */
const MOST_PRESSES = 60;

/** Moves on with the key, like a rider without a mouse, until the control has the focus. */
export async function reach(page: Page, control: Locator, key = 'Tab'): Promise<void> {
  const focused = control.and(page.locator(':focus'));
  await control.first().waitFor();
  for (let presses = 0; !(await focused.count()); presses++) {
    if (presses > MOST_PRESSES) throw new Error(`The keyboard does not reach ${control.toString()}`);
    await page.keyboard.press(key);
  }
}

/*
 * Drags a finger across the tablet ten times and prints whether the navigation shows after each
 * drag, at once and again after a pause. It expects nothing of the values, so it fails only when a
 * step throws.
 */
import { afterAll, beforeAll, it } from 'vitest';
import { Application, signIn } from './application';
let application: Application;
beforeAll(async () => void (application = await Application.start()));
afterAll(() => application?.stop());
it('t', async () => {
  const device = await application.newDevice('tablet');
  const page = await device.open();
  await page.getByTestId('usernameInput').waitFor();
  await signIn(page);
  const finger = await page.context().newCDPSession(page);
  // Without a position the list of touches is empty, as the end of a touch requires.
  const touch = (type: any, x?: number) => finger.send('Input.dispatchTouchEvent', { type, touchPoints: x === undefined ? [] : [{ x, y: 400 }] });
  for (let i = 0; i < 10; i++) {
    const [from, to] = [472, 1062];
    await touch('touchStart', from);
    // Ten equal moves of 59 pixels: 531, 590 and so on up to 1062.
    for (let step = 1; step <= 10; step++) await touch('touchMove', from + ((to - from) * step) / 10);
    await touch('touchEnd');
    console.log(i, await page.getByRole('navigation').isVisible(), await page.locator('[role=navigation]').count(), await page.getByRole('navigation').evaluate((e) => [getComputedStyle(e).visibility, JSON.stringify(e.getBoundingClientRect())]));
    await page.waitForTimeout(400);
    // A failed reading prints x, and the loop goes on.
    console.log(i, await page.getByRole('navigation').isVisible().catch(() => 'x'));
  }
});

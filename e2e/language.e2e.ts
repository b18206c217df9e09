import type { Page } from 'playwright-core';
import { afterAll, afterEach, beforeAll, expect, it } from 'vitest';
import { Application, comeBack, signIn } from './application';
import { textsOf } from './texts';

let application: Application;
beforeAll(async () => void (application = await Application.start()));
afterEach(() => application.putDevicesAway());
afterAll(() => application?.stop());

/** What the rider can read or hear on the page. */
const shownTexts = (page: Page): Promise<string[]> =>
  page.evaluate(() => {
    const texts = document.body.innerText.split('\n');
    const labels = [...document.querySelectorAll('[aria-label], [placeholder]')].flatMap((element) => [
      element.getAttribute('aria-label') ?? '',
      element.getAttribute('placeholder') ?? '',
    ]);
    return [...texts, ...labels].map((text) => text.trim()).filter((text) => text !== '');
  });

async function expectLanguage(page: Page, locale: string): Promise<void> {
  const texts = await textsOf(locale);
  const shown = await shownTexts(page);
  const leftInEnglish = shown.filter(
    (text) => Object.hasOwn(texts, text) && texts[text] !== text && !Object.values(texts).includes(text),
  );
  expect(leftInEnglish).toEqual([]);
  expect(shown.filter((text) => Object.values(texts).includes(text)).length).toBeGreaterThan(3);
}

it("speaks the browser's language, then the member's, and follows its changes at once", async () => {
  const device = await application.newDevice('phone', { locale: 'de-DE' });
  const page = await device.open();
  await page.getByTestId('usernameInput').waitFor();
  await expectLanguage(page, 'de');

  await signIn(page, 'robin');
  await page.getByRole('button', { name: 'Open menu' }).click();
  await page.getByRole('link', { name: 'Training Plans' }).waitFor();
  // Only the menu's texts are counted, because the screen behind it fills while the rider's data arrives.
  const menuTexts = async () => (await page.getByRole('navigation').innerText()).trim().split(/\s*\n\s*/);
  const english = await menuTexts();

  const { members } = application.service.accounts;
  members.set(1001, { ...members.get(1001)!, Locale: 'fr-FR', Updated: new Date().toISOString() });
  await comeBack(page);
  await page.getByRole('link', { name: (await textsOf('fr-FR'))['Training Plans']! }).waitFor();
  await expectLanguage(page, 'fr-FR');
  expect(await menuTexts()).toHaveLength(english.length);
});

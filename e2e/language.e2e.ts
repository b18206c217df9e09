/*
 * Checks which language the page speaks, where that choice comes from and which catalogues are
 * loaded for it. The tests compare visible texts and labels with the catalogues from textsOf,
 * whose keys are the English sentences. The language comes first from the browser, then from the
 * member in the test service, and at last from the settings. Member data in the service is shared
 * by the tests of this file, so a test that depends on robin's language later sets it itself.
 */
import { Locale } from '@app/core/enumerations';
import { sam } from '@testing/service';
import type { Page } from 'playwright-core';
import { afterAll, afterEach, beforeAll, expect, it } from 'vitest';
import { Application, comeBack, completeAccount, enterCredentials, reload, signIn, waitUntilKept } from './application';
import { button } from './controls';
import { eventually } from './eventually';
import { textsOf } from './texts';

let application: Application;
beforeAll(async () => void (application = await Application.start()));
afterEach(() => application.putDevicesAway());
afterAll(() => application?.stop());

/** What the rider can read or hear on the page. */
const shownTexts = (page: Page): Promise<string[]> =>
  page.evaluate(() => {
    const texts = document.body.innerText.split('\n');
    // Labels and placeholders are not part of innerText, so they are collected separately.
    const labels = [...document.querySelectorAll('[aria-label], [placeholder]')].flatMap((element) => [
      element.getAttribute('aria-label') ?? '',
      element.getAttribute('placeholder') ?? '',
    ]);
    return [...texts, ...labels].map((text) => text.trim()).filter((text) => text !== '');
  });

async function expectLanguage(page: Page, locale: string): Promise<void> {
  const texts = await textsOf(locale);
  const shown = await shownTexts(page);
  // A text counts as left in English if it is a key whose translation differs. Words that are the
  // same in both languages do not count, nor does a text that also serves as the translation of
  // another key.
  const leftInEnglish = shown.filter(
    (text) => Object.hasOwn(texts, text) && texts[text] !== text && !Object.values(texts).includes(text),
  );
  // A card has room for these abbreviations only, in every language.
  expect(leftInEnglish.filter((text) => !['IF', 'KJ(CAL)'].includes(text))).toEqual([]);
  // An empty page would have nothing left in English, so at least four translated texts must be
  // there too.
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
  // Changes robin's record directly in the service, so the page has to learn of the new language
  // from there and not from its own settings.
  members.set(1001, { ...members.get(1001)!, Locale: 'fr-FR', Updated: new Date().toISOString() });
  await comeBack(page);
  await page.getByRole('link', { name: (await textsOf('fr-FR'))['Training Plans']! }).waitFor();
  await expectLanguage(page, 'fr-FR');
  // The words differ between the languages, but the number of menu lines must not, so a missing or
  // doubled entry is noticed.
  expect(await menuTexts()).toHaveLength(english.length);
});

it("gives a new rider the browser's language, and stores it for other devices", async () => {
  const page = await (await application.newDevice('phone', { locale: 'de-DE' })).open();
  await enterCredentials(page, 'sam');
  await page.getByTestId('birth-month').waitFor();
  await expectLanguage(page, Locale.German);
  // The month and the button are found by the text they show, so both are passed in German.
  await completeAccount(page, 'März', (await textsOf(Locale.German))['Continue']);
  await page.getByTestId('onboardingSkip').click();
  await eventually(() => application.service.accounts.members.get(sam.member.Id)?.Locale).toBe(Locale.German);
});

const CHANGED = 'Language successfully changed!';
/**
 * English is left out because its texts are the keys themselves and would not tell one catalogue
 * from another.
 */
const TRANSLATED = Object.values(Locale).filter((locale) => locale !== Locale.English);

/** Looks at the content of the scripts and not at their names, because a catalogue may be bundled into any file. */
async function languagesIn(scripts: string): Promise<Locale[]> {
  const catalogues = await Promise.all(TRANSLATED.map(async (locale) => Object.entries(await textsOf(locale))));
  return TRANSLATED.filter((_, position) => {
    // Short texts could turn up in scripts by chance, so only translated ones of more than 20
    // characters count. With a full sample of 100, at least 51 must be found; an empty sample
    // never counts as a loaded language.
    const sentences = catalogues[position]!.filter(([id, text]) => text !== id && text.length > 20);
    const sample = sentences.slice(0, 100).map(([, text]) => text);
    // Related languages share some sentences, but far fewer than half.
    return sample.filter((text) => scripts.includes(text)).length > sample.length / 2;
  });
}

it("loads only the rider's language, and switches to every other without a network", async () => {
  const { members } = application.service.accounts;
  members.set(1001, { ...members.get(1001)!, Locale: Locale.German, Updated: new Date().toISOString() });
  const device = await application.newDevice('phone', { locale: 'de-DE', serviceWorkers: 'allow' });
  const page = await device.open();
  await signIn(page, 'robin');
  await waitUntilKept(page);

  // The service worker stores every language in the background. The page's own list has what the start waited for.
  const scripts = await page.evaluate(async () => {
    const loaded = performance.getEntriesByType('resource').filter(({ name }) => name.endsWith('.js'));
    // The browser's list holds names but no content, so each script is fetched again for its text.
    // This has to happen before the network is cut.
    return (await Promise.all(loaded.map(async ({ name }) => (await fetch(name)).text()))).join();
  });
  expect(await languagesIn(scripts)).toEqual([Locale.German]);

  await device.context.setOffline(true);
  // With the HTTP cache emptied, the offline reload and the language changes can only use what the
  // service worker has stored.
  await (await device.context.newCDPSession(page)).send('Network.clearBrowserCache');
  await reload(page);
  const german = await textsOf(Locale.German);
  await button(page, german['Open menu']!).click();
  await page.getByRole('navigation').getByText(german['Settings']!).click();

  await page.getByTestId('languagePicker').click();
  // The second language is chosen just to bring up the question, which is then left unanswered.
  await page.getByRole('radio').nth(1).click();
  await page.getByTestId('confirmButton').waitFor();
  // Back leads from the question to the settings, where the languages are chosen below.
  await page.keyboard.press('Escape');

  const shown: string[] = [];
  for (const position of Object.values(Locale).keys()) {
    const before = await page.locator('html').getAttribute('lang');
    await page.getByTestId('languagePicker').click();
    await page.getByRole('radio').nth(position).click();
    // English stands first, and is the only language that asks for no confirmation.
    if (position > 0) await page.getByTestId('confirmButton').click();
    // The selector matches only once the lang attribute has changed, so reading it waits for the
    // switch. This works because each choice differs from the language before it, beginning with
    // English after German.
    const locale = (await page.locator(`html:not([lang="${before}"])`).getAttribute('lang'))!;
    await page.getByText((await textsOf(locale))[CHANGED] ?? CHANGED).waitFor();
    // The old list must be gone before the next round, or its radio buttons would be counted by
    // position there.
    await page.getByRole('radio').first().waitFor({ state: 'detached' });
    shown.push(locale);
  }
  // The order in the picker does not matter here, but each locale must have appeared exactly once.
  expect(shown.toSorted()).toEqual(Object.values(Locale).toSorted());
});

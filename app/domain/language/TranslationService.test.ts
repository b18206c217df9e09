/*
 * Runs the translation service together with a real locale service and message bus, while member,
 * device and connection are MobX observables that the tests change. A change sets off the
 * service's reactions, after which a test waits for `ready` and compares the language, a
 * translated text or the published messages. Translations, Moment's locale and the display time
 * zone are shared by the whole module, so each test calls `start` first to set them anew.
 */
import { displayTimeZone } from '@app/core/dates/displayTimeZone';
import { Locale } from '@app/core/enumerations';
import { MessageBus } from '@app/core/messages/MessageBus';
import { MessageTypes } from '@app/core/messages/MessageTypes';
import { languageCatalogs } from '@app/core/translation/languageCatalogs';
import { LocaleService } from '@app/core/translation/LocaleService';
import { tStr } from '@app/core/translation/tStr';
import { makeAutoObservable, observable, runInAction } from 'mobx';
import moment from 'moment';
import { describe, expect, it, vi } from 'vitest';
import { type LanguageMember, TranslationService } from './TranslationService';

/**
 * `current` is deeply observable, so assigning to its fields in place is enough to trigger the
 * reactions that read `locale` or the time zone.
 */
class Member implements LanguageMember {
  constructor(public current: LanguageMember['current']) {
    makeAutoObservable(this, {}, { autoBind: true });
  }
  /**
   * Needs a member who is signed in: `Object.assign` throws on null.
   */
  update(changes: object): void {
    Object.assign(this.current!, changes);
  }
}

/**
 * The id decides how a change counts: the same id with another locale is a switch, a new id is
 * another rider signing in.
 */
const rider = (locale: Locale | null, id = 1) => ({
  id,
  locale,
  isWorkoutTextHidden: false,
  tzdbIdentifier: 'Europe/Rome',
});

async function start(current: LanguageMember['current'], systemLocale = Locale.English) {
  const member = new Member(current);
  const device = observable({ systemLocale, timezone: 'America/Denver' });
  const bus = new MessageBus();
  const published = { languages: [] as unknown[], switches: [] as unknown[] };
  // Subscribed before the services exist, because the translation service shows its first language
  // from its constructor.
  bus.subscribe(MessageTypes.LocaleChanged, ({ locale }) => published.languages.push(locale));
  bus.subscribe(MessageTypes.TrackedAction, ({ value }) => published.switches.push(value));
  const localeService = new LocaleService(member, device, bus, { log: vi.fn() });
  // Starts offline, so that going online later is a change; the reaction does not run for the
  // initial value.
  const online = observable({ isOnline: false });
  const service = new TranslationService(member, localeService, bus, device, online);
  await localeService.ready;
  return { member, device, localeService, service, published, online };
}

describe('the display language', () => {
  it('is the member’s, else the device’s', async () => {
    const german = await start(rider(Locale.German), Locale.French);
    expect([german.localeService.currentLocale, tStr('Cancel')]).toEqual([Locale.German, 'Abbrechen']);
    expect(german.service.hasInstructionsForCurrentLanguage).toBe(true);
    expect(displayTimeZone()).toBe('Europe/Rome');

    // The first service still lives, but its reactions follow its own member and device, so the
    // time zone set by this second one stands.
    const nobody = await start(null, Locale.French);
    expect([nobody.localeService.currentLocale, tStr('Cancel')]).toEqual([Locale.French, 'Annuler']);
    expect(nobody.published.languages).toEqual([Locale.French]);
    expect(displayTimeZone()).toBe('America/Denver');
  });

  it.each([
    [Locale.Japanese, true],
    [Locale.SpanishLatinAmerica, true],
    [Locale.Spanish, false],
  ])('switched to %s by the member hides the workout texts: %s', async (locale, isHidden) => {
    const { member, localeService, published } = await start(rider(Locale.English));
    member.update({ locale });
    await localeService.ready;
    // The starting language counts as shown but not as a switch, hence two languages and one
    // tracked action.
    expect(published).toEqual({
      languages: [Locale.English, locale],
      switches: [{ action: 'LanguageChanged', value: locale }],
    });
    expect(member.current?.isWorkoutTextHidden).toBe(isHidden);
    // The service only ever sets the flag to true. After Japanese the texts therefore stay hidden
    // in English, and after Spanish they were never hidden.
    member.update({ locale: Locale.English });
    expect(member.current?.isWorkoutTextHidden).toBe(isHidden);
  });

  it('follows a member who signs in, and leaves the workout texts as that member left them', async () => {
    const { member, localeService } = await start(null);
    // The member id goes from undefined to 1, which is no switch by the same member, so the flag
    // stays false although Japanese would otherwise set it.
    runInAction(() => (member.current = rider(Locale.Japanese)));
    await localeService.ready;
    expect(localeService.currentLocale).toBe(Locale.Japanese);
    expect(member.current?.isWorkoutTextHidden).toBe(false);
  });

  it('is the device’s for a new rider, also after one who has another', async () => {
    const { member, localeService } = await start(rider(Locale.German), Locale.French);
    // Signing out is an action of its own, so the reaction sees the state without a member and
    // keeps German. Rider 2 then has a null locale and falls back to the device's French.
    runInAction(() => (member.current = null));
    runInAction(() => (member.current = rider(null, 2)));
    await localeService.ready;
    expect(localeService.currentLocale).toBe(Locale.French);
  });

  it('follows the device when its language changes, and stores the choice with the member', async () => {
    const { member, device, localeService } = await start(rider(Locale.German), Locale.English);
    expect(member.current?.locale).toBe(Locale.German);
    // With a member present, the device's language is written to the member, and the reaction to
    // that locale then shows it.
    runInAction(() => (device.systemLocale = Locale.Italian));
    await localeService.ready;
    expect([member.current?.locale, tStr('Cancel')]).toEqual([Locale.Italian, 'Annulla']);
  });

  it('comes with the connection when its texts could not be loaded', async () => {
    const { member, localeService, online } = await start(rider(Locale.English));
    // Only the first load is rejected; later calls reach the real loader, so the retry can
    // succeed.
    vi.spyOn(languageCatalogs, Locale.French).mockRejectedValueOnce(new TypeError('Failed to fetch'));
    member.update({ locale: Locale.French });
    await localeService.ready;
    expect(localeService.currentLocale).toBe(Locale.English);
    runInAction(() => (online.isOnline = true));
    // Polls, because the retry begins only in a callback after `ready` has resolved.
    await vi.waitFor(() => expect(localeService.currentLocale).toBe(Locale.French));
  });

  it('ends at the last of several quick choices', async () => {
    const { localeService } = await start(null);
    // `map` starts all four changes before any is awaited, so their loads overlap and may finish
    // in any order.
    const choices = [Locale.Korean, Locale.Dutch, Locale.English, Locale.Russian].map((locale) =>
      localeService.onLocaleChange(locale),
    );
    await Promise.all(choices);
    expect([localeService.currentLocale, moment.locale()]).toEqual([Locale.Russian, 'ru']);
  });
});

import moment from 'moment-timezone';
import { Locale } from '../enumerations';

/** The date library's name for each language. The order decides between languages that share a name. */
export const MomentLocale: Readonly<Record<Locale, string>> = {
  [Locale.Chinese]: 'zh-cn',
  [Locale.ChineseTraditional]: 'zh-tw',
  [Locale.Dutch]: 'nl',
  [Locale.English]: 'en',
  [Locale.French]: 'fr',
  [Locale.German]: 'de',
  [Locale.Italian]: 'it',
  [Locale.Japanese]: 'ja',
  [Locale.Korean]: 'ko',
  [Locale.PortugueseBr]: 'pt-br',
  [Locale.PortuguesePt]: 'pt',
  [Locale.Russian]: 'ru',
  [Locale.SpanishLatinAmerica]: 'es',
  [Locale.Spanish]: 'es',
};

export const languagesWithTranslatedWorkoutInstructions: readonly Locale[] = [
  Locale.English,
  Locale.Spanish,
  Locale.German,
  Locale.Dutch,
  Locale.French,
];

/** The language that belongs to the first of the codes that any language has. Codes are compared whole. */
export function findMatchingLanguage(languageCodes: readonly string[]): Locale | undefined {
  const locales = Object.keys(MomentLocale) as Locale[];
  const code = languageCodes.find((candidate) => locales.some((locale) => MomentLocale[locale] === candidate));
  return locales.find((locale) => MomentLocale[locale] === code);
}

const WITH_REGION = ['en-gb', 'zh-cn', 'zh-tw'];
/** Browsers give these zones their former names, which the library's list of a country's zones lacks. */
const FORMER_NAMES = ['America/Indianapolis', 'America/Louisville'];

export const isInUnitedStates = (timeZone: string): boolean =>
  [...moment.tz.zonesForCountry('US'), ...FORMER_NAMES].includes(timeZone);

/** The date library's name for a member's dates: English-speaking members outside the United States get British ones. */
export function toMomentLocale(locale: Locale, timeZone?: string | null): string {
  const isAbroad = !!timeZone && !isInUnitedStates(timeZone);
  const name = locale === Locale.English && isAbroad ? 'en-gb' : locale.replace('_', '-').toLowerCase();
  return WITH_REGION.includes(name) ? name : name.split('-')[0]!;
}

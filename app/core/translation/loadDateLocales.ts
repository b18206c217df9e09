import { Locale } from '../enumerations';

const spanish = () => import('moment/locale/es');
const portuguese = () => import('moment/locale/pt');

/** American English comes with the library. Brazilian dates are shown in both forms of Portuguese. */
const loaders: Readonly<Record<Locale, readonly (() => Promise<unknown>)[]>> = {
  [Locale.Chinese]: [() => import('moment/locale/zh-cn')],
  [Locale.ChineseTraditional]: [() => import('moment/locale/zh-tw')],
  [Locale.Dutch]: [() => import('moment/locale/nl')],
  [Locale.English]: [() => import('moment/locale/en-gb')],
  [Locale.French]: [() => import('moment/locale/fr')],
  [Locale.German]: [() => import('moment/locale/de')],
  [Locale.Italian]: [() => import('moment/locale/it')],
  [Locale.Japanese]: [() => import('moment/locale/ja')],
  [Locale.Korean]: [() => import('moment/locale/ko')],
  [Locale.PortugueseBr]: [() => import('moment/locale/pt-br'), portuguese],
  [Locale.PortuguesePt]: [portuguese],
  [Locale.Russian]: [() => import('moment/locale/ru')],
  [Locale.SpanishLatinAmerica]: [spanish],
  [Locale.Spanish]: [spanish],
};

/** Loads the month names and date patterns of a language. Each of them makes itself the library's global locale. */
export async function loadDateLocales(locale: Locale): Promise<void> {
  await Promise.all(loaders[locale].map((load) => load()));
}

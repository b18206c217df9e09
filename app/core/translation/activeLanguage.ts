import type { Catalog } from '@app/i18n/Catalog';
import { observable, runInAction } from 'mobx';
import moment from 'moment';
import { Locale } from '../enumerations';
import { englishCatalog, languageCatalogs } from './languageCatalogs';
import { loadDateLocales } from './loadDateLocales';
import { MomentLocale } from './locales';

/** The language that every text, number and date is shown in. */
export interface ActiveLanguage {
  readonly locale: Locale;
  readonly catalog: Catalog;
}

const active = observable.box<ActiveLanguage>({ locale: Locale.English, catalog: englishCatalog }, { deep: false });

let wanted = Locale.English;

/** It is observable, so a reaction that reads it runs again when the language changes. */
export const activeLanguage = (): ActiveLanguage => active.get();

/** Loads the language's catalogue and date formats without switching to it. */
export async function loadLanguage(locale: Locale): Promise<ActiveLanguage> {
  const catalog = await languageCatalogs[locale]();
  await loadDateLocales(locale);
  moment.locale(MomentLocale[active.get().locale]);
  return { locale, catalog };
}

/** Loads a language and switches to it, unless another one was asked for meanwhile. */
export async function showLanguage(locale: Locale): Promise<void> {
  wanted = locale;
  const language = await loadLanguage(locale);
  if (wanted === locale) activateLanguage(language);
}

/** Switches texts, numbers and dates in one step. */
export function activateLanguage(language: ActiveLanguage): void {
  moment.locale(MomentLocale[language.locale]);
  runInAction(() => active.set(language));
}

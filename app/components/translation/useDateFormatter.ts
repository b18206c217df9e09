import type { DateTime } from '@app/core/dates/DateTime';
import { displayTimeZone } from '@app/core/dates/displayTimeZone';
import { activeLanguage } from '@app/core/translation/activeLanguage';
import { toMomentLocale } from '@app/core/translation/locales';
import { reaction } from 'mobx';
import moment from 'moment-timezone';
import { useMemo, useSyncExternalStore } from 'react';
import { useSubscribeToLanguageChanges } from './useSubscribeToLanguageChanges';

export interface DateFormatter {
  /** The date library's name for the member's way to write dates. */
  readonly locale: string;
  withLocaleAndTz(date: DateTime, format?: string): string;
  withLocale(date: DateTime, format?: string): string;
  /** A copy in the member's time zone. */
  withTz(date: DateTime): DateTime;
  localeData(): moment.Locale;
}

const subscribeToTimeZone = (redraw: () => void) => reaction(displayTimeZone, redraw);

/**
 * Writes dates in the member's language and time zone. The calling component renders again when either changes.
 *
 * A day is written as 'll', or as 'ddd, ll' where its weekday helps. A pattern such as 'MMM D, YYYY' would put every
 * language into the American order.
 */
export function useDateFormatter(): DateFormatter {
  useSubscribeToLanguageChanges();
  const timeZone = useSyncExternalStore(subscribeToTimeZone, displayTimeZone);
  const language = activeLanguage();
  return useMemo(() => dateFormatter(toMomentLocale(language.locale, timeZone), timeZone), [language, timeZone]);
}

function dateFormatter(locale: string, timeZone: string | null): DateFormatter {
  const withTz = (date: DateTime) => (timeZone ? date.clone().tz(timeZone) : date.clone().local());
  const withLocale = (date: DateTime, format?: string) => date.clone().locale(locale).format(format);
  return {
    locale,
    withTz,
    withLocale,
    withLocaleAndTz: (date, format = 'LL') => withLocale(withTz(date), format),
    localeData: () => moment.localeData(locale),
  };
}

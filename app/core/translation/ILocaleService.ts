import { Token } from '../container/Token';
import type { DateTime } from '../dates/DateTime';
import type { Locale } from '../enumerations';

export interface ILocaleService {
  /** The language on screen. Observable. */
  readonly currentLocale: Locale;
  /** Resolves when the language asked for last is on screen. Never rejects. */
  readonly ready: Promise<void>;
  onLocaleChange(locale: Locale): Promise<void>;
  /** Gives the date, or without one all new dates, the language on screen. */
  updateMomentLocale(date?: DateTime): void;
}

export const ILocaleServiceType = Token.for<ILocaleService>('ILocaleService');

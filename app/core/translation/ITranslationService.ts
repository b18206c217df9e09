import { Token } from '../container/Token';
import type { Locale } from '../enumerations';

/** The language that the rider has chosen. Observable. */
export interface ITranslationService {
  readonly selectedLanguage: Locale;
  setSelectedLanguage(locale: Locale): void;
  /** Whether the instructions inside of workouts exist in it. */
  readonly hasInstructionsForCurrentLanguage: boolean;
}

export const ITranslationServiceType = Token.for<ITranslationService>('ITranslationService');

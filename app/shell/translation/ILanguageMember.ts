import { Token } from '@app/core/container/Token';
import type { Locale } from '@app/core/enumerations';

interface LanguageSettings {
  readonly locale: Locale | null;
  readonly isWorkoutTextHidden: boolean;
}

/** What the choice of the language needs of the member service. Observable. */
export interface ILanguageMember {
  readonly current: (LanguageSettings & { readonly id: number; readonly tzdbIdentifier: string | null }) | null;
  update(changes: Partial<LanguageSettings>): unknown;
}

export const ILanguageMemberType = Token.for<ILanguageMember>('ILanguageMember');

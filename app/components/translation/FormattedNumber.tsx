import { activeLanguage } from '@app/core/translation/activeLanguage';
import { useSubscribeToLanguageChanges } from './useSubscribeToLanguageChanges';

export interface FormattedNumberProps {
  readonly value: number;
  readonly format?: Pick<Intl.NumberFormatOptions, 'minimumFractionDigits' | 'maximumFractionDigits'>;
}

/** A number as the active language writes it. */
export function FormattedNumber({ value, format }: FormattedNumberProps) {
  useSubscribeToLanguageChanges();
  return <>{new Intl.NumberFormat(activeLanguage().locale, format).format(value)}</>;
}

/*
 * Writes a number through the formatter of the active locale. The subscription redraws it on a
 * language change, even when the parent does not render again.
 */
import { activeLanguage } from '@app/core/translation/activeLanguage';
import { type Decimals, numberFormat } from '@app/core/translation/numberFormat';
import { useSubscribeToLanguageChanges } from './useSubscribeToLanguageChanges';

export interface FormattedNumberProps {
  readonly value: number;
  readonly format?: Decimals;
}

/** A number as the active language writes it. */
export function FormattedNumber({ value, format }: FormattedNumberProps) {
  useSubscribeToLanguageChanges();
  return <>{numberFormat(activeLanguage().locale, format).format(value)}</>;
}

import type { ReactNode } from 'react';
import { useSubscribeToLanguageChanges } from './useSubscribeToLanguageChanges';

export interface TranslationProviderProps {
  /** A function, so that a new language draws what it gives anew. */
  readonly children: () => ReactNode;
}

export function TranslationProvider({ children }: TranslationProviderProps) {
  useSubscribeToLanguageChanges();
  return <>{children()}</>;
}

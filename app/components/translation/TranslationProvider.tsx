import { useContainer } from '@app/core/container/useContainer';
import { TranslationService } from '@app/domain/language/TranslationService';
import type { ReactNode } from 'react';
import { useSubscribeToLanguageChanges } from './useSubscribeToLanguageChanges';

export interface TranslationProviderProps {
  /** A function, so that a new language draws what it gives anew. */
  readonly children: () => ReactNode;
}

/** Starts the service that follows the rider's language, and draws what is inside whenever that changes. */
export function TranslationProvider({ children }: TranslationProviderProps) {
  useContainer(TranslationService);
  useSubscribeToLanguageChanges();
  return <>{children()}</>;
}

import { useContainer } from '@app/core/container/useContainer';
import { TranslationService } from '@app/domain/language/TranslationService';
import type { ReactNode } from 'react';
import { useSubscribeToLanguageChanges } from './useSubscribeToLanguageChanges';

export interface TranslationProviderProps {
  /** The children are a function, so that a new language renders them again. */
  readonly children: () => ReactNode;
}

/** Starts the service that follows the rider's language, and renders its children again whenever that changes. */
export function TranslationProvider({ children }: TranslationProviderProps) {
  useContainer(TranslationService);
  useSubscribeToLanguageChanges();
  return <>{children()}</>;
}

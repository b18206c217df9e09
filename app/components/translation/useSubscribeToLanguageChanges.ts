import { activeLanguage } from '@app/core/translation/activeLanguage';
import { reaction } from 'mobx';
import { useSyncExternalStore } from 'react';

const subscribe = (redraw: () => void) => reaction(activeLanguage, redraw);

/** Renders the calling component again when the language changes. An observer component doesn't need it. */
export function useSubscribeToLanguageChanges(): void {
  useSyncExternalStore(subscribe, activeLanguage);
}

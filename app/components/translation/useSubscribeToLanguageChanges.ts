import { activeLanguage } from '@app/core/translation/activeLanguage';
import { reaction } from 'mobx';
import { useSyncExternalStore } from 'react';

const subscribe = (redraw: () => void) => reaction(activeLanguage, redraw);

/** Draws the calling piece again whenever the language changes. A piece that observes does so without it. */
export function useSubscribeToLanguageChanges(): void {
  useSyncExternalStore(subscribe, activeLanguage);
}

import type { ScreenReader } from './ScreenReader';

const KEY = 'screen-reader';
const listeners = new Set<(isEnabled: boolean) => void>();

export const browserScreenReader: ScreenReader = {
  isEnabled: async () => typeof localStorage !== 'undefined' && localStorage.getItem(KEY) === 'on',
  onChange(listener) {
    listeners.add(listener);
    return () => void listeners.delete(listener);
  },
  setEnabled(isEnabled) {
    localStorage.setItem(KEY, isEnabled ? 'on' : 'off');
    for (const listener of listeners) listener(isEnabled);
  },
};

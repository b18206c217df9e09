/** Whether a screen reader is in use. A browser does not tell: it is a setting of the device, off at first. */
export interface ScreenReader {
  isEnabled(): Promise<boolean>;
  /** Returns the function that stops listening. */
  onChange(listener: (isEnabled: boolean) => void): () => void;
  setEnabled(isEnabled: boolean): void;
}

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

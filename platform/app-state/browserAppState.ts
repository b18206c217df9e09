export type AppStateName = 'active' | 'background';

/** Whether the user has the application in front. */
export interface AppState {
  readonly current: AppStateName;
  onChange(listener: (state: AppStateName) => void): () => void;
}

/** Follows the page's visibility, not its focus: a click beside the page doesn't put the application away. */
export const browserAppState: AppState = {
  get current(): AppStateName {
    return document.visibilityState === 'visible' ? 'active' : 'background';
  },

  onChange(listener) {
    const report = () => listener(browserAppState.current);
    document.addEventListener('visibilitychange', report);
    return () => document.removeEventListener('visibilitychange', report);
  },
};

/**
 * Calls the listener when the rider returns from another window, such as the system's settings. Returns a function that
 * unsubscribes.
 */
export function onWindowFocus(listener: () => void): () => void {
  window.addEventListener('focus', listener);
  return () => window.removeEventListener('focus', listener);
}

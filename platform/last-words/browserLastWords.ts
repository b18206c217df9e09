/**
 * Passes a short text to the next page load. It is synchronous, because asynchronous writes do not finish during
 * unload.
 */
export interface LastWords {
  /** Calls `say` for the text whenever the page may be about to unload. */
  onEnd(say: () => string): void;
  /** Returns the text that the previous page left, and clears it. */
  take(): string | null;
}

const KEY = 'last-words';

export const browserLastWords: LastWords = {
  onEnd(say) {
    const save = () => {
      try {
        localStorage.setItem(KEY, say());
      } catch (failure) {
        console.error('the last words of the page did not fit', failure);
      }
    };
    window.addEventListener('pagehide', save);
    // A hidden page may be killed without notice. A visible page that unloads becomes hidden after its other unload
    // events.
    document.addEventListener('visibilitychange', save);
    document.addEventListener('freeze', save);
  },

  take() {
    const words = localStorage.getItem(KEY);
    localStorage.removeItem(KEY);
    return words;
  },
};

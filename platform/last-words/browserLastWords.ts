/** Carries a short text over the end of the page, where nothing gets done any more that takes time. */
export interface LastWords {
  /** Asks for the text whenever the page may be about to go. */
  onEnd(say: () => string): void;
  /** What the page before this one said last. Given once. */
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
    // A hidden page may end without notice. One that is left in front is hidden after everybody heard that it goes.
    document.addEventListener('visibilitychange', save);
  },

  take() {
    const words = localStorage.getItem(KEY);
    localStorage.removeItem(KEY);
    return words;
  },
};

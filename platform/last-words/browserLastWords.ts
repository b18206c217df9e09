import type { LastWords } from './LastWords';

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

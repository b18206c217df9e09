import type { NativeLogEvents } from './NativeLogEvents';

/** A page learns that it is about to go, but never that memory runs short. */
export const browserNativeLogEvents: NativeLogEvents = {
  addListener(event, listener) {
    if (event !== 'EVENT_LOG_ON_DESTROY') return () => {};
    const report = () => listener('The page was closed or reloaded');
    window.addEventListener('pagehide', report);
    return () => window.removeEventListener('pagehide', report);
  },
};

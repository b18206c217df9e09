/** The events that the platform reports for the log. */
export type NativeLogEvent = 'EVENT_LOG' | 'EVENT_LOG_ON_TRIM_MEMORY' | 'EVENT_LOG_ON_DESTROY';

export interface NativeLogEvents {
  addListener(event: NativeLogEvent, listener: (payload: string) => void): () => void;
}

/** A page is told when it is about to close, but never when memory runs short. */
export const browserNativeLogEvents: NativeLogEvents = {
  addListener(event, listener) {
    if (event !== 'EVENT_LOG_ON_DESTROY') return () => {};
    const report = () => listener('The page was closed or reloaded');
    window.addEventListener('pagehide', report);
    return () => window.removeEventListener('pagehide', report);
  },
};

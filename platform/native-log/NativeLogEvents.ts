/** What the machine below the application reports for its log. */
export type NativeLogEvent = 'EVENT_LOG' | 'EVENT_LOG_ON_TRIM_MEMORY' | 'EVENT_LOG_ON_DESTROY';

export interface NativeLogEvents {
  addListener(event: NativeLogEvent, listener: (payload: string) => void): () => void;
}

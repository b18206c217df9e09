import type { AxiosRequestConfig } from 'axios';

export interface RequestTiming {
  /** The milliseconds since the request left. */
  readonly elapsed: () => number;
  /** Whole milliseconds until the answer; set before any sniffer runs. */
  duration?: number;
  /** The sign-in to which the request belongs; aborted once that is over. */
  readonly session: AbortSignal;
  /** The same for each attempt at one change. */
  readonly changeId?: string;
}

declare module 'axios' {
  interface AxiosRequestConfig {
    /** Asks for camel-case JSON. */
    camelCase?: boolean;
    /** Lets a GET be answered from what was received in the last two minutes. */
    cache?: boolean;
    /** Bypasses the cache for this request. With `cache`, the fresh response is stored. */
    forceUpdate?: boolean;
    /** Set by the client. */
    meta?: RequestTiming;
  }
}

/** Cancel a request with an `AbortSignal` as `signal`. */
export type RequestOptions = Omit<
  AxiosRequestConfig,
  'cancelToken' | 'data' | 'method' | 'url' | 'baseURL' | 'meta'
> & {
  /** The session in which the work began that this request is a part of. By default, the current one. */
  readonly session?: AbortSignal;
  /** For a change that is refused when it comes a second time, such as that of a password. */
  readonly isSentOnce?: boolean;
};

/** Headers carry Latin-1 only. Other characters, which a device's name may hold, become question marks. */
export function toHeaderText(text: string): string {
  return text.normalize('NFC').replace(/[^\x20-\x7e\xa0-\xff]/gu, '?');
}

import type { AxiosRequestConfig } from 'axios';

export interface RequestTiming {
  /** Milliseconds of the monotonic clock when the request left. */
  readonly start: number;
  /** Whole milliseconds until the answer; set before any sniffer runs. */
  duration?: number;
  /** Counts the changes of the credentials; tells an answer to earlier ones apart. */
  readonly session: number;
}

declare module 'axios' {
  interface AxiosRequestConfig {
    /** Asks for camel-case JSON. */
    camelCase?: boolean;
    /** Lets a GET be answered from what was received in the last two minutes. */
    cache?: boolean;
    /** Asks the web service in any case. With `cache`, its answer is kept. */
    forceUpdate?: boolean;
    /** Set by the client. */
    meta?: RequestTiming;
  }
}

/** Cancel a request with an `AbortSignal` as `signal`. */
export type RequestOptions = Omit<AxiosRequestConfig, 'cancelToken' | 'data' | 'method' | 'url' | 'baseURL' | 'meta'>;

/** Headers carry Latin-1 only. Other characters, which a device's name may hold, become question marks. */
export function toHeaderText(text: string): string {
  return text.normalize('NFC').replace(/[^\x20-\x7e\xa0-\xff]/gu, '?');
}

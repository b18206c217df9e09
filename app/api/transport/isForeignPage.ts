import type { AxiosResponse } from 'axios';

/** A page that somebody on the way has put in, as a hotel does that wants a login first. The web service answers in JSON. */
export function isForeignPage({ status, headers }: AxiosResponse): boolean {
  return status >= 200 && status < 300 && /^text\/html/i.test(String(headers['content-type']));
}

import axios, { AxiosError, type AxiosResponse } from 'axios';

/** The web service has answered a request, with a status that tells of a failure. */
export function isHttpClientError(error: unknown): error is AxiosError & { response: AxiosResponse } {
  return axios.isAxiosError(error) && error.config !== undefined && error.response !== undefined;
}

export function isTimeOut({ code }: AxiosError): boolean {
  return code === AxiosError.ECONNABORTED || code === AxiosError.ETIMEDOUT;
}

/** No connection to the web service. A time-out or a cancelled request doesn't tell that. */
export function isNetworkError(error: AxiosError): boolean {
  if (error.response || isTimeOut(error)) return false;
  // A browser gives one code for all of them; elsewhere it is the system's own, such as ECONNREFUSED.
  return error.code === AxiosError.ERR_NETWORK || /^E[A-Z]+$/.test(error.code ?? '');
}

/** A page that somebody on the way has put in, as a hotel does that wants a login first. The web service answers in JSON. */
export function isForeignPage({ status, headers }: AxiosResponse): boolean {
  return status >= 200 && status < 300 && /^text\/html/i.test(String(headers['content-type']));
}

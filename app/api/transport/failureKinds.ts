import axios, { AxiosError, type AxiosResponse } from 'axios';

/** The rider who made the request has signed out, or signs in with other credentials now. */
export class SessionEnded extends Error {
  override readonly name = 'SessionEnded';

  constructor() {
    super('The member has signed out meanwhile');
  }
}

/** Whether the web service answered with an error status. */
export function isHttpClientError(error: unknown): error is AxiosError & { response: AxiosResponse } {
  return axios.isAxiosError(error) && error.config !== undefined && error.response !== undefined;
}

/** Whether a request has failed without an answer. The web service may have done what it asked for nevertheless. */
export function isUnanswered(failure: unknown): boolean {
  return !isHttpClientError(failure) && !(failure instanceof SessionEnded);
}

export function isTimeOut({ code }: AxiosError): boolean {
  return code === AxiosError.ECONNABORTED || code === AxiosError.ETIMEDOUT;
}

/** Whether the connection to the web service failed. A time-out or a cancelled request does not count. */
export function isNetworkError(error: AxiosError): boolean {
  if (error.response || isTimeOut(error)) return false;
  // A browser has one code for all connection failures. Node uses the system's codes, such as ECONNREFUSED.
  return error.code === AxiosError.ERR_NETWORK || /^E[A-Z]+$/.test(error.code ?? '');
}

/** Detects a captive portal, such as a hotel's login page. The web service itself always answers in JSON. */
export function isForeignPage({ status, headers }: AxiosResponse): boolean {
  return status >= 200 && status < 300 && /^text\/html/i.test(String(headers['content-type']));
}

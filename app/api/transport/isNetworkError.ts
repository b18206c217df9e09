import { AxiosError } from 'axios';

const TIME_OUTS: readonly (string | undefined)[] = [AxiosError.ECONNABORTED, AxiosError.ETIMEDOUT];

/** No connection to the web service. A time-out or a cancelled request doesn't tell that. */
export function isNetworkError(error: AxiosError): boolean {
  if (error.response || TIME_OUTS.includes(error.code)) return false;
  // A browser gives one code for all of them; elsewhere it is the system's own, such as ECONNREFUSED.
  return error.code === AxiosError.ERR_NETWORK || /^E[A-Z]+$/.test(error.code ?? '');
}

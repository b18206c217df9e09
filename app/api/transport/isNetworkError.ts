import { AxiosError } from 'axios';
import { isTimeOut } from './isTimeOut';

/** No connection to the web service. A time-out or a cancelled request doesn't tell that. */
export function isNetworkError(error: AxiosError): boolean {
  if (error.response || isTimeOut(error)) return false;
  // A browser gives one code for all of them; elsewhere it is the system's own, such as ECONNREFUSED.
  return error.code === AxiosError.ERR_NETWORK || /^E[A-Z]+$/.test(error.code ?? '');
}

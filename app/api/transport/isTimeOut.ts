/*
 * Accepts both codes, as axios's `transitional.clarifyTimeoutError` decides which one a time-out
 * gets.
 */
import { AxiosError } from 'axios';

export function isTimeOut({ code }: AxiosError): boolean {
  return code === AxiosError.ECONNABORTED || code === AxiosError.ETIMEDOUT;
}

import { AxiosError, AxiosHeaders, type AxiosRequestConfig, type AxiosResponse } from 'axios';

function cleanOptions(options: AxiosRequestConfig | undefined): void {
  if (!options) return;
  delete options.data;
  const headers = AxiosHeaders.from(options.headers as AxiosHeaders);
  headers.delete('Authorization');
  options.headers = headers;
}

/**
 * Drops the credentials and the body that were sent from everything that an answer or a failure carries. Whoever
 * receives it may then log it or hand it on whole.
 */
export function forgetSecrets(outcome: AxiosResponse | AxiosError): void {
  cleanOptions(outcome.config);
  // The transport's own request object holds all headers as text.
  delete outcome.request;
  if (outcome instanceof AxiosError && outcome.response) forgetSecrets(outcome.response);
}

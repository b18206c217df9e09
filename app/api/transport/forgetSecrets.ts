import { AxiosError, AxiosHeaders, type AxiosRequestConfig, type AxiosResponse } from 'axios';

function cleanOptions(options: AxiosRequestConfig | undefined): void {
  if (!options) return;
  delete options.data;
  const headers = AxiosHeaders.from(options.headers as AxiosHeaders);
  headers.delete('Authorization');
  options.headers = headers;
}

/** Strips the credentials and the request's body from a response or an error, so that it is safe to log or pass on. */
export function forgetSecrets(outcome: AxiosResponse | AxiosError): void {
  cleanOptions(outcome.config);
  // The transport's own request object holds all headers as text.
  delete outcome.request;
  if (outcome instanceof AxiosError && outcome.response) forgetSecrets(outcome.response);
}

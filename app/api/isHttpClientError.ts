import axios, { type AxiosError, type AxiosResponse } from 'axios';

/** The web service has answered a request, with a status that tells of a failure. */
export function isHttpClientError(error: unknown): error is AxiosError & { response: AxiosResponse } {
  return axios.isAxiosError(error) && error.config !== undefined && error.response !== undefined;
}

import { AxiosHeaders, type AxiosResponse } from 'axios';

/** When the web service answered, as its "Date" header tells. */
export function getServerResponseTimestamp(response: AxiosResponse): string | undefined {
  return AxiosHeaders.from(response.headers as AxiosHeaders)
    .get('date')
    ?.toString();
}

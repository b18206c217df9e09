import type { AxiosResponse } from 'axios';
import type { HttpClient } from './HttpClient';
import type { OnlineService } from './OnlineService';

const UNAVAILABLE = [502, 503, 504];
const STOPPED = 'Error 403 - This web app is stopped.';

/** Marks the web service as unavailable as soon as a response says that it is. */
export function watchAvailability(client: HttpClient, online: OnlineService): void {
  client.addResponseSniffer((response) => {
    if (saysUnavailable(response)) online.setServerIsAvailable(false);
  });
}

function saysUnavailable({ status, data }: AxiosResponse): boolean {
  return UNAVAILABLE.includes(status) || (status === 403 && typeof data === 'string' && data.includes(STOPPED));
}

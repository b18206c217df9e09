import { clockCorrection, followServiceTime, presentTime } from '@app/core/dates/clock';
import type { MessageBus } from '@app/core/messages/MessageBus';
import { trackedAction } from '@app/core/messages/trackedAction';
import { AxiosHeaders, type AxiosResponse } from 'axios';

/** Sets the application's clock by the web service's answers. */
export class ClockDrift {
  constructor(private readonly messageBus: MessageBus) {}

  /** A cached response has a stale date, so only responses fresh from the network may be passed here. */
  manageDrift(response: AxiosResponse): void {
    const { method, url, meta } = response.config;
    const told = getServerResponseTimestamp(response);
    if (!told) {
      console.debug(`Error: Missing Date Header in response, ${method?.toUpperCase()} ${url}`);
      return;
    }
    if (followServiceTime(Date.parse(told), meta?.elapsed()))
      void this.messageBus.publish(trackedAction('HttpClientDrift', clockCorrection() / 1000));
  }
}

/** The web service's time at its answer, in milliseconds; the application's own where the answer tells none. */
export function getServerTime(response: AxiosResponse): number {
  return Date.parse(getServerResponseTimestamp(response) ?? '') || presentTime();
}

/** When the web service answered, as its "Date" header tells. */
export function getServerResponseTimestamp(response: AxiosResponse): string | undefined {
  return AxiosHeaders.from(response.headers as AxiosHeaders)
    .get('date')
    ?.toString();
}

import type { MessageBus } from '@app/core/messages/MessageBus';
import { MessageTypes } from '@app/core/messages/MessageTypes';
import { trackedAction } from '@app/core/messages/trackedAction';
import { AxiosHeaders, type AxiosResponse } from 'axios';
import moment from 'moment';

const TOLERATED_SECONDS = 5;

function setNow(now: () => number): void {
  Object.assign(moment, { now });
}

/** Follows the web service's clock where the device's is wrong: corrected once, and measured again after each activation. */
export class ClockDrift {
  /** The drift last applied, in seconds. It is positive while the web service is ahead. */
  maxDrift = 0;
  driftModified = false;

  constructor(private readonly messageBus: MessageBus) {
    messageBus.subscribe(MessageTypes.AppActivated, () => this.reset());
  }

  /** A cached response has a stale date, so only responses fresh from the network may be passed here. */
  manageDrift(response: AxiosResponse): void {
    if (this.driftModified) return;
    if (!getServerResponseTimestamp(response)) {
      const { method, url } = response.config;
      console.debug(`Error: Missing Date Header in response, ${method?.toUpperCase()} ${url}`);
      return;
    }
    const drift = measureDrift(response) / 1000;
    if (drift !== this.maxDrift && Math.abs(drift) > TOLERATED_SECONDS) this.updateDrift(drift);
  }

  updateDrift(seconds: number): void {
    void this.messageBus.publish(trackedAction('HttpClientDrift', seconds));
    const shift = Math.round(seconds) * 1000;
    setNow(() => Date.now() + shift);
    this.maxDrift = seconds;
    this.driftModified = true;
  }

  private reset(): void {
    setNow(() => Date.now());
    this.maxDrift = 0;
    this.driftModified = false;
  }
}

/**
 * The web service wrote its time at some moment between the request and the end of the answer. On a slow connection these
 * can be a minute apart, which says nothing about the clocks.
 */
function measureDrift(response: AxiosResponse): number {
  const { meta } = response.config;
  const ahead = getServerTime(response) - moment.now();
  return ahead > 0 ? ahead : Math.min(0, ahead + performance.now() - (meta?.start ?? performance.now()));
}

/** The web service's time at its answer, in milliseconds; the device's own where the answer tells none. */
export function getServerTime(response: AxiosResponse): number {
  return Date.parse(getServerResponseTimestamp(response) ?? '') || moment.now();
}

/** When the web service answered, as its "Date" header tells. */
export function getServerResponseTimestamp(response: AxiosResponse): string | undefined {
  return AxiosHeaders.from(response.headers as AxiosHeaders)
    .get('date')
    ?.toString();
}

import { Token } from '@app/core/container/Token';

/** A finished ride changes the readiness colours of the days after it. */
export interface IReadinessWatch {
  /** Waits until the web service has processed the ride, then reloads the colours. */
  refreshAfterRide(rideId: string): Promise<void>;
}

export const IReadinessWatchType = Token.for<IReadinessWatch>('ReadinessWatch');

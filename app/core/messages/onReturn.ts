import { deviceTime } from '../dates/clock';
import type { MessageBus } from './MessageBus';
import { MessageTypes } from './MessageTypes';

/** In milliseconds. After this long, much may have changed elsewhere. */
export const LONG_ABSENCE = 20 * 60_000;

/** Calls the listener whenever the rider comes back to the application. */
export function onReturn(messageBus: MessageBus, listener: (wasAwayLong: boolean) => void): void {
  let leftAt = Infinity;
  messageBus.subscribe(MessageTypes.AppDeactivated, () => (leftAt = Math.min(leftAt, deviceTime())));
  messageBus.subscribe(MessageTypes.AppActivated, () => {
    const wasAwayLong = deviceTime() - leftAt >= LONG_ABSENCE;
    leftAt = Infinity;
    listener(wasAwayLong);
  });
}

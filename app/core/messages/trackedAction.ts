import type { Message } from './Message';
import { MessageTypes } from './MessageTypes';

/** The message that records something a rider or the system did. Publishers must not put secrets into the value. */
export function trackedAction(action: string, value?: unknown): Message<MessageTypes.TrackedAction> {
  return { type: MessageTypes.TrackedAction, value: { action, value } };
}

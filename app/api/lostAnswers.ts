import type { MessageBus } from '@app/core/messages/MessageBus';
import { MessageTypes } from '@app/core/messages/MessageTypes';
import { isUnanswered } from './transport/failureKinds';

/**
 * For a change that the rider makes. If it fails without an answer, the web service may have made it nevertheless, so
 * the device fetches what is true there. Gives the change itself.
 */
export function fetchIfUnanswered<Answer>(bus: MessageBus, change: Promise<Answer>): Promise<Answer> {
  change.catch((failure: unknown) => {
    if (isUnanswered(failure)) void bus.publish({ type: MessageTypes.SyncExecuteFull });
  });
  return change;
}

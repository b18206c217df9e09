import type { MessageBus } from '@app/core/messages/MessageBus';
import { MessageTypes } from '@app/core/messages/MessageTypes';
import { when } from 'mobx';
import type { HttpClient } from './HttpClient';
import type { OnlineService } from './OnlineService';
import { isUnanswered } from './transport/failureKinds';

/** For how many milliseconds the rider waits for the connection after an answer was lost. */
const PATIENCE = 15_000;
/** So long where the rider can simply press again, and sees only a spinner meanwhile. The second ping can still succeed. */
const SHORT_PATIENCE = 6000;

/** For a rider who waits to learn whether a change has arrived. Rejects if the connection does not return soon. */
export const untilReconnected = (online: OnlineService, timeout = PATIENCE) => when(() => online.isOnline, { timeout });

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

/**
 * For a change that the web service makes once, however often it is asked. After a lost answer, it is asked again as soon
 * as the connection has returned. The second answer may lack what the first request has changed, so the device fetches
 * that too.
 */
export async function repeatIfUnanswered<Answer>(
  bus: MessageBus,
  { online, session }: HttpClient,
  change: () => Promise<Answer>,
): Promise<Answer> {
  const wasOnline = online.isOnline;
  try {
    return await change();
  } catch (failure) {
    if (!wasOnline || !isUnanswered(failure)) throw failure;
    await untilReconnected(online, SHORT_PATIENCE);
    session.throwIfAborted();
    const answer = await change();
    void bus.publish({ type: MessageTypes.SyncExecuteFull });
    return answer;
  }
}

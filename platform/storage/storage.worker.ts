import { DISK_FULL } from '@platform/sqlite/SqliteError';
import { StorageHost } from './StorageHost';
import type { AnswerMessage, CallMessage } from './StorageCalls';

const host = new StorageHost();
/** One call after the other, also where one of them has to wait. */
let last: Promise<void> = Promise.resolve();

self.addEventListener('message', ({ data }: MessageEvent<CallMessage>) => {
  last = last.then(() => answer(data));
});

async function answer({ id, name, args }: CallMessage): Promise<void> {
  let message: AnswerMessage;
  try {
    const value = await (host[name] as (...args: readonly unknown[]) => unknown)(...args);
    message = { id, value };
  } catch (failure) {
    const { name: kind, message: text } = failure as Error;
    message = { id, failure: kind === 'QuotaExceededError' ? { message: 'The disk is full', code: DISK_FULL } : { message: text } };
  }
  self.postMessage(message);
}

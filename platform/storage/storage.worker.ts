import { DISK_FULL, SqliteError } from '@platform/sqlite/SqliteError';
import type { AnswerMessage, CallMessage } from './StorageCalls';
import { StorageHost } from './StorageHost';

const host = new StorageHost();
/** Calls run strictly in sequence, even when one of them is asynchronous. */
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
    message = { id, failure: describe(failure as Error) };
  }
  self.postMessage(message);
}

/** Errors lose their class on the way to the page. */
function describe(failure: Error): { readonly message: string; readonly code?: number } {
  if (failure.name === 'QuotaExceededError') return { message: 'The disk is full', code: DISK_FULL };
  return { message: failure.message, code: failure instanceof SqliteError ? failure.code : undefined };
}

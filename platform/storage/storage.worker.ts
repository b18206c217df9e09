import { DISK_FULL, SqliteError } from '@platform/sqlite/SqliteError';
import type { AnswerMessage, CallFailure, CallMessage } from './StorageCalls';
import { isQuotaExceeded, StorageHost } from './StorageHost';
import { StorageUnavailable } from './StorageUnavailable';

/** When an open transaction sends no statement for this many milliseconds, the file calls go on. */
const PATIENCE_WITH_TRANSACTION = 100;

const host = new StorageHost(giveWay);
const waiting: CallMessage[] = [];
let isWorking = false;
let onArrival = () => {};

self.addEventListener('message', ({ data }: MessageEvent<CallMessage>) => {
  waiting.push(data);
  onArrival();
  if (!isWorking) void work();
});

/** Calls run strictly in sequence, even when one of them is asynchronous. */
async function work(): Promise<void> {
  isWorking = true;
  for (let call = waiting.shift(); call; call = waiting.shift()) await answer(call);
  isWorking = false;
}

/**
 * Answers waiting statements in the middle of a file call, so that no small write waits for the files of a whole
 * synchronisation.
 */
async function giveWay(): Promise<void> {
  do {
    if (waiting.length === 0) await arrival(host.isInTransaction ? PATIENCE_WITH_TRANSACTION : 0);
    if (waiting[0]?.name !== 'runStatements') return;
    await answer(waiting.shift()!);
  } while (host.isInTransaction);
}

function arrival(limit: number): Promise<void> {
  return new Promise((resolve) => {
    onArrival = resolve;
    setTimeout(resolve, limit);
  });
}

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

function describe(failure: Error): CallFailure {
  if (isQuotaExceeded(failure)) return { message: 'The disk is full', code: DISK_FULL };
  const { message } = failure;
  if (failure instanceof StorageUnavailable) return { message, obstacle: failure.obstacle };
  return { message, code: failure instanceof SqliteError ? failure.code : undefined };
}

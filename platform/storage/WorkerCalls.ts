/*
 * Turns messages to and from a worker into promises. Each call is stored under a fresh id before
 * it is posted, and the answer with that id settles it, so answers may come in any order. Once
 * ended, an instance stays unusable: the same error rejects what is pending and whatever is called
 * later.
 */
import { SqliteError } from '@platform/sqlite/SqliteError';
import type { AnswerMessage, CallFailure, CallMessage, StorageCalls } from './StorageCalls';
import { StorageUnavailable } from './StorageUnavailable';

interface Waiting {
  resolve(value: never): void;
  reject(failure: Error): void;
}

/** Calls into the storage worker. Should the worker die, every call fails instead of waiting for ever. */
export class WorkerCalls {
  private readonly waiting = new Map<number, Waiting>();
  private lastId = 0;
  private ended: Error | null = null;

  constructor(private readonly worker: Worker) {
    worker.addEventListener('message', ({ data }: MessageEvent<AnswerMessage>) => this.settle(data));
    worker.addEventListener('error', ({ message }) =>
      this.end(`The storage worker failed: ${message || 'it did not load'}`),
    );
  }

  /** Every call has been answered. */
  get isIdle(): boolean {
    return this.waiting.size === 0;
  }

  call<Name extends keyof StorageCalls>(
    name: Name,
    ...args: Parameters<StorageCalls[Name]>
  ): Promise<Awaited<ReturnType<StorageCalls[Name]>>> {
    if (this.ended) return Promise.reject(this.ended);
    return new Promise((resolve, reject) => {
      const id = ++this.lastId;
      this.waiting.set(id, { resolve, reject });
      this.worker.postMessage({ id, name, args } satisfies CallMessage);
    });
  }

  end(reason: string): void {
    // The first reason wins: after a worker error, a later `end('The storage could not be
    // opened')` leaves the earlier message in place.
    this.ended ??= new Error(reason);
    this.worker.terminate();
    for (const { reject } of this.waiting.values()) reject(this.ended);
    this.waiting.clear();
  }

  private settle(answer: AnswerMessage): void {
    // An id that `end` has already cleared finds no entry, and its answer is dropped.
    const call = this.waiting.get(answer.id);
    this.waiting.delete(answer.id);
    if ('failure' in answer) {
      call?.reject(revive(answer.failure));
    } else {
      call?.resolve(answer.value as never);
    }
  }
}

/** Errors lose their class on the way from the worker. */
function revive({ message, code, obstacle }: CallFailure): Error {
  // The obstacle is tested first because such a failure carries no code. A code of 0 would still
  // give a `SqliteError`.
  if (obstacle) return new StorageUnavailable(obstacle);
  return code === undefined ? new Error(message) : new SqliteError(message, code);
}

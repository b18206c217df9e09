import { SqliteError } from '@platform/sqlite/SqliteError';
import type { AnswerMessage, CallMessage, StorageCalls } from './StorageCalls';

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
    this.ended ??= new Error(reason);
    this.worker.terminate();
    for (const { reject } of this.waiting.values()) reject(this.ended);
    this.waiting.clear();
  }

  private settle(answer: AnswerMessage): void {
    const call = this.waiting.get(answer.id);
    this.waiting.delete(answer.id);
    if ('failure' in answer) {
      const { message, code } = answer.failure;
      call?.reject(code === undefined ? new Error(message) : new SqliteError(message, code));
    } else {
      call?.resolve(answer.value as never);
    }
  }
}

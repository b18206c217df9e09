import { WorkerCalls } from './WorkerCalls';

let prepared: WorkerCalls | null = null;

function startWorker(): WorkerCalls {
  return new WorkerCalls(new Worker(new URL('./storage.worker.ts', import.meta.url), { type: 'module' }));
}

/** The engine takes its time to load. Begun early, it does so while the page is still busy with itself. */
export function prepareStorageWorker(): void {
  prepared ??= startWorker();
}

export function takeStorageWorker(): WorkerCalls {
  const worker = prepared ?? startWorker();
  prepared = null;
  return worker;
}

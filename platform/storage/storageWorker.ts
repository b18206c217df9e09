import { WorkerCalls } from './WorkerCalls';

let prepared: WorkerCalls | null = null;

function startWorker(): WorkerCalls {
  return new WorkerCalls(new Worker(new URL('./storage.worker.ts', import.meta.url), { type: 'module' }));
}

/** Starts the worker early, so that the engine loads while the page is still starting. */
export function prepareStorageWorker(): void {
  prepared ??= startWorker();
}

export function takeStorageWorker(): WorkerCalls {
  const worker = prepared ?? startWorker();
  prepared = null;
  return worker;
}

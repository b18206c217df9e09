/*
 * Puts a function on the window that opens the storage's database, wraps it in the application's
 * connection and measures the data layer against an engine in a worker of its own.
 */
import { MobileDbConnection } from '@app/data/connection/MobileDbConnection';
import { loadPackagedFile } from '@platform/packaged-files/loadPackagedFile';
import { openStorage } from '@platform/storage/openStorage';
import { type DatabaseFigures, measureDatabase } from './measureDatabase';
import type { EngineTask, EngineTimes } from './timeEngine';

declare global {
  interface Window {
    measureDatabase(): Promise<DatabaseFigures>;
  }
}

const engine = new Worker(new URL('./engine.worker.ts', import.meta.url), { type: 'module' });

function timeInWorker(task: EngineTask): Promise<EngineTimes> {
  return new Promise((resolve, reject) => {
    // The handlers are replaced with each task, so a second task must wait until the first has
    // answered.
    engine.onmessage = ({ data }: MessageEvent<EngineTimes>) => resolve(data);
    engine.onerror = ({ message }) => reject(new Error(message));
    engine.postMessage(task);
  });
}

window.measureDatabase = async () => {
  const storage = await openStorage();
  const database = await storage.openDatabase('/databases/bench.sqlite', () =>
    loadPackagedFile('www/container.sqlite'),
  );
  return measureDatabase(new MobileDbConnection(database), timeInWorker);
};

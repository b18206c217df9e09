/*
 * Runs every posted task on one engine, opened when the worker starts, and posts its timings back.
 */
import { openEngine } from '../openEngine';
import { type EngineTask, timeEngine } from './timeEngine';

const engine = openEngine();
self.addEventListener('message', ({ data }: MessageEvent<EngineTask>) => {
  engine.then((opened) => self.postMessage(timeEngine(opened, data))).catch(reportError);
});

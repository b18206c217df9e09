import { configure } from 'mobx';
import moment from 'moment';
import { setMaxListeners } from 'node:events';
import { afterAll, vi } from 'vitest';

// All that a rider's sign-out ends listens to one signal, which Node would take for a leak.
setMaxListeners(0);

// The files that share a worker also share its console.
const worker = globalThis as { consoleOfWorker?: Partial<Console> };
Object.assign(console, (worker.consoleOfWorker ??= { ...console }));

/** In milliseconds. What a test waits for by default: a second, as its libraries have it, is too short on a busy machine. */
const PATIENCE = 30_000;

const { waitFor } = vi;
vi.waitFor = (check, options) =>
  waitFor(check, typeof options === 'number' ? options : { timeout: PATIENCE, ...options });

// The log of a failed test has hundreds of lines, in which its warnings would go under. "LOGS=1" shows it.
if (!process.env.LOGS) console.debug = () => {};

afterAll(() => {
  // The next file in this worker loads the application's modules anew, and finds libraries and globals as they were.
  vi.resetModules();
  vi.useRealTimers();
  vi.unstubAllEnvs();
  vi.unstubAllGlobals();
  moment.locale('en');
  // A test whose web service lives in another time has corrected the application's clock.
  Object.assign(moment, { now: () => Date.now() });
  configure({ enforceActions: 'observed' });
  // A service may still log after the last test of a file, and the runner fails if a line is in flight when its worker
  // ends.
  for (const level of ['debug', 'info', 'log', 'warn', 'error'] as const) console[level] = () => {};
});

if (typeof document !== 'undefined') {
  const { configure: configureLibrary, getConfig } = await import('@testing-library/react');
  const { unstable_IdlePriority: Idle, unstable_scheduleCallback: schedule } = await import('scheduler');
  const { asyncWrapper } = getConfig();
  configureLibrary({
    asyncUtilTimeout: PATIENCE,
    // What has appeared reacts to a press only after its effects, which a busy machine runs later than a test goes on.
    asyncWrapper: async (wait) => {
      const result = await asyncWrapper(wait);
      await new Promise<void>((resolve) => void schedule(Idle, () => resolve()));
      return result;
    },
  });
}

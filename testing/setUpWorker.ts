import { setMaxListeners } from 'node:events';
import { vi } from 'vitest';

// The test files of a worker share this module, so it runs once.

// All that a rider's sign-out ends listens to one signal, which Node would take for a leak.
setMaxListeners(0);

// The log of a failed test has hundreds of lines, in which its warnings would go under. "LOGS=1" shows it.
if (!process.env.LOGS) console.debug = () => {};

export const consoleOfWorker = { ...console };

/** In milliseconds. What a test waits for by default: a second, as its libraries have it, is too short on a busy machine. */
const PATIENCE = 30_000;

const { waitFor } = vi;
vi.waitFor = (check, options) =>
  waitFor(check, typeof options === 'number' ? options : { timeout: PATIENCE, ...options });

if (typeof document !== 'undefined') {
  const { configure, getConfig } = await import('@testing-library/react');
  const { unstable_IdlePriority: Idle, unstable_scheduleCallback: schedule } = await import('scheduler');
  const { asyncWrapper } = getConfig();
  configure({
    asyncUtilTimeout: PATIENCE,
    // What has appeared reacts to a press only after its effects, which a busy machine runs later than a test goes on.
    asyncWrapper: async (wait) => {
      const result = await asyncWrapper(wait);
      await new Promise<void>((resolve) => void schedule(Idle, () => resolve()));
      return result;
    },
  });
}

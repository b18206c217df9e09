import { setMaxListeners } from 'node:events';
import { afterAll } from 'vitest';

// All that a rider's sign-out ends listens to one signal, which Node would take for a leak.
setMaxListeners(0);

// The log of a failed test has hundreds of lines, in which its warnings would go under. "LOGS=1" shows it.
if (!process.env.LOGS) console.debug = () => {};

// A service may still log after the last test of a file, and the runner fails if a line is in flight when its worker
// ends.
afterAll(() => {
  for (const level of ['debug', 'info', 'log', 'warn', 'error'] as const) console[level] = () => {};
});

// By default the library waits for one second, which is too short on a busy machine.
if (typeof document !== 'undefined') (await import('@testing-library/react')).configure({ asyncUtilTimeout: 30_000 });

import { afterAll } from 'vitest';

// A service may still log after the last test of a file. The runner fails when a line is on its way as the worker ends.
afterAll(() => {
  for (const level of ['debug', 'info', 'log', 'warn', 'error'] as const) console[level] = () => {};
});

import { expect } from 'vitest';

/**
 * Repeats the reading until the expectation holds, with enough patience for a busy machine. It stands apart from the
 * other helpers because the benchmark and the soak use those outside the test runner.
 */
export const eventually = <Value>(read: () => Value | Promise<Value>) => expect.poll(read, { timeout: 120_000 });

import { afterEach, expect, test, vi } from 'vitest';
import { whenIdle } from './whenIdle';

afterEach(() => {
  vi.useRealTimers();
  vi.restoreAllMocks();
});

test('jobs run one at a time, past one that fails and one that is withdrawn', async () => {
  vi.useFakeTimers();
  vi.spyOn(console, 'error').mockReturnValue();
  const started: string[] = [];
  let failFirst = () => {};
  whenIdle(() => {
    started.push('first');
    return new Promise((_, reject) => (failFirst = () => reject(new Error('Unreadable'))));
  });
  const withdraw = whenIdle(async () => void started.push('second'));
  whenIdle(async () => void started.push('third'));
  await vi.runAllTimersAsync();
  expect(started).toEqual(['first']);

  withdraw();
  failFirst();
  await vi.runAllTimersAsync();
  expect(started).toEqual(['first', 'third']);
});

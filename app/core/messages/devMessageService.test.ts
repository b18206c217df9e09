/*
 * Follows two notes of 5000 milliseconds each through their expiry on a fake clock.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { devMessageService } from './devMessageService';

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

test('each message goes after its own time, and listeners cannot change the list', () => {
  const heard: string[] = [];
  void devMessageService.add({ title: 'first', text: '' });
  vi.advanceTimersByTime(1000);
  void devMessageService.add({ title: 'second', text: '' });
  const stop = devMessageService.subscribe((messages) => {
    heard.push(messages.map(({ title }) => title).join());
    // Empties only the listener's own copy; the later expectations would fail if the service
    // shared its list.
    messages.length = 0;
  });

  // The first note ends at 5000 and the second, added at 1000, at 6000.
  vi.advanceTimersByTime(4000);
  vi.advanceTimersByTime(1000);
  stop();
  void devMessageService.clear();
  expect(heard).toEqual(['first,second', 'second', '']);
});

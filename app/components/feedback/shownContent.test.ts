/*
 * Runs the loading counter on fake timers, first until loading ends and then into the time-out.
 */
import { expect, it, vi } from 'vitest';
import { noteLoading, whenContentIsShown } from './shownContent';

// The second indicator starts as soon as the first ends, so the wait must go on. In the second
// half nothing ends: 4900 ms is still too early, 5100 ms is past the limit.
it('tells that the content is shown once the last indicator has gone, or after five seconds', async () => {
  vi.useFakeTimers();
  const shown = vi.fn();
  const endFirst = noteLoading();
  void whenContentIsShown().then(shown);
  await vi.advanceTimersByTimeAsync(1000);
  endFirst();
  const endSecond = noteLoading();
  await vi.advanceTimersByTimeAsync(1000);
  expect(shown).not.toHaveBeenCalled();
  endSecond();
  await vi.advanceTimersByTimeAsync(100);
  expect(shown).toHaveBeenCalled();

  const late = vi.fn();
  const end = noteLoading();
  void whenContentIsShown().then(late);
  await vi.advanceTimersByTimeAsync(4900);
  expect(late).not.toHaveBeenCalled();
  await vi.advanceTimersByTimeAsync(200);
  expect(late).toHaveBeenCalled();
  end();
});

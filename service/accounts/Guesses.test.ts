/*
 * Checks how long password guesses must wait without really waiting: the mocked delay resolves at
 * once, and the faked clock stands still unless a test advances it.
 */
import { setTimeout as delay } from 'node:timers/promises';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { FREE_GUESSES, Guesses } from './Guesses';

vi.mock('node:timers/promises', () => ({ setTimeout: vi.fn(async () => {}) }));

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

/** How long each of some attempts that begin at once has to wait, or the status with which it is refused. */
async function attempt(guesses: Guesses, name: string, count: number): Promise<unknown[]> {
  const outcomes: unknown[] = [];
  while (outcomes.length < count) {
    vi.mocked(delay).mockClear();
    // Without a pause takeTurn never calls the delay, which counts as 0 here.
    const waited = () => vi.mocked(delay).mock.lastCall?.[0] ?? 0;
    outcomes.push(await guesses.takeTurn(name).then(waited, ({ status }) => status));
  }
  return outcomes;
}

it('makes the guesses for one name wait ever longer, and refuses those that would wait too long', async () => {
  const guesses = new Guesses();
  await attempt(guesses, 'robin', FREE_GUESSES);
  // Pauses of 250, 500, 1000, 2000, 4000 and 8000 add up; another 8000 would make 23,750, beyond
  // the longest wait of 20,000.
  expect(await attempt(guesses, 'robin', 7)).toEqual([250, 750, 1750, 3750, 7750, 15_750, 429]);
  expect(await attempt(guesses, 'noor', 1)).toEqual([0]);
});

it.each<[string, (guesses: Guesses) => void]>([
  ['the right password', (guesses) => guesses.forgive('robin')],
  ['a long pause', () => vi.advanceTimersByTime(16 * 60_000)],
])('begins afresh after %s', async (_event, happen) => {
  const guesses = new Guesses();
  // The last turn now lies 1750 ms ahead, so a remembered name would wait 3750 next.
  await attempt(guesses, 'robin', FREE_GUESSES + 3);
  happen(guesses);
  expect(await attempt(guesses, 'robin', 1)).toEqual([0]);
});

/*
 * Tells a story for each seed under a faked date, and expects no faults.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { tellStory } from './tellStory';

/** `SEEDS=17-20` tells these instead, and `npm run soak -- plans` a thousand. */
const [first, last = first] = (process.env.SEEDS ?? '1-8').split('-').map(Number) as [number, number?];
/**
 * Both ends count: `17-20` gives four seeds, and `5` alone just one.
 */
const seeds = Array.from({ length: last - first + 1 }, (_, index) => first + index);

// Timers stay real, so the service can still wait and answer.
beforeEach(() => void vi.useFakeTimers({ toFake: ['Date'] }));
afterEach(() => void vi.useRealTimers());

it.each(seeds)('a change of the plan leaves what its rider has chosen, with seed %i', async (seed) => {
  const { steps, faults } = await tellStory(seed);
  expect(faults, `These steps of seed ${seed} end in a fault:\n${steps.join('\n')}\n`).toEqual([]);
});

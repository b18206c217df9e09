import { expect, it } from 'vitest';
import { simulate } from './simulate';

/** `SEEDS=17-20` runs these instead, and `npm run soak` a thousand. */
const [first, last = first] = (process.env.SEEDS ?? '1-5').split('-').map(Number) as [number, number?];
const seeds = Array.from({ length: last - first + 1 }, (_, index) => first + index);

/** A simulation that is given up goes on, and would disturb the next. So a busy machine must never reach this limit. */
const LIMIT = { timeout: 1_800_000 };

it.each(seeds)('two riders lose nothing on three devices, with seed %i', LIMIT, async (seed) => {
  const { steps, faults } = await simulate(seed);
  expect(faults, `These steps of seed ${seed} end in a fault:\n${steps.join('\n')}\n`).toEqual([]);
});

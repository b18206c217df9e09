import { expect, it } from 'vitest';
import { liveSeason } from './liveSeason';

/** `SEEDS=3-5` lives these seasons to their end instead, and `npm run soak -- seasons` twelve. */
const { SEEDS } = process.env;
const [first = 0, last = first] = SEEDS?.split('-').map(Number) ?? [];
const seasons = SEEDS
  ? Array.from({ length: last - first + 1 }, (_, index) => ({ seed: first + index, weeks: 24 }))
  : [
      { seed: 1, weeks: 2 },
      { seed: 2, weeks: 3 },
    ];

/** A season that is given up goes on, and would disturb the next. So a busy machine must never reach this limit. */
const LIMIT = { timeout: 3_600_000 };

it.each(seasons)('a rider has nothing to complain about in $weeks weeks, with seed $seed', LIMIT, async (season) => {
  const { diary, complaints } = await liveSeason(season.seed, season.weeks);
  expect(complaints, `Season ${season.seed} came to this:\n${diary.join('\n')}\n`).toEqual([]);
});

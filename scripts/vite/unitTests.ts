import { readFileSync } from 'node:fs';
import { sourceFiles } from './compiledForTests.ts';

const all = sourceFiles.filter((file) => /\.test\.tsx?$/.test(file));

/** A document stays with its worker, and so does what stands in for a module. */
const LEAVES_TRACES = /@vitest-environment|\bvi\.(mock|doMock)\(/;

/** Each of these files gets a worker of its own. */
export const aloneInWorker = all.filter((file) =>
  LEAVES_TRACES.test(readFileSync(new URL(`../../${file}`, import.meta.url), 'utf8')),
);

/**
 * These files take turns in a few workers, which saves them loading every library anew. `testing/setUpTests.ts` cleans up
 * after each.
 */
export const sharingWorkers = all.filter((file) => !aloneInWorker.includes(file));

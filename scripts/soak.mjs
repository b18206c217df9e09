/*
 * Checks the arguments, installs the packages, then runs the chosen part, or all four one after
 * another. The seed parts hand their range to runSeeds, which splits it among child processes,
 * while the kills part loads its TypeScript when it is called. Their results are combined into the
 * exit code.
 */
import { availableParallelism } from 'node:os';
import { ensureChromium } from '../e2e/findChromium.mjs';
import { buildIfChanged } from './build.mjs';
import { installPackages } from './setup.mjs';
import { runSeeds } from './soak/runSeeds.mjs';

const USAGE = `Looks for faults that lose a rider's data, or ruin a season. Without a choice, all parts run. Usage:
  npm run soak -- kills [number] [browsers]          kills the browser in the middle of rides
  npm run soak -- seeds [first-last] [processes]     runs the simulation of testing/simulation with many seeds
  npm run soak -- plans [first-last] [processes]     tells random stories of testing/plans, in which riders edit a plan
  npm run soak -- seasons [first-last] [processes]   lives whole seasons of testing/season, each with another rider`;

const PROCESSES = Math.max(1, availableParallelism() - 2);

const parts = {
  async kills(kills = 200, browsers = 3) {
    ensureChromium();
    buildIfChanged();
    const { importSource } = await import('./importSource.mjs');
    const { soak } = await importSource('scripts/soak/soak.ts');
    return soak(Number(kills), Number(browsers));
  },
  seeds(seeds = '1-1000', processes = PROCESSES) {
    // With 40 seeds a process, the range 1-1000 becomes 25 shares.
    return runSeeds('testing/simulation', seeds, Number(processes), 40);
  },
  plans(seeds = '1-1000', processes = PROCESSES) {
    return runSeeds('testing/plans', seeds, Number(processes), 100);
  },
  seasons(seeds = '1-12', processes = PROCESSES) {
    return runSeeds('testing/season', seeds, Number(processes), 1);
  },
};

// The words are joined by spaces, so seeds 5-20 4 passes and kills 5-20 prints the usage. No words
// at all pass too, as the whole group is optional.
if (!/^(kills( \d+){0,2}|(seeds|plans|seasons)( \d+(-\d+)?( \d+)?)?)?$/.test(process.argv.slice(2).join(' '))) {
  console.error(USAGE);
  process.exit(1);
}
installPackages();
const [choice, ...options] = process.argv.slice(2);
/**
 * A part that fails turns this false for good, but the parts after it still run.
 */
let held = true;
for (const part of choice ? [choice] : ['seeds', 'plans', 'seasons', 'kills'])
  held = (await parts[part](...options)) && held;
process.exitCode = held ? 0 : 1;

import { availableParallelism } from 'node:os';
import { ensureChromium } from '../e2e/findChromium.mjs';
import { buildIfChanged } from './build.mjs';
import { installPackages } from './setup.mjs';
import { runSeeds } from './soak/runSeeds.mjs';

const USAGE = `Looks for faults that lose a rider's data. Without a choice, both halves run. Usage:
  npm run soak -- kills [number] [browsers]        kills the browser in the middle of rides
  npm run soak -- seeds [first-last] [processes]   runs the simulation of testing/simulation with many seeds`;

const halves = {
  async kills(kills = 200, browsers = 3) {
    ensureChromium();
    buildIfChanged();
    const { importSource } = await import('./importSource.mjs');
    const { soak } = await importSource('scripts/soak/soak.ts');
    return soak(Number(kills), Number(browsers));
  },
  seeds(seeds = '1-1000', processes = Math.max(1, availableParallelism() - 2)) {
    const [first, last = first] = seeds.split('-').map(Number);
    return runSeeds(first, last, Number(processes));
  },
};

if (!/^(kills( \d+){0,2}|seeds( \d+(-\d+)?( \d+)?)?)?$/.test(process.argv.slice(2).join(' '))) {
  console.error(USAGE);
  process.exit(1);
}
installPackages();
const [choice, ...options] = process.argv.slice(2);
let held = true;
for (const half of choice ? [choice] : ['seeds', 'kills']) held = (await halves[half](...options)) && held;
process.exitCode = held ? 0 : 1;

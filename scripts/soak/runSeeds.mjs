import { spawn } from 'node:child_process';
import { root } from '../setup.mjs';

/** A process that runs many more runs out of memory, because it never gives back that of its databases. */
const SEEDS_A_PROCESS = 40;

/** Shares the seeds of the simulation among so many processes at a time. Returns whether all of them passed. */
export async function runSeeds(first, last, processes) {
  const shares = [];
  for (let from = first; from <= last; from += SEEDS_A_PROCESS)
    shares.push(`${from}-${Math.min(last, from + SEEDS_A_PROCESS - 1)}`);
  let held = true;
  async function work() {
    for (let share = shares.shift(); share; share = shares.shift()) held = (await run(share)) && held;
  }
  await Promise.all(Array.from({ length: processes }, work));
  return held;
}

function run(SEEDS) {
  const args = ['vitest', 'run', '--project', 'unit', 'testing/simulation'];
  const child = spawn('npx', args, { cwd: root, stdio: 'inherit', env: { ...process.env, SEEDS } });
  return new Promise((resolve) => child.on('exit', (code) => resolve(code === 0)));
}

import { spawn } from 'node:child_process';
import { root } from '../setup.mjs';

/**
 * Shares the seeds of a folder's test among so many processes at a time. Returns whether all of them passed. A process
 * never gives back the memory of its databases, so it runs only `seedsAProcess`.
 */
export async function runSeeds(folder, seeds, processes, seedsAProcess) {
  const [first, last = first] = seeds.split('-').map(Number);
  const shares = [];
  for (let from = first; from <= last; from += seedsAProcess)
    shares.push(`${from}-${Math.min(last, from + seedsAProcess - 1)}`);
  let held = true;
  async function work() {
    for (let share = shares.shift(); share; share = shares.shift()) held = (await run(folder, share)) && held;
  }
  await Promise.all(Array.from({ length: processes }, work));
  return held;
}

function run(folder, SEEDS) {
  const args = ['node_modules/vitest/vitest.mjs', 'run', '--project', 'unit', folder];
  const child = spawn(process.execPath, args, { cwd: root, stdio: 'inherit', env: { ...process.env, SEEDS } });
  return new Promise((resolve) => child.on('exit', (code) => resolve(code === 0)));
}

import { spawn } from 'node:child_process';
import { root } from '../setup.mjs';

/** Shares the seeds of the simulation among several processes. Returns whether all of them passed. */
export async function runSeeds(first, last, processes) {
  const share = Math.ceil((last - first + 1) / processes);
  const runs = [];
  for (let from = first; from <= last; from += share) runs.push(run(`${from}-${Math.min(last, from + share - 1)}`));
  return (await Promise.all(runs)).every((held) => held);
}

function run(SEEDS) {
  const args = ['vitest', 'run', '--project', 'unit', 'testing/simulation'];
  const child = spawn('npx', args, { cwd: root, stdio: 'inherit', env: { ...process.env, SEEDS } });
  return new Promise((resolve) => child.on('exit', (code) => resolve(code === 0)));
}

import { runnerImport } from 'vite';
import { root } from './setup.mjs';

const alias = Object.fromEntries(
  ['app', 'platform', 'service', 'testing'].map((folder) => [`@${folder}`, `${root}${folder}`]),
);

/** Runs a TypeScript module of ours in this process. Vite reads no configuration file for it, so the aliases are given here. */
export async function importSource(path) {
  const { module } = await runnerImport(`${root}${path}`, { root, resolve: { alias }, logLevel: 'error' });
  return module;
}

import { fileURLToPath } from 'node:url';
import type { Plugin } from 'vite';
import { importSource } from '../importSource.mjs';

const MODULE = 'app/data/migrations/allApplied.ts';
const path = fileURLToPath(new URL(`../../${MODULE}`, import.meta.url));

/** Builds in the figure by which a start knows that its database has had every migration. */
export function countedMigrations(): Plugin {
  return {
    name: 'velantor:counted-migrations',
    apply: 'build',
    enforce: 'pre',
    async load(id) {
      if (id !== path) return undefined;
      const { ALL_APPLIED } = await importSource<{ readonly ALL_APPLIED: string }>(MODULE);
      return `export const ALL_APPLIED = ${JSON.stringify(ALL_APPLIED)};`;
    },
  };
}

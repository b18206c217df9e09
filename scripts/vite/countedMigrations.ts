import type { Plugin } from 'vite';
import { importSource } from '../importSource.mjs';
import { root } from '../setup.mjs';

const MODULE = 'app/data/migrations/allApplied.ts';

/** Builds in the figure by which a start knows that its database has had every migration. */
export function countedMigrations(): Plugin {
  return {
    name: 'velantor:counted-migrations',
    apply: 'build',
    enforce: 'pre',
    async load(id) {
      if (id !== root + MODULE) return undefined;
      const { ALL_APPLIED } = await importSource<{ readonly ALL_APPLIED: string }>(MODULE);
      return `export const ALL_APPLIED = ${JSON.stringify(ALL_APPLIED)};`;
    },
  };
}

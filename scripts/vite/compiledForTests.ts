import { createHash } from 'node:crypto';
import { existsSync, readdirSync, readFileSync, rmSync, statSync } from 'node:fs';
import { sep } from 'node:path';
import { fileURLToPath } from 'node:url';

const root = fileURLToPath(new URL('../..', import.meta.url));
const SOURCES = ['app', 'platform', 'service', 'testing', 'scripts', 'assets', 'packaging', 'e2e'];
const CACHES = `${root}node_modules/.vite/compiled-for-tests`;
const DAY = 86_400_000;

export const sourceFiles = SOURCES.flatMap((folder) =>
  readdirSync(`${root}${folder}`, { recursive: true, encoding: 'utf8' }).map(
    (file) => `${folder}/${file.replaceAll(sep, '/')}`,
  ),
).sort();

/**
 * The folder in which tests find modules that an earlier run has compiled. A compiled module names the files that its
 * imports led to, so when any file comes, goes or is renamed, all are compiled anew, into another folder.
 */
export function compiledForTests(): string {
  const known = createHash('sha256').update(readFileSync(`${root}tsconfig.json`));
  // The web service keeps its data among its sources.
  for (const file of sourceFiles) if (/\.(tsx?|mjs|json|txt)$/.test(file)) known.update(`${file}\n`);
  const current = known.digest('hex').slice(0, 16);
  for (const name of existsSync(CACHES) ? readdirSync(CACHES) : []) {
    // Another run may still use a folder of today.
    const isOld = name !== current && Date.now() - statSync(`${CACHES}/${name}`).mtimeMs > DAY;
    if (isOld) rmSync(`${CACHES}/${name}`, { recursive: true, force: true });
  }
  return `${CACHES}/${current}`;
}

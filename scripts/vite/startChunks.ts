import { fileURLToPath } from 'node:url';
import type { Rolldown } from 'vite';

/**
 * The stages of a start, in order. Each stage takes the modules that its roots import and no earlier stage has taken.
 * Stages without a chunk name are left to the bundler.
 */
const STAGES: readonly { readonly chunk: string | null; readonly roots: readonly string[] }[] = [
  { chunk: null, roots: ['shell/start.ts'] },
  { chunk: 'runApplication', roots: ['shell/runApplication.ts'] },
  { chunk: null, roots: ['views/login/LoginView.tsx'] },
  { chunk: 'home', roots: ['views/home/career/CareerView.tsx', 'sync/actions.ts'] },
];

const inApp = (path: string) => fileURLToPath(new URL(`../../app/${path}`, import.meta.url));

/**
 * Puts what every signed-in start loads into a few files. The default splitting makes over seventy, and requesting a
 * small file takes longer than running it.
 */
export function startChunks(): Rolldown.CodeSplittingGroup {
  let chunkOf: ReadonlyMap<string, string | null> | undefined;
  return {
    debugName: 'start',
    includeDependenciesRecursively: false,
    name: (id, context) => (chunkOf ??= assignChunks(context)).get(id),
  };
}

function assignChunks(context: Rolldown.ChunkingContext): ReadonlyMap<string, string | null> {
  const chunkOf = new Map<string, string | null>();
  const assign = (id: string, chunk: string | null) => {
    if (chunkOf.has(id)) return;
    const module = context.getModuleInfo(id);
    if (!module) throw new Error(`${id} is not part of the build`);
    chunkOf.set(id, chunk);
    for (const imported of module.importedIds) assign(imported, chunk);
  };
  for (const { chunk, roots } of STAGES) for (const root of roots) assign(inApp(root), chunk);
  return chunkOf;
}

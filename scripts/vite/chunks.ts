import type { Rolldown } from 'vite';
import { root } from '../setup.mjs';

/**
 * The stages of a start, in order. Each stage takes the modules that its roots import and no earlier stage has taken.
 * Stages without a chunk name are left to the bundler.
 */
const STAGES: readonly { readonly chunk: string | null; readonly roots: readonly string[] }[] = [
  { chunk: null, roots: ['shell/start.ts'] },
  { chunk: 'runApplication', roots: ['shell/runApplication.ts'] },
  { chunk: null, roots: ['views/login/LoginView.tsx'] },
  { chunk: 'home', roots: ['views/home/career/CareerView.tsx', 'sync/actions.ts'] },
  { chunk: 'missedSurvey', roots: ['views/post-ride/missed/MissedSurveyPrompt.tsx'] },
  // A start may lead here instead of home.
  { chunk: 'welcome', roots: ['views/home/onboarding/OnboardingView.tsx', 'views/home/ondeck/OndeckWorkouts.tsx'] },
];

/** For modules that several features use. */
const SHARED = 'shared';

const inApp = (path: string) => `${root}app/${path}`;
const FEATURE = /\/app\/views\/([^/]+)\//;

/**
 * Puts what every signed-in start loads into a few files, and every other screen and panel into one file for each
 * feature. The default splitting makes over two hundred files, and requesting a small file takes longer than running it.
 */
export function chunks(): Rolldown.CodeSplittingGroup {
  let chunkOf: ReadonlyMap<string, string | null> | undefined;
  return {
    debugName: 'features',
    includeDependenciesRecursively: false,
    name: (id, context) => (chunkOf ??= assignChunks(context)).get(id),
  };
}

function assignChunks(context: Rolldown.ChunkingContext): ReadonlyMap<string, string | null> {
  const infoOf = (id: string) => {
    const module = context.getModuleInfo(id);
    if (!module) throw new Error(`${id} is not part of the build`);
    return module;
  };
  const chunkOf = new Map<string, string | null>();
  const assign = (id: string, chunk: string | null) => {
    if (chunkOf.has(id)) return;
    chunkOf.set(id, chunk);
    for (const imported of infoOf(id).importedIds) assign(imported, chunk);
  };
  for (const { chunk, roots } of STAGES) for (const path of roots) assign(inApp(path), chunk);

  // What a service loads on demand may be part of a start too, so it is left to the bundler.
  const onDemand = findOnDemand(inApp('shell/start.ts'), infoOf);
  for (const id of onDemand) if (!FEATURE.test(id)) assign(id, null);
  const inFeatures = new Map<string, string>();
  const visit = (id: string, feature: string) => {
    const known = inFeatures.get(id);
    if (chunkOf.has(id) || known === feature || known === SHARED) return;
    const chunk = known ? SHARED : feature;
    inFeatures.set(id, chunk);
    for (const imported of infoOf(id).importedIds) visit(imported, chunk);
  };
  for (const id of onDemand) {
    const feature = FEATURE.exec(id)?.[1];
    if (feature) visit(id, `${feature}-screens`);
  }
  return new Map([...chunkOf, ...inFeatures]);
}

/** Every module that some other loads on demand. */
function findOnDemand(entry: string, infoOf: (id: string) => Rolldown.ModuleInfo): ReadonlySet<string> {
  const seen = new Set([entry]);
  const onDemand = new Set<string>();
  // A set can grow while it is walked through.
  for (const id of seen) {
    const { importedIds, dynamicallyImportedIds } = infoOf(id);
    for (const imported of dynamicallyImportedIds) onDemand.add(imported);
    for (const imported of [...importedIds, ...dynamicallyImportedIds]) seen.add(imported);
  }
  return onDemand;
}

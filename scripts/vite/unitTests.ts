import { readFileSync } from 'node:fs';
import { sourceFiles } from './compiledForTests.ts';

type Kind = 'alone' | 'document' | 'node';

function kindOf(file: string): Kind {
  const text = readFileSync(new URL(`../../${file}`, import.meta.url), 'utf8');
  // What stands in for a module stays with its worker.
  if (/\bvi\.(mock|doMock)\(/.test(text)) return 'alone';
  return /@vitest-environment document/.test(text) ? 'document' : 'node';
}

/**
 * The test files of a kind. Those that are "alone" get a worker each. The others take turns in a few workers, which saves
 * them loading the application and its libraries anew; a document stays with its worker, so the two kinds never mix.
 */
export const unitTests = (kind: Kind): string[] =>
  sourceFiles.filter((file) => /\.test\.tsx?$/.test(file) && kindOf(file) === kind);

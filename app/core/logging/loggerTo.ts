import type { ITaggedLogger } from './TaggedLogger';

/** A logger for work outside the application and its log: tools, tests. */
export function loggerTo(write: (...values: unknown[]) => void): ITaggedLogger {
  return { tag: '', log: write, logWithIndexing: write, logWithoutIndexing: write };
}

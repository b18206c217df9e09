import { toText } from './TaggedLogger';

const TAG = 'Failure';

/** Failures that are in the log already. */
const known = new WeakSet<Error>();
const warned = new Set<string>();
let write: ((tag: string, message: string) => void) | null = null;

/** Until the log is open, warnings reach only the console. An open one gets each of them once, also if it came before. */
export function connectWarnings(writer: typeof write): void {
  write = writer;
  warned.clear();
}

/**
 * Writes to the log that riders send to support, and warns in the console, where the journeys take a warning for a
 * fault. Name a record by its id: the log must hold nobody's data.
 */
export function logWarning(...values: unknown[]): void {
  console.warn(...values);
  write?.(TAG, values.map(toText).join(' '));
}

/** For what a broken device may send several times a second. Only the first case is logged, with its details. */
export function logWarningOnce(what: string, ...details: unknown[]): void {
  if (warned.has(what)) return;
  warned.add(what);
  logWarning(what, ...details);
}

/** For the place where a failure is handled. It adds nothing if the failure, or its cause, has been logged before. */
export function logFailure(what: string, failure: unknown): undefined {
  for (let each = failure; each instanceof Error; each = each.cause) if (known.has(each)) return;
  if (failure instanceof Error) known.add(failure);
  logWarning(`${what}:`, failure);
}

/** For work that nobody waits for. */
export function logFailureOf(work: Promise<unknown>, what: string): void {
  work.catch((failure: unknown) => logFailure(what, failure));
}

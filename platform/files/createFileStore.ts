/*
 * Turns each file operation into a call described by plain data, hands it to a batcher, and turns
 * the outcome back into a result or a thrown error. Failures arrive as a code and a message, from
 * which a `FileError` is built on the caller's side.
 */
import { CallBatcher } from '@platform/sqlite/CallBatcher';
import { FileError } from './FileError';
import type { FileCall, FileOutcome } from './FileHost';
import type { FileOperations, FileStore } from './FileOperations';

/** The file operations over whatever runs the calls: the worker, or this thread in a test. */
export function createFileStore(run: (calls: readonly FileCall[]) => Promise<readonly FileOutcome[]>): FileStore {
  const calls = new CallBatcher(run);

  const operation = <Name extends keyof FileOperations>(name: Name) =>
    (async (...args: Parameters<FileOperations[Name]>) => {
      const outcome = await calls.call({ operation: name, args } as FileCall);
      // The key is tested and not the value, since a successful call may well answer undefined or
      // null.
      if ('failure' in outcome) throw new FileError(outcome.failure.code, outcome.failure.message);
      return outcome.value;
    }) as FileStore[Name];

  return {
    append: operation('append'),
    write: operation('write'),
    read: operation('read'),
    copy: operation('copy'),
    move: operation('move'),
    remove: operation('remove'),
    find: operation('find'),
    list: operation('list'),
    makeFolder: operation('makeFolder'),
  };
}

import type { LoggerFactory } from './LoggerFactory';
import type { TaggedLogger } from './TaggedLogger';

/** For screen pieces that no container builds: one logger for the tag, made when it is first asked for. */
export function makeSharedLogger(tag: string): (factory: LoggerFactory) => TaggedLogger {
  let logger: TaggedLogger | null = null;
  return (factory) => (logger ??= factory.makeTaggedLogger(tag));
}

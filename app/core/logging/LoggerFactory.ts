import { inject } from '../container/inject';
import { LoggingToMessageBus } from './LoggingToMessageBus';
import { TaggedLogger } from './TaggedLogger';

/** Makes loggers whose tag is known only at run time. */
export class LoggerFactory {
  static readonly singleton = true;

  constructor(private readonly loggingToMessageBus = inject(LoggingToMessageBus)) {}

  makeTaggedLogger(tag: string): TaggedLogger {
    return new TaggedLogger(tag, this.loggingToMessageBus);
  }
}

/** For components, which no container builds: one logger for the tag, made when it is first asked for. */
export function makeSharedLogger(tag: string): (factory: LoggerFactory) => TaggedLogger {
  let logger: TaggedLogger | null = null;
  return (factory) => (logger ??= factory.makeTaggedLogger(tag));
}

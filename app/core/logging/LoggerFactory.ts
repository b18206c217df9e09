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

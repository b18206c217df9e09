import { inject } from '../container/inject';
import { MessageBus } from '../messages/MessageBus';
import { MessageTypes } from '../messages/MessageTypes';

/** Null leaves the choice to whoever reads the log. */
export type IndexingFlag = boolean | null;

/** Every logger sends its lines through this class to the log writer. */
export class LoggingToMessageBus {
  static readonly singleton = true;

  constructor(private readonly messageBus = inject(MessageBus)) {}

  log(tag: string, message: string, indexWithLogEntries: IndexingFlag = null): void {
    this.publish({ type: MessageTypes.WriteLog, tag, message, indexWithLogEntries });
  }

  requestCompleteLogs(): void {
    this.publish({ type: MessageTypes.RequestCompleteLogs });
  }

  startNewLogFile(memberId: number | null): void {
    this.publish({ type: MessageTypes.StartNewLogFile, memberId });
  }

  private publish(message: Parameters<MessageBus['publish']>[0]): void {
    this.messageBus.publish(message).catch((failure: unknown) => console.error('logging failed', failure));
  }
}

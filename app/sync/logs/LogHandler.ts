import { inject } from '@app/core/container/inject';
import { Token } from '@app/core/container/Token';
import type { LogInfo } from '@app/core/logging/LogInfo';
import { MessageBus } from '@app/core/messages/MessageBus';
import { MessageTypes } from '@app/core/messages/MessageTypes';

export interface ILogWriter {
  /** The id of the file being written, or null before the first. */
  getCurrentLogFileName(): string | null;
}

export const ILogWriterType = Token.for<ILogWriter>('ILogWriter');

/** Keeps the log writer's last list of finished files. */
export class LogHandler {
  static readonly singleton = true;
  private logs: readonly LogInfo[] = [];

  constructor(private readonly messageBus = inject(MessageBus)) {
    messageBus.subscribe(MessageTypes.CompleteLogs, ({ logs }) => void (this.logs = logs));
  }

  getCompleteLogs(): readonly LogInfo[] {
    return this.logs;
  }

  removeCompletedLog(log: LogInfo): void {
    this.logs = this.logs.filter((each) => each !== log);
  }

  /** The writer answers with a message, so `getCompleteLogs` gives the new list a little later. */
  requestCompleteLogs(): void {
    void this.messageBus.publish({ type: MessageTypes.RequestCompleteLogs });
  }
}

import { Token } from '../container/Token';
import type { IndexingFlag, LoggingToMessageBus } from './LoggingToMessageBus';

export interface ITaggedLogger {
  readonly tag: string;
  log(...values: unknown[]): void;
  logWithIndexing(...values: unknown[]): void;
  logWithoutIndexing(...values: unknown[]): void;
}

export const ITaggedLoggerType = Token.for<ITaggedLogger>('ITaggedLogger');

/** Writes lines under one tag, as a rule the name of the class that holds it. Never throws to its caller. */
export class TaggedLogger implements ITaggedLogger {
  constructor(
    readonly tag: string,
    private readonly loggingToMessageBus: LoggingToMessageBus,
  ) {}

  log(...values: unknown[]): void {
    this.write(values, null);
  }

  // The flags look swapped, but readers of the log files rely on them as they are.
  logWithIndexing(...values: unknown[]): void {
    this.write(values, false);
  }

  logWithoutIndexing(...values: unknown[]): void {
    this.write(values, true);
  }

  private write(values: unknown[], indexWithLogEntries: IndexingFlag): void {
    console.debug(this.tag, ...values);
    this.loggingToMessageBus.log(this.tag, values.map(toText).join(' '), indexWithLogEntries);
  }
}

export function toText(value: unknown): string {
  if (value === null || value === undefined) return '';
  // oxlint-disable-next-line typescript/no-base-to-string -- Only primitives, functions and errors come here.
  if (typeof value !== 'object' || value instanceof Error) return String(value);
  try {
    return JSON.stringify(value) ?? '';
  } catch {
    return Object.prototype.toString.call(value);
  }
}

/** A logger for work outside the application and its log: tools, tests. */
export function loggerTo(write: (...values: unknown[]) => void): ITaggedLogger {
  return { tag: '', log: write, logWithIndexing: write, logWithoutIndexing: write };
}

import { inject } from '@app/core/container/inject';
import { utcNow } from '@app/core/dates/DateTime';
import type { Locale } from '@app/core/enumerations';
import { connectWarnings } from '@app/core/logging/failures';
import {
  generateLogFileId,
  generateLogFileName,
  LOG_FOLDER,
  parseNameAndPartitionFromLogFile,
} from '@app/core/logging/logFileNames';
import type { IndexingFlag } from '@app/core/logging/LoggingToMessageBus';
import type { LogInfo } from '@app/core/logging/LogInfo';
import { redactSecrets } from '@app/core/logging/redactSecrets';
import { MessageBus } from '@app/core/messages/MessageBus';
import { MessageTypes } from '@app/core/messages/MessageTypes';
import { SystemInfoProvider } from '@app/core/system/SystemInfoProvider';
import { FileSystem } from '@app/data/files/FileSystem';
import { browserLastWords, type LastWords } from '@platform/last-words/browserLastWords';
import { LogFile, type UnconfirmedLines } from './LogFile';

export const maxLogFileSize = 5 * 1024 * 1024;

const WRITER_TAG = 'FileLogger';

/**
 * Writes every published log line into the current log file. Only a line that the disk refuses is lost: files are
 * switched synchronously, and lines that are not confirmed when the page unloads are added at the next start.
 */
export class LoggingFromMessageBus {
  static readonly singleton = true;

  private file: LogFile | null = null;
  /** The current file, and earlier ones with lines on their way to the disk. */
  private busyFiles: LogFile[] = [];
  private currentPartition: string | null = null;
  private currentLocale: Locale;
  /** A hidden page may be ended without notice, and its timers are up to a minute late. So its lines do not wait. */
  private isHidden = false;

  constructor(
    private readonly systemInfo = inject(SystemInfoProvider),
    private readonly messageBus = inject(MessageBus),
    private readonly fileSystem = inject(FileSystem),
    private readonly lastWords: LastWords = browserLastWords,
  ) {
    this.currentLocale = systemInfo.systemLocale;
    messageBus.subscribe(MessageTypes.WriteLog, ({ tag, message, indexWithLogEntries }) =>
      this.write(tag, message, indexWithLogEntries),
    );
    messageBus.subscribe(MessageTypes.StartNewLogFile, ({ memberId }) => this.startNewLogFile(memberId));
    messageBus.subscribe(MessageTypes.RequestCompleteLogs, () => this.attempt(this.publishCompleteLogs()));
    messageBus.subscribe(MessageTypes.LocaleChanged, ({ locale }) => this.changeLocale(locale));
    messageBus.subscribe(MessageTypes.DidLogin, ({ id }) => this.changePartition(String(id)));
    messageBus.subscribe(MessageTypes.DidLogout, () => this.changePartition(null));
    messageBus.subscribe(MessageTypes.AppActivated, () => (this.isHidden = false));
    messageBus.subscribe(MessageTypes.AppDeactivated, () => {
      this.isHidden = true;
      this.file?.handOver();
    });
  }

  /** Lines published before this are in no file. */
  init(): void {
    this.attempt(this.addUnconfirmedLines(this.lastWords.take()));
    this.lastWords.onEnd(() => JSON.stringify(this.busyFiles.map((file) => file.unconfirmedLines)));
    this.startNewLogFile();
    connectWarnings((tag, message) => this.write(tag, message, null));
  }

  /** For a tab that has lost the files. Further lines are ignored. */
  stop(): void {
    this.file?.handOver();
    this.file = null;
  }

  /** The id of the file being written, or null before the first. */
  getCurrentLogFileName(): string | null {
    return this.file?.id ?? null;
  }

  async getCompletedLogs(): Promise<LogInfo[]> {
    const paths = await this.fileSystem.getFiles(LOG_FOLDER);
    return paths
      .map((path) => ({ ...parseNameAndPartitionFromLogFile(path), path }))
      .filter(({ name }) => name !== this.file?.id);
  }

  /** If nobody is signed in, the lines so far are attributed to the given member. */
  startNewLogFile(memberId: number | null = null): void {
    const previous = this.file;
    const id = generateLogFileId();
    if (previous) {
      this.append(previous, WRITER_TAG, `Logging will continue in log file ${id}`, false);
      previous.handOver();
    }

    this.attempt(this.fileSystem.mkdir(LOG_FOLDER));
    this.file = new LogFile(id, this.currentPartition, this.fileSystem);
    this.busyFiles = [...this.busyFiles.filter((file) => file.isBusy), this.file];
    this.append(this.file, WRITER_TAG, this.describeSystem(), null);
    if (!previous) return;
    this.append(this.file, WRITER_TAG, `Logging continued from log file ${previous.id}`, false);
    const owner = this.currentPartition ?? memberId;
    if (owner) this.giveToMember(previous, String(owner));
  }

  private write(tag: string, message: string, flag: IndexingFlag): void {
    if (!this.file) return;
    this.append(this.file, tag, message, flag);
    if (this.file.size >= maxLogFileSize) this.startNewLogFile();
  }

  private append(file: LogFile, tag: string, message: string, flag: IndexingFlag): void {
    file.append(formatLine(tag, redactSecrets(message), flag));
    if (this.isHidden) file.handOver();
  }

  /** Some of the lines that the previous page handed over may have reached the disk after all. */
  private async addUnconfirmedLines(lastWords: string | null): Promise<void> {
    for (const { path, position, text } of JSON.parse(lastWords ?? '[]') as UnconfirmedLines[]) {
      const length = (await this.fileSystem.exists(path)) ? await this.fileSystem.getLength(path) : 0;
      const bytes = new TextEncoder().encode(text);
      const isMissing = position <= length && length < position + bytes.length;
      if (isMissing) await this.fileSystem.append(path, bytes.subarray(length - position));
    }
  }

  /** Lines that were logged before a sign-in are attributed to the member who signed in. */
  private giveToMember({ id, name }: LogFile, partition: string): void {
    if (name !== generateLogFileName(id, null)) return;
    const memberName = generateLogFileName(id, partition);
    this.attempt(this.fileSystem.rename(`${LOG_FOLDER}/${name}`, `${LOG_FOLDER}/${memberName}`));
  }

  /** Logging never waits for the disk and never throws, so file operations run in the background. */
  private attempt(operation: Promise<unknown>): void {
    operation.catch((failure: unknown) => console.error('the log could not be written', failure));
  }

  private changePartition(partition: string | null): void {
    this.currentPartition = partition;
    this.startNewLogFile();
  }

  private changeLocale(locale: Locale): void {
    this.write(WRITER_TAG, `Locale changed from ${this.currentLocale} to ${locale}`, false);
    this.currentLocale = locale;
  }

  private async publishCompleteLogs(): Promise<void> {
    const logs = await this.getCompletedLogs();
    await this.messageBus.publish({ type: MessageTypes.CompleteLogs, logs });
  }

  private describeSystem(): string {
    const info = this.systemInfo;
    const facts = {
      channel: info.appChannel,
      commit: info.gitCommitHash,
      culture: `${info.systemLocale};${this.currentLocale}`,
      device: `${info.deviceName}; ${info.deviceIdiom}`,
      os: info.os,
      platform: info.platform,
      version: info.appVersion,
      timezone: info.timezone,
    };
    const escape = (value: string) => value.replaceAll('\n', '[nl]').replaceAll('\t', '[tab]');
    return Object.entries(facts)
      .map(([key, value]) => `${key}:${escape(value)}`)
      .join(', ');
  }
}

function formatLine(tag: string, message: string, flag: IndexingFlag): string {
  const mark = flag === null ? '?' : flag ? '+' : '-';
  const time = utcNow().local().format('MM/DD/YYYY hh:mm:ss.SSS A');
  return `${mark} ${time}\t(Thread 1)\t${tag}\t${message}\n`;
}

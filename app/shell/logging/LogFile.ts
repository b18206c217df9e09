import { generateLogFileName, LOG_FOLDER } from '@app/core/logging/logFileNames';
import type { FileSystem } from '@app/data/files/FileSystem';

/** Lines of this many milliseconds travel to the disk together. */
export const LINE_PAUSE = 250;

export interface UnconfirmedLines {
  readonly path: string;
  /** Where in the file the text belongs, in bytes. */
  readonly position: number;
  readonly text: string;
}

/** One log file while it is written. */
export class LogFile {
  readonly name: string;
  /** In bytes, with the lines that are still on their way. */
  size = 0;
  private confirmedSize = 0;
  private readonly unconfirmed: string[] = [];
  private readonly waiting: Uint8Array[] = [];
  private timer: ReturnType<typeof setTimeout> | undefined;

  constructor(
    readonly id: string,
    partition: string | null,
    private readonly fileSystem: FileSystem,
  ) {
    this.name = generateLogFileName(id, partition);
  }

  get isBusy(): boolean {
    return this.unconfirmed.length > 0;
  }

  get unconfirmedLines(): UnconfirmedLines {
    return { path: this.path, position: this.confirmedSize, text: this.unconfirmed.join('') };
  }

  append(line: string): void {
    const bytes = new TextEncoder().encode(line);
    this.size += bytes.length;
    this.unconfirmed.push(line);
    this.waiting.push(bytes);
    this.timer ??= setTimeout(() => this.handOver(), LINE_PAUSE);
  }

  /** Hands the lines that are waiting to the file service. What is asked of it next finds them in the file. */
  handOver(): void {
    clearTimeout(this.timer);
    this.timer = undefined;
    for (const bytes of this.waiting.splice(0)) this.write(bytes);
  }

  private write(bytes: Uint8Array): void {
    this.fileSystem.append(this.path, bytes).then(
      () => {
        this.unconfirmed.shift();
        this.confirmedSize += bytes.length;
      },
      (failure: unknown) => {
        this.unconfirmed.shift();
        console.error('a log line was lost', failure);
        // On a full disk the folder itself may be missing; there may be room for it by now.
        this.fileSystem.mkdir(LOG_FOLDER).catch(() => {});
      },
    );
  }

  private get path(): string {
    return `${LOG_FOLDER}/${this.name}`;
  }
}

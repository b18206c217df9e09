import type { Container } from '@app/core/container/Container';
import { MobileDbConnection } from '@app/data/connection/MobileDbConnection';
import { FileSystem } from '@app/data/files/FileSystem';
import { MobileFileSystem } from '@app/data/files/MobileFileSystem';
import { FileError } from '@platform/files/FileError';
import { DISK_FULL, SqliteError } from '@platform/sqlite/SqliteError';
import type { TestDisk } from './testDevice';

const never = () => new Promise<never>(() => {});

/**
 * Wraps the disk of one run of the application. It can report that the disk is full, and end the run at a chosen write.
 */
export class FaultyDisk {
  isFull = false;
  hasEnded = false;
  private writesLeft = Infinity;
  private onEnd = () => {};

  constructor(private readonly disk: TestDisk) {}

  /** Pass this as the `configure` option of a test device. */
  readonly bindTo = (container: Container): void => {
    const { handle, storage } = this.disk;
    const { files } = storage;
    const noRoomForFile = () => new FileError('ENOSPC', 'The disk is full');
    const noRoomForRow = () => new SqliteError('database or disk is full', DISK_FULL);
    container.rebind(FileSystem).toConstant(
      new MobileFileSystem({
        ...files,
        write: (...args) => this.write(() => files.write(...args), noRoomForFile),
        remove: (...args) => this.write(() => files.remove(...args), noRoomForFile),
        // The real store writes a line whole or not at all. This one leaves part of a line, because the application
        // must not rely on that.
        append: (path, pieces) =>
          this.write(
            () => files.append(path, pieces),
            noRoomForFile,
            () => files.append(path, [pieces[0]!.subarray(0, 3)]),
          ),
      }),
    );
    container.rebind(MobileDbConnection).toConstant(
      new MobileDbConnection({
        execute: (sql, params) =>
          /^\s*SELECT/i.test(sql)
            ? handle.execute(sql, params)
            : this.write(() => handle.execute(sql, params), noRoomForRow),
        transaction: (run) => this.write(() => handle.transaction(run), noRoomForRow),
        close: () => handle.close(),
      }),
    );
  };

  /** Lets this many writes through, after which every write hangs for ever. Resolves when the first one hangs. */
  endAfter(writes: number): Promise<void> {
    this.writesLeft = writes;
    return new Promise((resolve) => (this.onEnd = resolve));
  }

  private async write<T>(whole: () => Promise<T>, noRoom: () => Error, torn?: () => Promise<unknown>): Promise<T> {
    if (this.hasEnded) return never();
    if (this.isFull) throw noRoom();
    if (this.writesLeft-- > 0) return whole();
    this.hasEnded = true;
    await torn?.();
    this.onEnd();
    return never();
  }
}

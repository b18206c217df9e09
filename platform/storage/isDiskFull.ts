import { FileError } from '@platform/files/FileError';
import { DISK_FULL, SqliteError } from '@platform/sqlite/SqliteError';

/** Whether a write to a file or to a database failed because the disk is full, which the rider can change. */
export function isDiskFull(failure: unknown): boolean {
  if (failure instanceof SqliteError) return failure.code === DISK_FULL;
  return failure instanceof FileError && failure.code === 'ENOSPC';
}

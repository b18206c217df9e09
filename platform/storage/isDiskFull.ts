import { FileError } from '@platform/files/FileError';
import { DISK_FULL, SqliteError } from '@platform/sqlite/SqliteError';

/** Whether something failed because the disk is full, which the rider can change. */
export function isDiskFull(failure: unknown): boolean {
  if (failure instanceof SqliteError) return failure.code === DISK_FULL;
  if (failure instanceof FileError) return failure.code === 'ENOSPC';
  return failure instanceof Error && isDiskFull(failure.cause);
}

import { DISK_FULL } from '@platform/sqlite/SqliteError';

/** Whether a write to a file or to a database failed for want of space: something that the rider can mend. */
export function isDiskFull(failure: unknown): boolean {
  const code = (failure as { code?: unknown } | null)?.code;
  return code === DISK_FULL || code === 'ENOSPC';
}

import { presentTime } from '../dates/clock';
import { UNIX_TO_NET_TIMESTAMP } from '../dates/ticks';
import type { LogInfo } from './LogInfo';

export const LOG_FOLDER = 'log';
export const LOG_EXTENSION = '.log';

/** The time and five random digits: ids sort by creation time. */
export function generateLogFileId(): string {
  return `${presentTime() + UNIX_TO_NET_TIMESTAMP}${Math.floor(10_000 + Math.random() * 90_000)}`;
}

/** "<id>.log" while nobody is signed in, "<id>_<member id>.log" for a member's lines. */
export function generateLogFileName(id: string, partition: string | null): string {
  const owner = partition?.replace(/[^\dA-Za-z-]/g, '');
  return owner ? `${id}_${owner}${LOG_EXTENSION}` : `${id}${LOG_EXTENSION}`;
}

/** Device logs lie in folders of their own, and their names begin with the kind of device. */
export function parseNameAndPartitionFromLogFile(path: string): Omit<LogInfo, 'path'> {
  const [fileName = '', folder = ''] = path.split('/').reverse();
  const pieces = fileName.split('.')[0]!.split('_');
  if (folder === LOG_FOLDER) return { name: pieces[0]!, partition: pieces[1] ?? null, type: null };
  const type = pieces[0] === 'bluegiga' ? 'ble/bluegiga' : folder;
  return { name: pieces[1] ?? '', partition: pieces[2] ?? null, type };
}

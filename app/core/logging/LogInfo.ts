/** One finished log file. */
export interface LogInfo {
  readonly name: string;
  /** The id of the member whose lines it holds, or null. */
  readonly partition: string | null;
  /** The full path. */
  readonly path: string;
  /** The kind of device log, for files kept in another folder. */
  readonly type: string | null;
}

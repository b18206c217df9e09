export const DISK_FULL = 13;
/** The engine, or a connection to it, was used in a way that makes no sense. */
export const MISUSE = 21;

/** A failure of the engine. `code` is SQLite's primary result code; 19 says that a constraint was broken. */
export class SqliteError extends Error {
  override readonly name = 'SqliteError';

  constructor(
    message: string,
    readonly code: number,
  ) {
    super(message);
  }
}

export type FileErrorCode = 'ENOENT' | 'EEXIST' | 'EISDIR' | 'ENOTDIR' | 'EINVAL' | 'ENOSPC' | 'EIO';

/** A failed file operation. `code` tells why: 'ENOENT' when nothing is there, 'ENOSPC' when the disk is full. */
export class FileError extends Error {
  override readonly name = 'FileError';

  constructor(
    readonly code: FileErrorCode,
    message: string,
  ) {
    super(message);
  }
}

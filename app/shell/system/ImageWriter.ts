/*
 * Writes a PNG, handed over as base64 text, through the injected file system or one passed for a
 * single call.
 */
import { inject } from '@app/core/container/inject';
import { FileSystem } from '@app/data/files/FileSystem';
import type { IImageWriter } from '@app/data/files/IImageWriter';

export class ImageWriter implements IImageWriter {
  constructor(private readonly fileSystem = inject(FileSystem)) {}

  writePng(path: string, data: string, files: Pick<FileSystem, 'write'> = this.fileSystem): Promise<void> {
    return files.write(path, data, 'base64');
  }
}

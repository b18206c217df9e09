import { inject } from '@app/core/container/inject';
import type { IImageWriter } from '@app/core/tools/IImageWriter';
import { FileSystem } from '@app/data/files/FileSystem';

export class ImageWriter implements IImageWriter {
  constructor(private readonly fileSystem = inject(FileSystem)) {}

  writePng(path: string, data: string, files: Pick<FileSystem, 'write'> = this.fileSystem): Promise<void> {
    return files.write(path, data, 'base64');
  }
}

/*
 * Stores PNG images through the injected file system, or through another writer passed with the
 * call.
 */
import { inject } from '@app/core/container/inject';
import { Token } from '@app/core/container/Token';
import { FileSystem } from './FileSystem';

export const IImageWriterType = Token.for<ImageWriter>('IImageWriter');

export class ImageWriter {
  constructor(private readonly fileSystem = inject(FileSystem)) {}

  /** The image is given as Base64 text. */
  writePng(path: string, data: string, files: Pick<FileSystem, 'write'> = this.fileSystem): Promise<void> {
    // With 'base64' the file receives the decoded bytes, not the text.
    return files.write(path, data, 'base64');
  }
}

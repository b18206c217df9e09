import { Token } from '@app/core/container/Token';
import type { FileSystem } from './FileSystem';

export interface IImageWriter {
  /** The image is given as Base64 text. */
  writePng(path: string, data: string, files?: Pick<FileSystem, 'write'>): Promise<void>;
}

export const IImageWriterType = Token.for<IImageWriter>('IImageWriter');

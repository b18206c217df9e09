import { Token } from '../container/Token';

interface ImageFiles {
  write(path: string, content: string, encoding: 'base64'): Promise<void>;
}

export interface IImageWriter {
  /** The image is given as Base64 text. */
  writePng(path: string, data: string, files?: ImageFiles): Promise<void>;
}

export const IImageWriterType = Token.for<IImageWriter>('IImageWriter');

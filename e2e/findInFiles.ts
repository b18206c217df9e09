import { readdir, readFile } from 'node:fs/promises';
import { join } from 'node:path';

/** The forms in which the text may appear in a file: UTF-8, UTF-16, and inside Base64, as in a Basic token. */
export function encodingsOf(text: string): Buffer[] {
  const bytes = Buffer.from(text);
  const inBase64 = [0, 1, 2].map((before) => {
    const encoded = Buffer.concat([Buffer.alloc(before), bytes]).toString('base64');
    // The characters at either end depend on the neighbouring bytes, so they are cut off.
    return encoded.slice(Math.ceil((before * 8) / 6), Math.floor(((before + bytes.length) * 8) / 6));
  });
  return [text, ...inBase64].flatMap((form) => [Buffer.from(form), Buffer.from(form, 'utf16le')]);
}

/** The files below the folder that hold the text or the bytes. */
export async function findInFiles(folder: string, wanted: string | Buffer): Promise<string[]> {
  const encodings = typeof wanted === 'string' ? encodingsOf(wanted) : [wanted];
  const found: string[] = [];
  const search = async (parent: string) => {
    for (const entry of (await unlessGone(readdir(parent, { withFileTypes: true }))) ?? []) {
      const path = join(parent, entry.name);
      if (entry.isDirectory()) await search(path);
      const content = entry.isFile() ? await unlessGone(readFile(path)) : null;
      if (content && encodings.some((encoding) => content.includes(encoding))) found.push(path);
    }
  };
  await search(folder);
  return found;
}

/** A running browser deletes files and folders while they are being searched. */
const unlessGone = <T>(reading: Promise<T>): Promise<T | null> =>
  reading.catch((error: NodeJS.ErrnoException) => (error.code === 'ENOENT' ? null : Promise.reject(error)));

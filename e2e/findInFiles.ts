import { readdir, readFile } from 'node:fs/promises';
import { join } from 'node:path';

/** The text as it may stand in a file: plain, in two bytes a sign, and inside any Base64 text, as a Basic token is. */
export function encodingsOf(text: string): Buffer[] {
  const bytes = Buffer.from(text);
  const inBase64 = [0, 1, 2].map((before) => {
    const encoded = Buffer.concat([Buffer.alloc(before), bytes]).toString('base64');
    // The signs at either end also depend on what stands beside the text.
    return encoded.slice(Math.ceil((before * 8) / 6), Math.floor(((before + bytes.length) * 8) / 6));
  });
  return [text, ...inBase64].flatMap((form) => [Buffer.from(form), Buffer.from(form, 'utf16le')]);
}

/** The files below the folder that hold the text or the bytes. */
export async function findInFiles(folder: string, wanted: string | Buffer): Promise<string[]> {
  const encodings = typeof wanted === 'string' ? encodingsOf(wanted) : [wanted];
  const found: string[] = [];
  for (const entry of await readdir(folder, { recursive: true, withFileTypes: true })) {
    if (!entry.isFile()) continue;
    const path = join(entry.parentPath, entry.name);
    const content = await readFile(path);
    if (encodings.some((encoding) => content.includes(encoding))) found.push(path);
  }
  return found;
}

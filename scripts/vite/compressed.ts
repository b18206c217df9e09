/*
 * After a build is written, picks its files by extension, reads each back from the disk and
 * compresses it in two ways. The keys of forms are also the endings of the copies, so app.js can
 * gain app.js.br and app.js.gz.
 */
import { readFile, writeFile } from 'node:fs/promises';
import { join } from 'node:path';
import { promisify } from 'node:util';
import { brotliCompress, constants, gzip } from 'node:zlib';
import type { Plugin } from 'vite';

const SHRINKS = /\.(css|html|js|json|sqlite|svg|wasm|webmanifest|zip)$/;

const forms = {
  br: (content: Uint8Array) =>
    promisify(brotliCompress)(content, {
      params: {
        [constants.BROTLI_PARAM_QUALITY]: constants.BROTLI_MAX_QUALITY,
        [constants.BROTLI_PARAM_LGWIN]: constants.BROTLI_MAX_WINDOW_BITS,
        [constants.BROTLI_PARAM_SIZE_HINT]: content.length,
      },
    }),
  gz: (content: Uint8Array) => promisify(gzip)(content, { level: 9 }),
};

/** Puts compressed copies beside the files of the build, so that whoever serves them need not do it for each visitor. */
export function compressed(): Plugin {
  return {
    name: 'velantor:compressed',
    apply: 'build',
    async writeBundle({ dir }, bundle) {
      // The bundle doesn't list what Vite copies from the public folder, so those files get no
      // copies here.
      const files = Object.keys(bundle).filter((name) => SHRINKS.test(name));
      await Promise.all(files.map((name) => writeForms(join(dir!, name))));
    },
  };
}

async function writeForms(file: string): Promise<void> {
  const content = await readFile(file);
  await Promise.all(
    Object.entries(forms).map(async ([extension, compress]) => {
      const smaller = await compress(content);
      // A tiny file can grow when compressed. That form is then left out, so a copy may be
      // missing.
      if (smaller.length < content.length) await writeFile(`${file}.${extension}`, smaller);
    }),
  );
}

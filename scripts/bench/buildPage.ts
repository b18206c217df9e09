import { fileURLToPath } from 'node:url';
import { build } from 'vite';
import config, { minify } from '../../vite.config';
import { messageCatalogs } from '../i18n/messageCatalogs';

/** Builds a benchmark page with the application's build settings, but without its packaged data and its chunks. */
export async function buildPage(folder: string, outDir: string): Promise<void> {
  const { resolve, define, worker, build: options } = config;
  const root = fileURLToPath(new URL(folder, import.meta.url));
  const quiet = { logLevel: 'error', configFile: false, publicDir: false } as const;
  await build({
    ...quiet,
    root,
    base: './',
    plugins: [messageCatalogs()],
    resolve,
    define,
    worker,
    build: {
      ...options,
      rolldownOptions: { ...options?.rolldownOptions, output: { minify } },
      outDir,
      emptyOutDir: true,
    },
  });
}

import { fileURLToPath } from 'node:url';
import { build } from 'vite';
import { messageCatalogs } from '../i18n/messageCatalogs';
import { buildSettings } from '../vite/buildSettings';

/** Builds a benchmark page with the application's build settings, but without its packaged data and its chunks. */
export async function buildPage(folder: string, outDir: string): Promise<void> {
  await build({
    ...buildSettings,
    logLevel: 'error',
    configFile: false,
    publicDir: false,
    root: fileURLToPath(new URL(folder, import.meta.url)),
    plugins: [messageCatalogs()],
    build: { ...buildSettings.build, outDir, emptyOutDir: true },
  });
}

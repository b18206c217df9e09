import { createHash } from 'node:crypto';
import { readdirSync, readFileSync } from 'node:fs';
import { join, relative, sep } from 'node:path';
import { build, type Plugin } from 'vite';

const WORKER = 'platform/offline/serviceWorker.ts';

/**
 * Whether the service worker keeps the file. Packaged data is copied into the rider's own storage at the first start
 * instead. Of the HTML files the worker keeps only the start page, which it fetches by itself. It refuses any other,
 * because a captive portal may have sent it.
 */
const isApplicationFile = (file: string) => !file.startsWith('www/') && !/\.(map|html)$/.test(file);

/** Adds a service worker that holds every file of the build, so that the application starts without a network. */
export function offline(): Plugin {
  let publicFolder = '';
  return {
    name: 'velantor:offline',
    apply: 'build',
    configResolved: ({ publicDir }) => void (publicFolder = publicDir),
    // The bundler drops the scripts of chunks that hold only styles. One of them on the list would fail the install.
    generateBundle: {
      order: 'post',
      async handler(_options, bundle) {
        const contents = new Map(
          Object.entries(bundle).map(([name, file]) => [name, file.type === 'chunk' ? file.code : file.source]),
        );
        for (const entry of readdirSync(publicFolder, { recursive: true, withFileTypes: true })) {
          const path = join(entry.parentPath, entry.name);
          if (entry.isFile()) contents.set(relative(publicFolder, path).replaceAll(sep, '/'), readFileSync(path));
        }
        const files = [...contents.keys()].filter(isApplicationFile).sort();
        const hash = createHash('sha256');
        for (const name of [...files, 'index.html']) hash.update(name).update(contents.get(name) ?? '');
        const worker = await build({
          configFile: false,
          logLevel: 'warn',
          define: {
            __OFFLINE_FILES__: JSON.stringify(files),
            __OFFLINE_VERSION__: JSON.stringify(hash.digest('hex').slice(0, 12)),
          },
          build: { write: false, lib: { entry: WORKER, formats: ['es'], fileName: 'service-worker' } },
        });
        const [output] = Array.isArray(worker) ? worker : [worker];
        if (!output || !('output' in output)) throw new Error('The service worker was not built');
        this.emitFile({ type: 'asset', fileName: 'service-worker.js', source: output.output[0].code });
      },
    },
  };
}

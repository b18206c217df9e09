import { createHash } from 'node:crypto';
import { build, type Plugin } from 'vite';

const WORKER = 'platform/offline/serviceWorker.ts';

/** Packaged data is copied into the rider's own storage at the first start; the rest is the application. */
const isApplicationFile = (file: string) => !file.startsWith('www/') && !file.endsWith('.map') && file !== 'index.html';

/** Adds a service worker that holds every file of the build, so that the application starts without a network. */
export function offline(): Plugin {
  return {
    name: 'velantor:offline',
    apply: 'build',
    async generateBundle(_options, bundle) {
      const files = Object.keys(bundle).filter(isApplicationFile).sort();
      const hash = createHash('sha256');
      for (const name of [...files, 'index.html']) {
        const file = bundle[name];
        if (file) hash.update(name).update(file.type === 'chunk' ? file.code : file.source);
      }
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
  };
}

import type { Plugin } from 'vite';
import { importSource } from '../importSource.mjs';

interface PackagedData {
  /** File name under the application's address, and content. */
  buildPackagedData(): Promise<Record<string, Uint8Array>>;
}

async function buildData(): Promise<Record<string, Uint8Array>> {
  const { buildPackagedData } = await importSource<PackagedData>('packaging/buildPackagedData.ts');
  return buildPackagedData();
}

/** Makes the seed database and the packaged workouts from their sources, and serves or ships them with the application. */
export function packagedData(): Plugin {
  let data: Promise<Record<string, Uint8Array>> | null = null;
  return {
    name: 'velantor:packaged-data',
    configureServer(server) {
      server.middlewares.use((request, response, next) => {
        const name = request.url?.split('?')[0]?.slice(1) ?? '';
        if (!name.startsWith('www/')) return next();
        data ??= buildData();
        data.then((files) => (files[name] ? response.end(files[name]) : next()), next);
      });
    },
    async generateBundle() {
      if (this.environment.name !== 'client') return;
      for (const [fileName, source] of Object.entries(await buildData())) {
        this.emitFile({ type: 'asset', fileName, source });
      }
    },
  };
}

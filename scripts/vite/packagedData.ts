import { fileURLToPath } from 'node:url';
import { type Plugin, runnerImport } from 'vite';

const root = fileURLToPath(new URL('../..', import.meta.url));

interface PackagedData {
  /** File name under the application's address, and content. */
  buildPackagedData(): Promise<Record<string, Uint8Array>>;
}

async function buildData(): Promise<Record<string, Uint8Array>> {
  const { module } = await runnerImport<PackagedData>(`${root}/assets/packagedData.ts`, {
    configFile: `${root}/vite.config.ts`,
    root,
    logLevel: 'error',
  });
  return module.buildPackagedData();
}

/** Makes the seed database and the packaged workouts from their sources, and serves or ships them with the application. */
export function packagedData(): Plugin {
  let data: Promise<Record<string, Uint8Array>> | null = null;
  return {
    name: 'velantor:packaged-data',
    configureServer(server) {
      server.middlewares.use(async (request, response, next) => {
        const name = request.url?.split('?')[0]?.slice(1) ?? '';
        if (!name.startsWith('www/')) return next();
        const content = (await (data ??= buildData()))[name];
        if (!content) return next();
        response.end(content);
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

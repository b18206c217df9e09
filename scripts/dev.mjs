// The application from its sources: an edited screen shows at once. Restart it after a change of the web service.
import { endWithNpm } from './endWithNpm.mjs';
import { installPackages, root } from './setup.mjs';

endWithNpm();
installPackages();

const { createServer } = await import('vite');
const { importSource } = await import('./importSource.mjs');

const port = Number(process.env.PORT || 8420);
const service = `http://127.0.0.1:${port}`;
const pages = await createServer({
  root,
  server: {
    host: '127.0.0.1',
    port: port + 1,
    // The service opens its bridge to trainers only to its own pages, which it knows by the `Host` header. So the proxy
    // must not change that header.
    proxy: { '/api': service, '/bridge': { target: service, ws: true } },
  },
});
await pages.listen();
const { main } = await importSource('service/main.ts');
await main({ port, pageAddress: pages.resolvedUrls.local[0] });

import { buildIfChanged } from './build.mjs';
import { endWithNpm } from './endWithNpm.mjs';
import { installPackages, root } from './setup.mjs';

endWithNpm();
installPackages();
buildIfChanged();

// The import is dynamic, because the packages have only just been installed.
const { importSource } = await import('./importSource.mjs');
const { main } = await importSource('service/main.ts');
await main({
  port: Number(process.env.PORT || 8420),
  publicHost: process.env.PUBLIC_HOST || undefined,
  staticFolder: `${root}/dist`,
});

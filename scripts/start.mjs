import { buildIfChanged } from './build.mjs';
import { installPackages, root } from './setup.mjs';

installPackages();
buildIfChanged();

const { runnerImport } = await import('vite');
const { module } = await runnerImport(`${root}/service/main.ts`, { configFile: `${root}/vite.config.ts`, root });
await module.main({ port: Number(process.env.PORT ?? 8420), staticFolder: `${root}/dist` });

import { ensureChromium } from '../e2e/findChromium.mjs';
import { buildIfChanged } from './build.mjs';
import { installPackages, run } from './setup.mjs';

installPackages();
ensureChromium();
// The journeys run against the application as it is shipped.
buildIfChanged();
run(process.execPath, ['node_modules/vitest/vitest.mjs', 'run', ...process.argv.slice(2)]);

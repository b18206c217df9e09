import { ensureChromium } from '../e2e/findChromium.mjs';
import { buildIfChanged } from './build.mjs';
import { installPackages, run } from './setup.mjs';

installPackages();
ensureChromium();
// The journeys run against the application as it is shipped.
buildIfChanged();
run('npx', ['vitest', 'run', ...process.argv.slice(2)]);

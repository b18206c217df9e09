import { ensureChromium } from '../e2e/findChromium.mjs';
import { buildIfChanged } from './build.mjs';
import { installPackages } from './setup.mjs';

installPackages();
ensureChromium();
if (!process.env.VELANTOR_PAGES) buildIfChanged();
// The comparison pages must be production builds, as the application is.
process.env.NODE_ENV = 'production';

const { importSource } = await import('./importSource.mjs');
const { bench } = await importSource('scripts/bench/bench.ts');
await bench(process.argv.slice(2));

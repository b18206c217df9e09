import { ensureChromium } from '../e2e/findChromium.mjs';
// Kills the browser in the middle of rides, and fails if one loses a second. Usage: npm run soak -- [kills] [browsers]
import { buildIfChanged } from './build.mjs';
import { installPackages } from './setup.mjs';

installPackages();
ensureChromium();
buildIfChanged();

const { importSource } = await import('./importSource.mjs');
const { soak } = await importSource('scripts/soak/soak.ts');
const [kills = 200, browsers = 3] = process.argv.slice(2).map(Number);
process.exitCode = (await soak(kills, browsers)) ? 0 : 1;

import { cpSync, readFileSync } from 'node:fs';
import { ensureChromium } from '../e2e/findChromium.mjs';
import { buildIfChanged } from './build.mjs';
import { contentOf, renewFolder } from './renewFolder.mjs';
import { installPackages, root, run } from './setup.mjs';

installPackages();
ensureChromium();
// The journeys run against the application as it is shipped, in a copy, so that nobody builds it anew meanwhile.
buildIfChanged();
const pages = `${root}test-results/pages`;
renewFolder(pages, readFileSync(`${root}dist/.made-from`, 'utf8'), (workshop) => {
  for (const name of contentOf(`${root}dist`))
    cpSync(`${root}dist/${name}`, `${workshop}/dist/${name}`, { recursive: true });
  return `${workshop}/dist`;
});
process.env.VELANTOR_PAGES ||= pages;
run(process.execPath, ['node_modules/vitest/vitest.mjs', 'run', ...process.argv.slice(2)]);

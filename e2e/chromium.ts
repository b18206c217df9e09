import { spawnSync } from 'node:child_process';
import { type BrowserContext, chromium } from 'playwright-core';

/** The browser named by CHROMIUM_PATH, else the one on the PATH. */
function chromiumPath(): string {
  if (process.env.CHROMIUM_PATH) return process.env.CHROMIUM_PATH;
  const found = spawnSync('sh', ['-c', 'command -v chromium'], { encoding: 'utf8' }).stdout.trim();
  if (!found) throw new Error('Chromium was not found: install it, or set CHROMIUM_PATH to its program file');
  return found;
}

/** A browser with an empty profile on the disk, which goes away with it. */
export function launchChromium(): Promise<BrowserContext> {
  return chromium.launchPersistentContext('', {
    executablePath: chromiumPath(),
    args: process.getuid?.() === 0 ? ['--no-sandbox'] : [],
  });
}

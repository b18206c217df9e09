import { type BrowserContext, type BrowserContextOptions, chromium } from 'playwright-core';
import { findChromium } from './findChromium.mjs';

function chromiumPath(): string {
  const found = findChromium();
  if (!found) throw new Error('Chromium was not found: install it, or set CHROMIUM_PATH to its program file');
  return found;
}

/**
 * A browser with its profile on the disk: the one in the folder, else an empty one that goes away with it. Without one,
 * the browser would handle each access to the application's databases itself, which takes twice the processor time.
 */
export function launchChromium(
  profile = '',
  screen: BrowserContextOptions = {},
  flags: readonly string[] = [],
): Promise<BrowserContext> {
  // The driver switches extensions off, also those that the flags name.
  return chromium.launchPersistentContext(profile, {
    executablePath: chromiumPath(),
    args: [...(process.getuid?.() === 0 ? ['--no-sandbox'] : []), ...flags],
    ignoreDefaultArgs: ['--disable-extensions'],
    ...screen,
  });
}

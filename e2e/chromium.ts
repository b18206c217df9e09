import { type Browser, type BrowserContext, type BrowserContextOptions, chromium } from 'playwright-core';
import { findChromium } from './findChromium.mjs';

function chromiumPath(): string {
  const found = findChromium();
  if (!found) throw new Error('Chromium was not found: install it, or set CHROMIUM_PATH to its program file');
  return found;
}

const options = (flags: readonly string[] = []) => ({
  executablePath: chromiumPath(),
  args: [...(process.getuid?.() === 0 ? ['--no-sandbox'] : []), ...flags],
});

/** A browser with its profile on the disk: the one in the folder, else an empty one that goes away with it. */
export function launchChromium(
  profile = '',
  screen: BrowserContextOptions = {},
  flags?: readonly string[],
): Promise<BrowserContext> {
  // The driver switches extensions off, also those that the flags name.
  return chromium.launchPersistentContext(profile, {
    ...options(flags),
    ignoreDefaultArgs: ['--disable-extensions'],
    ...screen,
  });
}

/** A browser in which each context is a device of its own. */
export function openBrowser(flags?: readonly string[]): Promise<Browser> {
  return chromium.launch(options(flags));
}

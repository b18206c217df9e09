import { type BrowserContext, type BrowserContextOptions, chromium } from 'playwright-core';
import { findChromium } from './findChromium.mjs';

function chromiumPath(): string {
  const found = findChromium();
  if (!found) throw new Error('Chromium was not found: install it, or set CHROMIUM_PATH to its program file');
  return found;
}

/** The menus of the address bar, and a process in reserve: each browser would start and load them for nobody. */
const UNSEEN = ['WebUIOmniboxPopup', 'WebUIOmniboxAimPopup', 'SpareRendererForSitePerProcess'];
/** What the driver switches off. Only the last list counts, so ours repeats it. */
const SWITCHED_OFF_BY_DRIVER = [
  'AvoidUnnecessaryBeforeUnloadCheckSync',
  'DestroyProfileOnBrowserClose',
  'HttpsUpgrades',
  'HttpsFirstBalancedModeAutoEnable',
  'LensOverlay',
  'MediaRouter',
  'PaintHolding',
  'SuppressFullscreenFromUnfocusedView',
  'ThirdPartyStoragePartitioning',
  'AvoidCorsURLLoaderRestartOnRedirect',
  'OptimizationHints',
  'NetworkTimeServiceQuerying',
  'AimEnabled',
  'PreconnectToSearch',
];

/**
 * A browser with its profile on the disk: the one in the folder, else an empty one that goes away with it. Without one,
 * the browser would handle each access to the application's databases itself, which takes twice the processor time.
 */
export function launchChromium(
  profile = '',
  screen: BrowserContextOptions = {},
  flags: readonly string[] = [],
): Promise<BrowserContext> {
  const switchedOff = `--disable-features=${[...SWITCHED_OFF_BY_DRIVER, ...UNSEEN].join()}`;
  return chromium.launchPersistentContext(profile, {
    executablePath: chromiumPath(),
    args: [...(process.getuid?.() === 0 ? ['--no-sandbox'] : []), switchedOff, ...flags],
    // The driver switches extensions off, also those that the flags name.
    ignoreDefaultArgs: ['--disable-extensions'],
    ...screen,
  });
}

import { type BrowserContext, type BrowserContextOptions, chromium } from 'playwright-core';
import { findChromium } from './findChromium.mjs';

function chromiumPath(): string {
  const found = findChromium();
  if (!found) throw new Error('Chromium was not found: install it, or set CHROMIUM_PATH to its program file');
  return found;
}

/**
 * Switches off the menus of the address bar and the process in reserve, which each browser would start and load for
 * nobody. Only the last such list counts, so it begins with the driver's own.
 */
export const WITHOUT_UNSEEN_PAGES = `--disable-features=${[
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
  'WebUIOmniboxPopup',
  'WebUIOmniboxAimPopup',
  'SpareRendererForSitePerProcess',
].join()}`;

/**
 * A browser with its profile on the disk: the one in the folder, else an empty one that goes away with it. Without one,
 * the browser would handle each access to the application's databases itself, which takes twice the processor time.
 */
export async function launchChromium(
  profile = '',
  screen: BrowserContextOptions = {},
  flags: readonly string[] = [],
): Promise<BrowserContext> {
  const context = await chromium.launchPersistentContext(profile, {
    executablePath: chromiumPath(),
    args: [...(process.getuid?.() === 0 ? ['--no-sandbox'] : []), ...flags],
    // The driver switches extensions off, also those that the flags name.
    ignoreDefaultArgs: ['--disable-extensions'],
    ...screen,
  });
  // A busy machine may take most of a minute to start the application.
  context.setDefaultTimeout(120_000);
  return context;
}

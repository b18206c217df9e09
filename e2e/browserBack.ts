import { mkdtemp, rm, writeFile } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import type { BrowserContext, BrowserContextOptions, Page } from 'playwright-core';
import { launchChromium } from './chromium';

export interface BrowserWithBack {
  readonly context: BrowserContext;
  /** Presses the browser's own Back for the tab in front. */
  pressBack(): Promise<void>;
  /** Closes the tab, and has the browser restore it, as Ctrl+Shift+T does. */
  restoreTab(page: Page): Promise<Page>;
}

/**
 * A browser whose own Back can be pressed. It skips history entries that a page has made without a touch. Neither
 * `history.back()` nor the debugging protocol does, but an extension presses Back as a rider does.
 */
export async function launchWithBack(screen: BrowserContextOptions): Promise<BrowserWithBack> {
  const folder = await mkdtemp(join(tmpdir(), 'velantor-back-'));
  const background = { service_worker: 'worker.js' };
  const manifest = { manifest_version: 3, name: 'Back', version: '1', permissions: ['sessions'], background };
  await writeFile(join(folder, 'manifest.json'), JSON.stringify(manifest));
  await writeFile(join(folder, 'worker.js'), '');
  const context = await launchChromium('', screen, [`--load-extension=${folder}`]);
  context.on('close', () => void rm(folder, { recursive: true, force: true }));
  const worker = context.serviceWorkers()[0] ?? (await context.waitForEvent('serviceworker'));
  return {
    context,
    pressBack: () => worker.evaluate('chrome.tabs.goBack()'),
    async restoreTab(page) {
      await page.close();
      const [restored] = await Promise.all([
        context.waitForEvent('page'),
        worker.evaluate('chrome.sessions.restore()'),
      ]);
      return restored;
    },
  };
}

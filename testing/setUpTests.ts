import { setClockCorrection } from '@app/core/dates/clock';
import { setDisplayTimeZone } from '@app/core/dates/displayTimeZone';
import { Locale } from '@app/core/enumerations';
import { connectWarnings } from '@app/core/logging/failures';
import { showLanguage } from '@app/core/translation/activeLanguage';
import { BackHandlerService } from '@app/navigation/BackHandlerService';
import { configure } from 'mobx';
import { afterAll, vi } from 'vitest';
import { consoleOfWorker } from './setUpWorker';

Object.assign(console, consoleOfWorker);

// The next file in this worker has the same modules, and finds their state and the globals as they were.
afterAll(async () => {
  if (typeof document !== 'undefined') await clearPage();
  // What a test has left open belongs to its container, but the Back button is one for all.
  const back = BackHandlerService.getInstance();
  for (const key of Object.keys(back.subscriptions)) back.unsubscribeAll(key);
  vi.useRealTimers();
  vi.unstubAllEnvs();
  vi.unstubAllGlobals();
  await showLanguage(Locale.English);
  setDisplayTimeZone(null);
  connectWarnings(null);
  // A test whose web service lives in another time has corrected the application's clock.
  setClockCorrection(0);
  configure({ enforceActions: 'observed' });
  // A service may still log after the last test of a file, and the runner fails if a line is in flight when its worker
  // ends.
  for (const level of ['debug', 'info', 'log', 'warn', 'error'] as const) console[level] = () => {};
});

async function clearPage(): Promise<void> {
  (await import('@testing-library/react')).cleanup();
  (await import('@app/components/banners/BannerStore')).bannerServiceCoreInstance().hideAll();
  localStorage.clear();
  // What was spoken goes, but the application keeps the element that speaks.
  for (const element of document.body.children) element.replaceChildren();
}

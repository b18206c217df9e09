/**
 * Lets the application start without a network from the next start on, unless the browser may not save data for this
 * site. Development pages always load afresh.
 */
export async function keepForOffline(): Promise<void> {
  if (!import.meta.env.PROD || !('serviceWorker' in navigator)) return;
  await navigator.serviceWorker
    .register('./service-worker.js')
    .catch((failure: unknown) => console.warn('the application will not start without a network', failure));
}

/** Whether code that this page has not loaded yet has to come over the network, and not from the service worker. */
export function needsNetwork(): boolean {
  return import.meta.env.PROD && !navigator.serviceWorker?.controller;
}

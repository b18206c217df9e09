import { keepForOffline } from './keepForOffline';

/** Calls the listener when the service worker holds a newer version than the one that this page was loaded from. */
export function onNewVersion(listener: () => void): void {
  if (!('serviceWorker' in navigator)) return;
  const { serviceWorker } = navigator;
  let hadWorker = serviceWorker.controller !== null;
  serviceWorker.addEventListener('controllerchange', () => {
    if (hadWorker) listener();
    hadWorker = true;
  });
}

/** Installs the service worker if that failed when the page was loaded. Rejects without a network. */
export async function lookForNewVersion(): Promise<void> {
  const registration = await navigator.serviceWorker?.getRegistration();
  await (registration ? registration.update() : keepForOffline());
}

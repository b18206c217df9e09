import { BrowserStorage } from './BrowserStorage';
import type { Storage } from './Storage';
import { takeStorageWorker } from './storageWorker';

/** Opens the browser's private files. Only one tab can have them, so take the tab lock first. */
export async function openStorage(): Promise<Storage> {
  const worker = takeStorageWorker();
  // Without persistence the browser may evict the data when space runs short. It may refuse the request.
  void navigator.storage.persist().catch(() => false);
  try {
    await worker.call('open');
  } catch (failure) {
    worker.end('The storage could not be opened');
    throw failure;
  }
  return new BrowserStorage(worker);
}

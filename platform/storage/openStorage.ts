import { BrowserStorage } from './BrowserStorage';
import { StorageUnavailable } from './StorageUnavailable';
import { takeStorageWorker } from './storageWorker';
import type { WorkerCalls } from './WorkerCalls';

/** Opens the browser's private files. Only one tab can have them, so take the tab lock first. */
export async function openStorage(): Promise<BrowserStorage> {
  if (typeof WebAssembly === 'undefined') throw new StorageUnavailable('engine off');
  // Without persistence the browser may evict the data when space runs short. It may refuse the request.
  void navigator.storage.persist().catch(() => false);
  return new BrowserStorage(await openWorker(), openWorker);
}

async function openWorker(): Promise<WorkerCalls> {
  const worker = takeStorageWorker();
  try {
    await worker.call('open');
    return worker;
  } catch (failure) {
    worker.end('The storage could not be opened');
    if (failure instanceof StorageUnavailable) throw failure;
    // Where a site may keep data, but gets no folder for its files, this is a private window. Damaged files give an
    // invalid state.
    await navigator.storage.getDirectory().catch(({ name }: Error) => {
      if (name !== 'InvalidStateError') throw new StorageUnavailable('private');
    });
    throw failure;
  }
}

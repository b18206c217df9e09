import { isSecureContext } from '@platform/page/page';
import { showLoadFailure } from '@platform/page/showLoadFailure';
import { prepareStorageWorker } from '@platform/storage/storageWorker';
import { StorageClaim } from './launch/StorageClaim';

// The database engine and the rider's data load in parallel with the application's code.
const claim = new StorageClaim();
if (isSecureContext()) {
  prepareStorageWorker();
  void claim.claim();
}
import('./runApplication').then(
  ({ runApplication }) => runApplication(claim),
  (failure: unknown) => {
    console.error('The application could not be loaded', failure);
    showLoadFailure();
  },
);

import { prepareStorageWorker } from '@platform/storage/storageWorker';

// The database engine is loaded beside the rest of the application, not after it.
prepareStorageWorker();
void import('./runApplication');

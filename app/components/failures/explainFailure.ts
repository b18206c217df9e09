import { tStr } from '@app/core/translation/tStr';
import { MigrationsFailed } from '@app/data/migrations/MigrationsFailed';
import { PackagedFileMissing } from '@platform/packaged-files/loadPackagedFile';
import { isDiskFull } from '@platform/storage/isDiskFull';
import { LoadFailed } from '../feedback/onDemand';

/** Explains the failure in words that a rider can understand and act on. */
export function explainFailure(failure: unknown): string {
  if (isDiskFull(failure)) return tStr('There is no space left on this device. Free some space, then try again.');
  if (failure instanceof PackagedFileMissing) {
    return tStr('The first start needs an internet connection. Check your network, then try again.');
  }
  if (failure instanceof MigrationsFailed) {
    return tStr('Your data could not be updated to this version. Nothing was lost.');
  }
  if (failure instanceof LoadFailed) return tStr('It could not be loaded. Check your network, then try again.');
  return tStr('Something went wrong, please try again.');
}

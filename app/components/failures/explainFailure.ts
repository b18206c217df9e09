/*
 * Turns a caught value of unknown type into one translated sentence for the screen. The checks run
 * from top to bottom and the first match wins; a storage failure is then looked up by its
 * obstacle. What matches nothing gets a general sentence, so there is text for every value, even
 * null.
 */
import { type MessageId, messageId, textOf, tStr } from '@app/core/translation/tStr';
import { MigrationsFailed } from '@app/data/migrations/MigrationsFailed';
import { PackagedFileMissing } from '@platform/packaged-files/loadPackagedFile';
import { isDiskFull } from '@platform/storage/isDiskFull';
import { type StorageObstacle, StorageUnavailable } from '@platform/storage/StorageUnavailable';
import { LoadFailed } from '../feedback/onDemand';

/**
 * Built once when the module loads, so it holds message ids; textOf makes the words at each call.
 * The Record type makes the compiler demand an entry for each new StorageObstacle.
 */
const REMEDIES: Readonly<Record<StorageObstacle, MessageId>> = {
  held: messageId('Velantor is still open in another tab, which keeps your data. Close that tab, then try again.'),
  silent: messageId('The browser does not answer. Restart the browser, then open Velantor again.'),
  blocked: messageId(
    'The browser may not save data for this site. In its site settings, allow "On-device site data", then try again.',
  ),
  'engine off': messageId(
    'The browser blocks WebAssembly, which Velantor needs. In its site settings, allow "JavaScript optimization", then try again.',
  ),
  private: messageId(
    'Velantor cannot save your data in a private window of this browser. Open Velantor in a normal window.',
  ),
};

/** Explains the failure in words that a rider can understand and act on. */
export function explainFailure(failure: unknown): string {
  // Tested first, so a full disk is reported as such even if the error also fits a class below.
  if (isDiskFull(failure)) return tStr('There is no space left on this device. Free some space, then try again.');
  if (failure instanceof PackagedFileMissing) {
    return tStr('The first start needs an internet connection. Check your network, then try again.');
  }
  if (failure instanceof MigrationsFailed) {
    return tStr('Your data could not be updated to this version. Nothing was lost.');
  }
  if (failure instanceof LoadFailed) return tStr('It could not be loaded. Check your network, then try again.');
  if (failure instanceof StorageUnavailable) return textOf(REMEDIES[failure.obstacle]);
  return tStr('Something went wrong, please try again.');
}

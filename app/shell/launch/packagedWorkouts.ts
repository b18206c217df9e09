import type { FileSystem } from '@app/data/files/FileSystem';
import { WorkoutsDir } from '@app/data/repositories/WorkoutRepository';
import { loadPackagedFile } from '@platform/packaged-files/loadPackagedFile';
import type { ZipArchiver } from '@platform/zip/ZipArchiver';

const EARLIER_EDITION = 'Xamarin.Social.Accounts';

export const hasEarlierEdition = (fileSystem: FileSystem): Promise<boolean> => fileSystem.exists(EARLIER_EDITION);

/** This application cannot use the workouts of its earlier edition, so they are deleted and installed anew. */
export async function checkForXamarin(fileSystem: FileSystem): Promise<void> {
  if (!(await hasEarlierEdition(fileSystem))) return;
  if (await fileSystem.exists(WorkoutsDir)) await fileSystem.delete(WorkoutsDir);
  await fileSystem.delete(EARLIER_EDITION);
}

export async function isFreshInstall(fileSystem: FileSystem): Promise<boolean> {
  return !(await fileSystem.exists(WorkoutsDir));
}

/** The folder appears only once it is complete, so an interrupted installation starts again. */
export async function unzipWorkouts(
  fileSystem: FileSystem,
  archiver: ZipArchiver,
  onProgress: (event: { readonly progress: number }) => void,
): Promise<void> {
  const archive = await loadPackagedFile('www/Workouts.zip');
  await archiver.extract(archive, fileSystem.resolve(''), (progress) => onProgress({ progress }));
}

import { inject } from '@app/core/container/inject';
import { generateLogFileId, LOG_FOLDER, parseNameAndPartitionFromLogFile } from '@app/core/logging/logFileNames';
import { TaggedLogger } from '@app/core/logging/TaggedLogger';
import { ICredentialServiceType } from '@app/core/session/ICredentialService';
import { DbContext } from '@app/data/context/DbContext';
import { FileSystem } from '@app/data/files/FileSystem';
import { ZipArchiver } from '@platform/zip/ZipArchiver';
import { relativeRideFilePath, WorkoutRecordsDir } from '../rides/rideFilePaths';
import { SignedInRider } from '../session/SignedInRider';

/** Holds one staging folder for each archive that is being made. */
const APP_LOG_ZIPS = 'AppLogsZips';

export interface Archive {
  readonly path: string;
  /** The files that are in it. Only these may be deleted. */
  readonly packed: readonly string[];
}

const ownerOf = (path: string) => parseNameAndPartitionFromLogFile(path).partition;
const isArchive = (path: string) => path.endsWith('.zip');

/**
 * Packs files into zip archives in the log folder: batches of logs for the upload, and the package for support. Other
 * riders of this device have files in the same folders, which are left alone.
 */
export class MobileArchiveService {
  static readonly singleton = true;
  private sweeping: Promise<void> | null = null;

  constructor(
    private readonly files = inject(FileSystem),
    private readonly archiver = inject(ZipArchiver),
    private readonly credentials = inject(ICredentialServiceType),
    private readonly riders = inject(SignedInRider),
    private readonly activities = inject(DbContext).activities,
    private readonly logger = inject(TaggedLogger, 'MobileArchiveService'),
  ) {}

  async getPendingLogArchives(): Promise<string[]> {
    const owner = this.ownerOfArchives;
    return (await this.list(LOG_FOLDER)).filter((path) => isArchive(path) && ownerOf(path) === owner);
  }

  /**
   * Lines that were logged while nobody was signed in often tell why the sign-in fails. What went before it is in the
   * files of the rider who signed out last.
   */
  async getSupportPackageFiles(): Promise<string[]> {
    const rider = this.credentials.memberId ?? (await this.riders.findLast());
    const owners = [null, String(rider ?? 0)];
    const logs = (await this.list(LOG_FOLDER)).filter((path) => owners.includes(ownerOf(path)));
    const rideFiles = new Set((await this.getRideIds(rider)).map((id) => this.files.resolve(relativeRideFilePath(id))));
    return [...logs, ...(await this.list(WorkoutRecordsDir)).filter((path) => rideFiles.has(path))];
  }

  /** Takes absolute paths. Resolves with null if no archive could be made. */
  async compress(paths: readonly string[], includeArchives = false): Promise<Archive | null> {
    // Somebody else may sign in before the archive is there.
    const owner = this.ownerOfArchives;
    // An application that ended in the middle of packing has left its staging folder behind.
    await (this.sweeping ??= this.removeStaging(APP_LOG_ZIPS));
    const id = generateLogFileId();
    const staging = this.files.resolve(`${APP_LOG_ZIPS}/${id}`);
    try {
      const packed = await this.stage(includeArchives ? paths : paths.filter((path) => !isArchive(path)), staging);
      if (packed.length === 0) return null;
      const path = this.files.resolve(`${LOG_FOLDER}/${id}_${owner}.zip`);
      this.logger.log('compressor - Starting zip');
      await this.files.mkdir(LOG_FOLDER);
      await this.archiver.create(staging, path);
      this.logger.log('compressor - done archiving logs');
      return { path, packed };
    } catch (failure) {
      this.logger.log('compressor - Error archiving file', failure);
      return null;
    } finally {
      this.logger.log('compressor - deleting temp logs');
      await this.removeStaging(staging);
    }
  }

  private get ownerOfArchives(): string {
    return String(this.credentials.memberId ?? 0);
  }

  private async getRideIds(memberId: number | null): Promise<string[]> {
    if (memberId === null) return [];
    const own = await this.activities.where((row) => row.memberId.equals(memberId)).toArrayAsync();
    return own.filter(({ isDeleted }) => !isDeleted).map(({ id }) => id);
  }

  /** Logs keep their place below the log folder, other files their whole path. */
  private async stage(paths: readonly string[], staging: string): Promise<string[]> {
    const logFolder = this.files.resolve(LOG_FOLDER);
    const staged: string[] = [];
    for (const path of paths) {
      const copy = staging + (path.startsWith(`${logFolder}/`) ? path.slice(logFolder.length) : path);
      try {
        await this.files.mkdir(copy.slice(0, copy.lastIndexOf('/')));
        await this.files.copyFile(path, copy);
        staged.push(path);
        this.logger.log(`compressor archived ${path}`);
      } catch (failure) {
        this.logger.log('Error copying file', failure);
      }
    }
    return staged;
  }

  private async removeStaging(folder: string): Promise<void> {
    try {
      if (!(await this.files.exists(folder))) return;
      await this.files.delete(folder);
      this.logger.log('compressor - cleanup complete');
    } catch (failure) {
      this.logger.log('compressor - something went wrong with cleanup', failure);
    }
  }

  private async list(folder: string): Promise<string[]> {
    return (await this.files.exists(folder)) ? this.files.getFiles(folder) : [];
  }
}

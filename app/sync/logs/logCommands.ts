/*
 * Moves finished logs and archives of application data off the device in small steps.
 * `ArchiveMobileLogsCommand` packs logs batch by batch and, when none are left, asks for an
 * upload. `PushMobileArchiveLogsCommand` then sends one archive per run and asks for the next.
 * `PushAppZipsCommand` does the same for application data, with a retry count carried in its
 * messages. Source files are deleted only after the packing or upload has succeeded, and archives
 * that are too large or refused are moved to a folder for failures.
 */
import { Endpoint } from '@app/api/Endpoint';
import { LOG_EXTENSION, LOG_FOLDER } from '@app/core/logging/logFileNames';
import { MessageTypes } from '@app/core/messages/MessageTypes';
import { trackedAction } from '@app/core/messages/trackedAction';
import type { FileSystem } from '@app/data/files/FileSystem';
import { MobileArchiveService } from '@app/domain/support/MobileArchiveService';
import { isIOS } from '@platform/device/startFlags';
import type { AxiosResponse } from 'axios';
import { Command } from '../commands/Command';
import { SyncThrottlingStrategy } from '../pacing';
import { ILogWriterType } from './LogHandler';
import { MobileArchivedLogsUpload } from './MobileArchivedLogsUpload';

// Each run does one bounded piece of work and asks over the bus for the next, so a backlog never holds up the queue.

const LOGS_PER_ARCHIVE = 10;
/**
 * In bytes. An archive of exactly this size is still sent.
 */
const LARGEST_ARCHIVE = 70 * 1024 * 1024;
const FAILED_ARCHIVES = 'log_purge/failed';

/**
 * Gives 'b.zip' for 'a/b.zip'. A path without a slash comes back whole, since -1 + 1 is 0.
 */
const nameOf = (path: string) => path.slice(path.lastIndexOf('/') + 1);

/**
 * Keeps the file's name. The folder is made first because the rename needs it as a target.
 */
async function moveInto(folder: string, path: string, files: FileSystem): Promise<void> {
  await files.mkdir(folder);
  await files.rename(path, `${folder}/${nameOf(path)}`);
}

/** Packs the member's oldest finished logs into one archive. */
export class ArchiveMobileLogsCommand extends Command {
  async execute(signal: AbortSignal): Promise<void> {
    const { fileSystem, messageBus } = this.context;
    const archives = this.container.get(MobileArchiveService);
    this.logger.log('Compressing pending logs');
    const logs = await this.getAppLogs();
    signal.throwIfAborted();
    // With 23 logs, this run packs 10 and leaves 13. The next leaves 3, and the third packs those
    // and goes on to the upload.
    const [batch, rest] = [logs.slice(0, LOGS_PER_ARCHIVE), logs.slice(LOGS_PER_ARCHIVE)];

    if (batch.length > 0) {
      this.logger.log('compressor current batch', batch);
      const archive = await archives.compress(batch);
      // Ends without asking for another run, which would meet the same batch again. The logs stay
      // in place.
      if (!archive) return;
      this.logger.log('compressor archived logs at location', archive.path);
      // Deletes what the archive reports as packed, not the whole batch, so a log that was left
      // out is kept for a later run.
      for (const path of archive.packed) await fileSystem.delete(path);
    }
    if (rest.length > 0) {
      this.logger.log('More logs to archive recursing', rest);
      await this.container.get(SyncThrottlingStrategy).wait(signal);
      await messageBus.publish({ type: MessageTypes.ArchiveLogs });
    } else if ((await archives.getPendingLogArchives()).length > 0) {
      await messageBus.publish({ type: MessageTypes.ArchiveUpload });
    }
  }

  private async getAppLogs(): Promise<string[]> {
    const { fileSystem, messageBus } = this.context;
    // Awaited before the folder is listed, so that logs written in response can be part of the
    // list.
    if (isIOS) await messageBus.publish({ type: MessageTypes.ProcessIosLogs }, { wait: {} });
    const files = (await fileSystem.exists(LOG_FOLDER)) ? await fileSystem.getFilesWithDate(LOG_FOLDER) : [];
    // The writer may have begun a new file while the folder was being listed.
    const current = this.container.get(ILogWriterType).getCurrentLogFileName();
    // The underscore keeps member 42 from matching a file that ends in 142. The file still being
    // written is left out, and with no current file nothing is excluded on that ground. Ascending
    // dates put the oldest logs in the first batch.
    return files
      .filter(({ path }) => path.endsWith(`_${this.member.id}${LOG_EXTENSION}`) && !(current && path.includes(current)))
      .toSorted((first, second) => first.date.getTime() - second.date.getTime())
      .map(({ path }) => path);
  }
}

/** Uploads the first pending archive. */
export class PushMobileArchiveLogsCommand extends Command {
  async execute(signal: AbortSignal): Promise<void> {
    const pending = await this.container.get(MobileArchiveService).getPendingLogArchives();
    this.logger.log('pending archives', pending);
    try {
      if (pending[0]) await this.upload(pending[0], signal);
    } catch (failure) {
      // An abort must reach the caller. Other failures are only logged: the archive stays pending,
      // and no message is sent, so a failing connection does not cause an endless chain of runs.
      if (signal.aborted) throw failure;
      this.logger.log('Error', failure);
    }
  }

  private async upload(path: string, signal: AbortSignal): Promise<void> {
    const { fileSystem, messageBus } = this.context;
    this.logger.log('compressor checking if file exists before uploading', path);
    if (!(await fileSystem.exists(path))) return this.logger.log('zip file does not exist');
    const length = await fileSystem.getLength(path);
    this.logger.log('compressor checking file size before uploading', length);
    if (length > LARGEST_ARCHIVE) return this.setAside(path, 'zip file too large moving');

    await this.container.get(SyncThrottlingStrategy).wait(signal);
    this.logger.log(`uploading file ${path}`);
    await this.wait();
    // True means the service has everything, so the archive can go. It is deleted before the next
    // run is requested, or that run could find it again. False is final and sets the archive
    // aside. A rejection skips both branches and leaves the file for a later run.
    if (await this.container.get(MobileArchivedLogsUpload).upload(path, nameOf(path), signal)) {
      this.logger.log('deleting archive');
      await fileSystem.delete(path);
      this.logger.log('Triggering new archive upload, to check for more archive uploads');
      await messageBus.publish({ type: MessageTypes.ArchiveUpload });
    } else {
      this.logger.log('Failed to upload log archive, moving to purge location');
      await this.setAside(path, 'zip file failed to upload moving');
      await messageBus.publish(trackedAction('ArchiveUploadFailed', { fileName: path }));
    }
  }

  private async setAside(fileName: string, reason: string): Promise<void> {
    const newPath = `${FAILED_ARCHIVES}/${nameOf(fileName)}`;
    this.logger.log(reason, { fileName, newPath, maxZipsFileSize: LARGEST_ARCHIVE });
    await this.wait();
    await moveInto(FAILED_ARCHIVES, fileName, this.context.fileSystem);
  }
}

/** Takes a single log file. */
export class ApplicationLogEndpoint extends Endpoint {
  readonly path = 'v1/applicationlogs';

  /**
   * Allows two minutes for the request, as the body carries a log file.
   */
  put(body: object, signal?: AbortSignal): Promise<AxiosResponse> {
    return this.client.put(this.path, body, { signal, timeout: 120_000 });
  }
}

/** Only a desktop edition sends single log files. Phones and tablets send archives. */
export class PushLogsCommand extends Command {
  async execute(): Promise<void> {
    this.logger.log('skipping');
  }
}

const APP_DATA_ZIPS = 'AppDataZips';
/**
 * Lies inside the folder that is searched for archives, which is why `getAppZips` has to filter it
 * out.
 */
const FAILED_APP_DATA = `${APP_DATA_ZIPS}/failed uploads`;
const LARGEST_APP_DATA = 1000 * 1024 * 1024;

/**
 * Compared with the count of the current run, which starts at 0. Runs 0 to 3 each ask for another
 * after a failure, and a failure in run 4 sets the archive aside.
 */
const MOST_RETRIES = 3;
const SOON = 500;
const PAUSE_PER_RETRY = 5000;

/** Uploads archives of the application's data. Phones and tablets write none, so this one has nothing to send. */
export class AppDataZipsUpload {
  static readonly singleton: boolean = true;

  /**
   * The caller takes a resolved promise as sent and then deletes the archive, so an implementation
   * that sends data must reject on failure.
   */
  async upload(_path: string, _name: string): Promise<void> {}
}

/** Sends the first waiting archive of the application's data, and asks over the bus for the next or for another try. */
export class PushAppZipsCommand extends Command {
  async execute(signal: AbortSignal): Promise<void> {
    const [path, ...rest] = await this.getAppZips();
    if (!path) return;
    await this.wait();
    // The failure handler runs only if the upload failed. When it has planned another try, that
    // run will find the remaining archives too, so no second message is needed. When the archive
    // was sent, was missing or has been set aside, the next one starts with a count of 0.
    const isRetried = !(await this.upload(path, signal)) && (await this.handleUploadFailure(path));
    if (!isRetried && rest.length > 0) this.requeue('more zips to sync', 0);
  }

  private async getAppZips(): Promise<string[]> {
    const { fileSystem } = this.context;
    const entries = (await fileSystem.exists(APP_DATA_ZIPS)) ? await fileSystem.getFiles(APP_DATA_ZIPS) : [];
    return entries.filter((entry) => !entry.includes(FAILED_APP_DATA));
  }

  /** Resolves with false if another try may succeed. */
  private async upload(path: string, signal: AbortSignal): Promise<boolean> {
    const { fileSystem } = this.context;
    try {
      if (!(await fileSystem.exists(path))) {
        this.logger.log('zip file does not exist', path);
        return true;
      }
      const length = await fileSystem.getLength(path);
      if (length > LARGEST_APP_DATA) await this.setAside(path, 'zip file too large moving');
      else {
        await this.container.get(SyncThrottlingStrategy).wait(signal);
        await this.container.get(AppDataZipsUpload).upload(path, nameOf(path));
        await this.wait();
        await fileSystem.delete(path);
      }
      return true;
    } catch (failure) {
      if (signal.aborted) throw failure;
      this.logger.log('The archive was not sent:', String(failure));
      return false;
    }
  }

  /** Resolves with false if there have been enough tries. The archive is then set aside. */
  private async handleUploadFailure(path: string): Promise<boolean> {
    // The count comes from the message that started this run. A run started without one counts as
    // the first.
    const { numRetries = 0 } = this.settings;
    if (numRetries <= MOST_RETRIES) {
      this.requeue('failure', numRetries + 1);
      return true;
    }
    await this.setAside(path, 'zip file failed to upload moving');
    return false;
  }

  private requeue(reason: string, numRetries: number): void {
    this.logger.log('Requeuing', reason, numRetries);
    const publish = () => void this.context.messageBus.publish({ type: MessageTypes.SyncAppDataZips, numRetries });
    // The timer is not awaited, so the command ends and the queue is free during the pause. The
    // next archive follows after half a second, while retries 1 to 4 wait 5, 10, 15 and 20
    // seconds.
    setTimeout(publish, numRetries === 0 ? SOON : PAUSE_PER_RETRY * numRetries);
  }

  private async setAside(path: string, reason: string): Promise<void> {
    const newPath = `${FAILED_APP_DATA}/${nameOf(path)}`;
    this.logger.log(reason, { path, newPath, maxZipsFileSize: LARGEST_APP_DATA });
    await this.wait();
    await moveInto(FAILED_APP_DATA, path, this.context.fileSystem);
  }
}

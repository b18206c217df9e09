/*
 * Ties the log commands to sync actions, each with a catalog of one command. The actions built on
 * `LogsAction` also ask the log writer for its finished files, while `PushAppZipsAction` does not.
 */
import { SyncActionName } from '@app/domain/sync/ISyncService';
import { CatalogSyncAction } from '../commands/CatalogSyncAction';
import {
  ArchiveMobileLogsCommand,
  PushAppZipsCommand,
  PushLogsCommand,
  PushMobileArchiveLogsCommand,
} from './logCommands';
import { LogHandler } from './LogHandler';

abstract class LogsAction extends CatalogSyncAction {
  readonly name = SyncActionName.Log;

  /**
   * Does not wait for the answer, so the command may start before `LogHandler` has the new list.
   */
  protected override async beforeRun(): Promise<void> {
    this.container.get(LogHandler).requestCompleteLogs();
  }
}

export class MobileLogsArchiveAction extends LogsAction {
  protected catalog() {
    return [ArchiveMobileLogsCommand];
  }
}

export class MobileLogsUploadAction extends LogsAction {
  protected catalog() {
    return [PushMobileArchiveLogsCommand];
  }
}

export class LogsSyncAction extends LogsAction {
  protected catalog() {
    return [PushLogsCommand];
  }
}

export class PushAppZipsAction extends CatalogSyncAction {
  readonly name = SyncActionName.PushAppZips;

  protected catalog() {
    return [PushAppZipsCommand];
  }
}

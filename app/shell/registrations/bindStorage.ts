/*
 * Puts the opened storage and database into the container, wrapped in the classes that services
 * ask for. The file system and the zip archiver are built on the same `storage.files`, so both
 * work on one set of files.
 */
import type { Container } from '@app/core/container/Container';
import { StorageType } from '@app/core/system/platformTokens';
import { IDbConnectionType } from '@app/data/connection/IDbConnection';
import { MobileDbConnection } from '@app/data/connection/MobileDbConnection';
import { FileSystem } from '@app/data/files/FileSystem';
import { MobileFileSystem } from '@app/data/files/MobileFileSystem';
import type { SqliteHandle } from '@platform/sqlite/SqliteBinding';
import type { Storage } from '@platform/storage/Storage';
import { ZipArchiver } from '@platform/zip/ZipArchiver';

/** Called when the storage is open, before any service that uses it is resolved. */
export function bindStorage(container: Container, storage: Storage, database: SqliteHandle): void {
  // `rebind` replaces what an earlier configuration bound to the token.
  container.rebind(StorageType).toConstant(storage);
  container.rebind(FileSystem).toConstant(new MobileFileSystem(storage.files));
  container.rebind(MobileDbConnection).toConstant(new MobileDbConnection(database));
  // An alias and not a second constant, so that both identifiers lead to the one connection built
  // above.
  container.rebind(IDbConnectionType).toAlias(MobileDbConnection);
  container.rebind(ZipArchiver).toConstant(new ZipArchiver(storage.files));
}

import { Token } from '@app/core/container/Token';
import type { IDbConnection } from '../connection/IDbConnection';

export enum MigrationKind {
  Both = 0,
  DesktopOnly = 1,
  MobileOnly = 2,
}

/** One change of the local database. Name and timestamp together identify it for ever; the timestamp also orders it. */
export interface Migration {
  readonly kind: MigrationKind;
  readonly timestamp: number;
  readonly name: string;
  /** Whether `up` itself writes down that the migration is done, in one transaction with the change. */
  readonly recordsItself?: boolean;
  up(connection: IDbConnection, progress: (text: string) => void): Promise<void>;
}

export const MigrationType = Token.for<Migration>('Migration');
export const ImportMigrationType = Token.for<Migration>('ImportMigration');

import type { HttpClient } from '@app/api/HttpClient';
import type { BatchResult, RowId } from '@app/api/SyncEndpoint';
import type { EntityKey } from '@app/data/changes/EntityChangeManager';
import type { IDbTransaction } from '@app/data/connection/IDbConnection';
import type { DatabaseTable } from '@app/data/tables/DatabaseTable';
import type { RowStub } from '@app/domain/sync/ISyncService';
import type { CommandContext } from './Command';
import type { StoredRow } from './LocalTable';
import type { ModelShape } from './ModelShape';

/** What a command needs of a resource. `SyncEndpoint` implements it. */
export interface RowSource<Model> {
  readonly options: { readonly path: string; readonly batch?: { readonly camelCase?: boolean } };
  getStubs(signal: AbortSignal): Promise<BatchResult<unknown>>;
  getBatch(ids: readonly RowId[], signal: AbortSignal): Promise<BatchResult<Model>>;
}

/**
 * Ties one table to one resource of the web service. Stored rows always get the run's member and language, where the
 * table has such columns, and count as synchronised.
 */
export interface Definition<Row extends StoredRow = StoredRow, Model extends object = object> {
  readonly table: DatabaseTable<Row>;
  readonly shape: ModelShape;
  endpoint(client: HttpClient, context: CommandContext): RowSource<Model>;
  /** Turns a model that fits the shape into a row, and writes its file if it has one. The default is a plain copy. */
  map?(model: Model, context: CommandContext, stored?: Row): object | Promise<object>;
  /** For the plain copy: the row's names for fields that the web service names otherwise. */
  readonly renamed?: Readonly<Record<string, string>>;
  /** Avoids needless writes where time stamps cannot tell whether a row has changed. */
  isUnchanged?(stored: Row, model: Model): boolean;

  /** The rows that are compared with the stubs; the default is all of them. With `ids`, only those rows. */
  getLocalEntities?(context: CommandContext, stubs: readonly RowStub[], ids?: readonly EntityKey[]): Promise<Row[]>;
  /** A row for which this is false is neither pulled, deleted nor pushed. */
  isEligible?(row: Row): boolean;
  /** Each row is one choice of the rider's. Of two that were made on different devices, the later one wins. */
  readonly isChoice?: boolean;
  /** Only the web service writes the rows. With an earlier copy of its data, it has older ones, and those count. */
  readonly isComputed?: boolean;
  /** A row for which this is false stays when the web service no longer lists it. */
  isDeletable?(row: Row): boolean;
  readonly outbound?: Outbound<Row>;

  /** Writes what belongs to the saved rows in other tables, in the same transaction. */
  onSaved?(models: readonly Model[], transaction: IDbTransaction, context: CommandContext): Promise<void>;
  /** Announces what `onSaved` or a trigger has written. */
  onAnnounced?(ids: readonly EntityKey[], context: CommandContext): Promise<void>;
  /** Deletes what belongs to the rows in other tables, and gives the ids of the rows that are really to go. */
  onDeleting?(
    ids: readonly EntityKey[],
    transaction: IDbTransaction,
    context: CommandContext,
  ): Promise<readonly EntityKey[]>;
  /** Announces what went with the deleted rows, and deletes their files. */
  onDeleted?(ids: readonly EntityKey[], context: CommandContext): Promise<void>;

  readonly prime?: {
    /** The name of the table's stub list in the prime response. */
    readonly stubs: string;
    /** The date that places a row inside the prime window, where the list is complete. */
    readonly rangeColumn?: string;
  };
  readonly isCalendarRelated?: boolean;
  /** The table is pulled at every run, so a pull does not mean that anything has changed. */
  readonly isNeverProductive?: boolean;
  /** Pulled rows are announced after this many batches; by default once, at the end. */
  readonly batchesPerSavedPublish?: number;
}

/** How changes that were made on this device reach the web service. */
export interface Outbound<Row> {
  /** The row has changes to send. */
  isEligible(row: Row): boolean;
  /** Sends one row, and gives the id and the values with which the web service has answered. */
  push(row: Row, context: CommandContext, signal: AbortSignal): Promise<object>;
  /** Writes what follows from the sending, in the transaction that marks the row as synchronised. */
  onSent?(id: EntityKey, transaction: IDbTransaction, context: CommandContext): Promise<void>;
  /** The rider has deleted the row, and the web service has not been told yet. */
  isDeletion?(row: Row): boolean;
  delete?(row: Row, context: CommandContext, signal: AbortSignal): Promise<void>;
}

/** Infers the types of the row and of the model. */
export function define<Row extends StoredRow, Model extends object>(definition: Definition<Row, Model>): Definition {
  return definition;
}

/** Names a table in the messages of its synchronisation and in mass updates. */
export function deriveEntityTypeName({ tableName }: Pick<DatabaseTable, 'tableName'>): string {
  return tableName.replace('_', '');
}

export function isTranslationDefinition({ table }: Definition): boolean {
  return table.tableName.endsWith('Translation');
}

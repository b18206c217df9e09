import type { SqlValue } from '../connection/IDbConnection';

/** Turns a column's stored value into the entity's, and back. */
export interface ColumnConverter<Value = unknown> {
  to(stored: SqlValue): Value;
  from(value: Value): SqlValue;
}

export interface DatabaseColumn<Value = unknown> {
  readonly columnName: string;
  /** Differs from the column's name where the entity's name for the value does. */
  readonly propertyName: string;
  /** The value's type as a text, as "number", "DateTime | null" or "string[]"; dates, durations and booleans convert by it. */
  readonly type: string;
  readonly isPrimary?: true;
  readonly converter?: ColumnConverter;
  /** What a find-or-create writes when the caller gives nothing. */
  readonly defaultValue?: Value;
}

/** One SQL table as one kind of entity sees it. The property of the key column is always `id`. */
export interface DatabaseTable<Row = Record<string, unknown>> {
  readonly tableName: string;
  readonly columns: { readonly [Property in keyof Row]: DatabaseColumn<Row[Property]> };
  readonly columnsArray: readonly DatabaseColumn[];
  /** The properties that identify a row in the database: `id`, and in some tables the member or the locale with it. */
  readonly databaseKey: readonly string[];
}

/** A table's row: `RowOf<typeof memberTable>`. */
export type RowOf<Table> = Table extends DatabaseTable<infer Row> ? Row : never;

/** One row's values under their property names. */
export type EntityRow = Record<string, unknown>;

/** The row that a repository writes: an entity's own values, or a plain record as it is. */
export function rowOf(entity: object): EntityRow {
  return 'toJS' in entity ? (entity as { toJS(): EntityRow }).toJS() : (entity as EntityRow);
}

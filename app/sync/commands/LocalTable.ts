import type { DateTime } from '@app/core/dates/DateTime';
import type { EntityChangeManager, EntityKey } from '@app/data/changes/EntityChangeManager';
import type { IDbTransaction } from '@app/data/connection/IDbConnection';
import { DbValueConverter } from '@app/data/converters/DbValueConverter';
import { QueryBuilder } from '@app/data/query/QueryBuilder';
import type { Statement } from '@app/data/query/Statement';
import type { DatabaseTable } from '@app/data/tables/DatabaseTable';
import type { DbMember } from '@app/data/tables/memberTables';

export interface StoredRow {
  readonly id: EntityKey;
  readonly updated?: DateTime | null;
  readonly memberId?: number | null;
}

type Values = Readonly<Record<string, unknown>>;

/**
 * The rows of a table that a run may touch: the member's where rows have an owner, those of the member's language
 * where they have one, and otherwise all. Unlike a repository it works inside a transaction, and it announces its
 * writes only when told to.
 */
export class LocalTable<Row extends StoredRow> {
  /** The column values that all these rows have in common: their member and their language. */
  private readonly scope: Values;
  private readonly converter: DbValueConverter<Row>;
  private readonly statements: QueryBuilder<Values>;

  constructor(
    private readonly table: DatabaseTable<Row>,
    private readonly member: Pick<DbMember, 'id' | 'locale'>,
    private readonly database: IDbTransaction,
    private readonly changes: EntityChangeManager,
  ) {
    this.scope = {
      ...('memberId' in table.columns && { memberId: member.id }),
      ...('locale' in table.columns && { locale: member.locale }),
    };
    const untyped: DatabaseTable<Values> = { ...table, columns: { ...table.columns } };
    this.converter = new DbValueConverter(table);
    this.statements = new QueryBuilder(untyped, new DbValueConverter(untyped));
  }

  within(transaction: IDbTransaction): LocalTable<Row> {
    return new LocalTable(this.table, this.member, transaction, this.changes);
  }

  /** With `columns`, the rows hold those properties alone. */
  read(filter: Values = {}, columns?: readonly (keyof Row & string)[]): Promise<Row[]> {
    return this.readEverybodys({ ...filter, ...this.scope }, columns);
  }

  async readEverybodys(filter: Values, columns?: readonly (keyof Row & string)[]): Promise<Row[]> {
    const { text, params } = this.statements.buildAllQuery({ filter, columns });
    return (await this.database.readStatement(text, params)).map(this.converter.reader('', columns));
  }

  /** The rows that a write under these ids would replace, another member's among them. */
  readOccupants(ids: readonly EntityKey[]): Promise<Row[]> {
    return this.table.databaseKey.length > 1 ? this.read({ id: ids }) : this.readEverybodys({ id: ids });
  }

  isOwn({ memberId }: Row): boolean {
    return !('memberId' in this.scope) || memberId === this.member.id;
  }

  /** Columns that a row leaves out keep their values, and properties without a column are dropped. */
  async save(rows: readonly object[]): Promise<void> {
    const statements = rows.map((row) => this.statements.buildSaveQuery({ ...withoutUnset(row), ...this.scope }));
    await Promise.all(statements.map((statement) => this.write(statement)));
  }

  /** Where the id alone is the key, the row may still hold the text of another language, which is replaced. */
  async update(id: EntityKey, values: object): Promise<void> {
    const row = { ...withoutUnset(values), ...this.scope };
    const { locale: _, ...owner } = this.scope;
    const conditions = this.table.databaseKey.includes('locale') ? this.scope : owner;
    await this.write(this.statements.buildUpdateStatement(row, { ...conditions, id }));
  }

  async delete(ids: readonly EntityKey[]): Promise<void> {
    if (ids.length > 0) await this.write(this.statements.buildDeleteByBatchIdQuery(ids, this.scope));
  }

  /** The listeners get whole rows as they stand now, since a cache cannot make an entity from a part of one. */
  async announceSaved(filter: Values): Promise<void> {
    this.changes.publishEntitiesSaved(this.table.tableName, await this.read(filter));
  }

  announceDeleted(ids: readonly EntityKey[]): void {
    this.changes.publishEntitiesDeleted(this.table.tableName, ids);
  }

  /** Collects the ids of the rows that are announced as saved or deleted, until `stop` is called. */
  watch() {
    const { tableName } = this.table;
    const saved = new Set<unknown>();
    const deleted = new Set<unknown>();
    const stopSaved = this.changes.addEntitiesSavedListener(tableName, (event) => {
      const ids = event.type === 'mobile' ? event.entities.map((row) => 'id' in row && row.id) : event.ids;
      for (const id of ids) saved.add(id);
    });
    const stopDeleted = this.changes.addEntitiesDeletedListener(tableName, (ids) => {
      for (const id of ids) deleted.add(id);
    });
    return { saved, deleted, stop: () => [stopSaved, stopDeleted].forEach((stop) => stop()) };
  }

  private write({ text, params }: Statement) {
    return this.database.executeStatement(text, params);
  }
}

function withoutUnset(row: object): Values {
  return Object.fromEntries(Object.entries(row).filter(([, value]) => value !== undefined));
}

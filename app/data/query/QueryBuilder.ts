/*
 * Builds the select, insert, update and delete statements of one table from plain objects keyed by
 * property name. `where` turns such an object into conditions joined by AND, `given` picks the
 * columns that a row mentions, and `stored` converts their values. Text and parameters are made
 * side by side, so wherever two groups of parameters meet, they are joined in the order of their
 * `?` in the text. Saving has two routes: an upsert whose text is cached, and a lookup by rowid
 * when part of a composite key is null.
 */
import type { EntityKey } from '../changes/EntityChangeManager';
import type { SqlValue } from '../connection/IDbConnection';
import type { DbValueConverter } from '../converters/DbValueConverter';
import { type DatabaseColumn, type DatabaseTable, rowOf } from '../tables/DatabaseTable';
import type { Between, Filter, QueryOptions } from './Filter';
import { listOf, listParameter, quoted, type Statement } from './Statement';

type Values = Readonly<Record<string, unknown>>;

/** Makes the statements of one table. Every value from outside is a bound parameter. */
export class QueryBuilder<Row = Record<string, unknown>> {
  private readonly table: string;
  /**
   * Save texts by their list of column names. The text depends on nothing else that varies, so
   * entities with the same properties share one, with parameters of their own.
   */
  private readonly saveTexts = new Map<string, string>();

  constructor(
    readonly tableShape: DatabaseTable<Row>,
    private readonly valueConverter: DbValueConverter<Row>,
  ) {
    this.table = quoted(tableShape.tableName);
  }

  buildAllQuery({ filter = {}, exclude = {}, columns }: QueryOptions<Row> = {}): Statement {
    // The columns come in the table's order, not the caller's, and a requested name that the table
    // lacks is passed over without an error.
    const wanted = this.tableShape.columnsArray.filter(
      ({ propertyName }) => !columns || (columns as readonly string[]).includes(propertyName),
    );
    const { text, params } = this.where(filter as Values, exclude as Record<string, readonly unknown[]>);
    return { text: `SELECT ${selectList(wanted)} FROM ${this.table}${text}`, params };
  }

  buildExtremeQuery(aggregate: 'MIN' | 'MAX', property: string, filter: Filter<Row>): Statement {
    const { text, params } = this.where(filter as Values);
    // If no row matches, the aggregate still returns one row, which holds NULL.
    const column = quoted(this.column(property).columnName);
    return { text: `SELECT ${aggregate}(${column}) AS ${quoted(property)} FROM ${this.table}${text}`, params };
  }

  /** The scope narrows a key that several riders' rows may share. */
  buildGetQuery(keys: readonly EntityKey[], scope: Values = {}): Statement {
    // `id` stands after the scope so that a scope cannot override it. The keys travel as one list
    // parameter, and an empty list matches no row.
    return this.buildAllQuery({ filter: { ...scope, id: keys } as unknown as Filter<Row> });
  }

  buildFindQuery(key: EntityKey, scope: Values = {}): Statement {
    return this.buildAllQuery({ filter: { ...scope, id: key } as unknown as Filter<Row> });
  }

  buildFindOrCreate(constraints: Values, defaults: Values = {}): Statement {
    // Constraints win over defaults, so the row inserted is one that the same constraints will
    // find. An existing row makes the SELECT empty: nothing is inserted and its values stay,
    // whatever the defaults say.
    const row = { ...defaults, ...constraints };
    const columns = this.given(row);
    const existing = this.where(constraints);
    return {
      text: `INSERT INTO ${this.table} (${names(columns)}) SELECT ${placeholders(columns)} WHERE NOT EXISTS (SELECT 1 FROM ${this.table}${existing.text})`,
      params: [...this.stored(columns, row), ...existing.params],
    };
  }

  /** Writes the properties that the entity has, into the row of its key or a new one. */
  buildSaveQuery(entity: object): Statement {
    const row = rowOf(entity);
    // A primary column is left out while `id` is null or undefined, so that the insert does not
    // name a null key and the database can assign one.
    const columns = this.given(row).filter(({ isPrimary }) => !isPrimary || (row.id !== undefined && row.id !== null));
    // This comes before the cached upsert, because a conflict clause would not recognise an
    // existing row whose key contains a null.
    if (this.hasOpenKey(row)) return this.saveOverOpenKey(row, columns);
    const shape = names(columns);
    let text = this.saveTexts.get(shape);
    if (!text) this.saveTexts.set(shape, (text = this.saveText(columns)));
    return { text, params: this.stored(columns, row) };
  }

  buildUpdateStatement(values: Values, conditions: Values): Statement {
    const columns = this.given(values);
    const { text, params } = this.where(conditions);
    // An edit may concern none of this table's columns. SQL knows no empty SET, and callers ask whether the row exists.
    const unchanged = this.given(conditions).map(({ columnName }) => `${quoted(columnName)} = ${quoted(columnName)}`);
    // For values {} and conditions { id: 9 } this yields `SET [id] = [id] WHERE [id] = ?` with 9
    // as the only parameter. It touches the row if there is one and alters nothing.
    const assignments = columns.map(({ columnName }) => `${quoted(columnName)} = ?`).join(', ') || unchanged.join(', ');
    return {
      text: `UPDATE ${this.table} SET ${assignments}${text}`,
      params: [...this.stored(columns, values), ...params],
    };
  }

  buildDeleteByIdQuery(key: EntityKey, scope: Values = {}): Statement {
    const { text, params } = this.where({ ...scope, id: key });
    return { text: `DELETE FROM ${this.table}${text}`, params };
  }

  buildDeleteByBatchIdQuery(keys: readonly EntityKey[], scope: Values = {}): Statement {
    const { text, params } = this.where({ ...scope, id: keys });
    return { text: `DELETE FROM ${this.table}${text}`, params };
  }

  /** A select list of the table under the alias, in the form that the row converter reads. */
  getColumns(
    alias: string,
    { columnsExcluded = [], prefix = '' }: { columnsExcluded?: readonly string[]; prefix?: string } = {},
  ): string {
    return selectList(
      this.tableShape.columnsArray.filter(({ propertyName }) => !columnsExcluded.includes(propertyName)),
      `${alias}.`,
      prefix,
    );
  }

  /**
   * A row that a trigger mirrors may already exist in one of the two tables. The statement updates on a conflict of
   * this table's key and replaces on any other, which saves in both cases and keeps columns that the definition does
   * not name.
   */
  private saveText(columns: readonly DatabaseColumn[]): string {
    const keys = this.tableShape.databaseKey.map((property) => this.column(property));
    // Columns are compared by reference, so the table's `columns` and `columnsArray` have to hold
    // the same objects.
    const changed = columns.filter((column) => !keys.includes(column));
    // `excluded` is the row that the insert tried to write. If only key columns are given, they
    // are set to themselves, since DO UPDATE needs at least one assignment.
    const assignments = (changed.length > 0 ? changed : keys).map(({ columnName }) => {
      const name = quoted(columnName);
      return `${name} = excluded.${name}`;
    });
    return `INSERT OR REPLACE INTO ${this.table} (${names(columns)}) VALUES (${placeholders(columns)}) ON CONFLICT (${names(keys)}) DO UPDATE SET ${assignments.join(', ')}`;
  }

  /**
   * Only a composite key can be open. With a single key column, a null means a new row, which the
   * ordinary insert handles.
   */
  private hasOpenKey(row: Values): boolean {
    const { databaseKey } = this.tableShape;
    return databaseKey.length > 1 && databaseKey.some((property) => (row[property] ?? null) === null);
  }

  /**
   * SQLite treats nulls in a unique key as distinct, so an upsert would add a duplicate. The row is looked up and
   * replaced instead.
   */
  private saveOverOpenKey(row: Values, columns: readonly DatabaseColumn[]): Statement {
    // `where` writes the null parts as `IS NULL`, which finds the row that a unique key would not.
    // If there is none, the subquery gives a NULL rowid and SQLite assigns a new one. Unlike the
    // upsert, this replaces the whole row, so columns that are not given lose their old values.
    const key = this.tableShape.databaseKey.map((property) => [property, row[property]]);
    const { text, params } = this.where(Object.fromEntries(key));
    return {
      text: `INSERT OR REPLACE INTO ${this.table} (rowid, ${names(columns)}) VALUES ((SELECT rowid FROM ${this.table}${text}), ${placeholders(columns)})`,
      params: [...params, ...this.stored(columns, row)],
    };
  }

  private where(filter: Values, exclude: Readonly<Record<string, readonly unknown[]>> = {}): Statement {
    const params: SqlValue[] = [];
    const conditions = Object.entries(filter).map(([property, condition]) => {
      const column = quoted(this.column(property).columnName);
      const bind = (value: unknown) => this.valueConverter.toStored(property, value);
      // A property that is present but undefined counts as null: { name: undefined } selects rows
      // without a name. To leave a property unfiltered, omit it.
      if (condition === null || condition === undefined) return `${column} IS NULL`;
      if (Array.isArray(condition)) {
        params.push(listParameter(condition.map(bind)));
        return `${column} IN ${listOf}`;
      }
      if (isBetween(condition)) {
        params.push(bind(condition.between.low), bind(condition.between.high));
        // Both ends belong to the range.
        return `${column} BETWEEN ? AND ?`;
      }
      params.push(bind(condition));
      return `${column} = ?`;
    });
    for (const [property, values] of Object.entries(exclude)) {
      params.push(listParameter(values.map((value) => this.valueConverter.toStored(property, value))));
      // For a NULL column `IN` gives NULL, and `NOT IN` would drop the row. With IS NOT TRUE,
      // excluding the name 'a' keeps rows that have no name.
      conditions.push(`(${quoted(this.column(property).columnName)} IN ${listOf}) IS NOT TRUE`);
    }
    return { text: conditions.length > 0 ? ` WHERE ${conditions.join(' AND ')}` : '', params };
  }

  private column(property: string): DatabaseColumn {
    const column = (this.tableShape.columns as Record<string, DatabaseColumn | undefined>)[property];
    // Property names reach the SQL only through this lookup or the table's own column list, so an
    // unknown one ends in an error, not in the statement text.
    if (!column) throw new Error(`${this.tableShape.tableName} has no property "${property}"`);
    return column;
  }

  private given(row: Values): DatabaseColumn[] {
    // Presence decides, not the value: { name: null } writes NULL, while an absent `name` leaves
    // the column out of the statement. Properties that the table does not know are ignored.
    return this.tableShape.columnsArray.filter(({ propertyName }) => propertyName in row);
  }

  private stored(columns: readonly DatabaseColumn[], row: Values): SqlValue[] {
    return columns.map(({ propertyName }) => this.valueConverter.toStored(propertyName, row[propertyName]));
  }
}

function isBetween(condition: unknown): condition is Between {
  return typeof condition === 'object' && condition !== null && 'between' in condition;
}

function names(columns: readonly DatabaseColumn[]): string {
  return columns.map(({ columnName }) => quoted(columnName)).join(', ');
}

function placeholders(columns: readonly DatabaseColumn[]): string {
  return columns.map(() => '?').join(', ');
}

function selectList(columns: readonly DatabaseColumn[], qualifier = '', prefix = ''): string {
  // The result is named by property: the column `rideName` of property `name` is read as
  // `[rideName] AS [name]`. A prefix keeps the names of joined tables apart.
  return columns
    .map(({ columnName, propertyName }) => `${qualifier}${quoted(columnName)} AS ${quoted(prefix + propertyName)}`)
    .join(', ');
}

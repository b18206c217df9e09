/*
 * Lays out the FROM and JOIN clauses of a query and builds, in the same pass, the function that
 * turns a flat result row back into nested records. `add` takes in one table and calls `join` for
 * the navigations that start there, which calls `add` again, so a parent stands before its
 * children. The lists of columns, tables and parameters grow together on the way.
 */
import type { SqlRow, SqlValue } from '../connection/IDbConnection';
import { quoted } from '../query/Statement';
import type { DatabaseColumn, EntityRow } from '../tables/DatabaseTable';
import type { DbSet } from './DbSet';

type Paths = readonly (readonly string[])[];

export const ROOT_ALIAS = 'e0';

/** The tables that one query reads: the set's own table and those joined through its navigations. */
export class JoinedTables {
  private readonly columns: string[] = [];
  private readonly tables: string[] = [];
  readonly params: SqlValue[] = [];
  /** Several rows may match where the related table is not joined by its key. */
  private isOneToOne = true;
  readonly read: (row: SqlRow) => EntityRow;

  constructor(
    private readonly root: DbSet<any>,
    paths: Paths,
  ) {
    this.read = this.add(root, paths, (table) => `FROM ${table}`);
  }

  get text(): string {
    return `SELECT ${this.columns.join(', ')} ${this.tables.join(' ')}`;
  }

  /** The GROUP BY clause that makes each row of the set appear once, whatever was joined. */
  get grouping(): string {
    return this.isOneToOne ? '' : `GROUP BY ${ROOT_ALIAS}.${columnName(this.root, 'id')}`;
  }

  private add(
    set: DbSet<any>,
    paths: Paths,
    clause: (table: string, alias: string) => string,
  ): (row: SqlRow) => EntityRow {
    // Aliases count the tables so far: paths plan.planCategory and owner give e0 for the root, e1
    // for plan, e2 for planCategory and e3 for owner.
    const alias = `e${this.tables.length}`;
    const prefix = `${alias}.`;
    this.tables.push(clause(`${quoted(set.table.tableName)} AS ${alias}`, alias));
    this.columns.push(set.queryBuilder.getColumns(alias, { prefix }));
    const readOwn = set.repository.valueConverter.reader(prefix);
    // Navigations without a join type give lists and are left out. Paths with the same first step
    // share one join.
    const names = new Set(paths.flatMap(([name]) => (name && set.navigationConfig[name]!.type ? [name] : [])));
    const joined = Array.from(names, (name) => {
      const rest = paths.filter(([first]) => first === name).map((path) => path.slice(1));
      return { name, ...this.join(set, alias, name, rest) };
    });
    return (row) => {
      const entity: EntityRow = readOwn(row);
      // A null id means that a LEFT JOIN found no match, so the property becomes null and not a
      // record full of nulls.
      for (const { name, idName, read } of joined) entity[name] = row[idName] === null ? null : read(row);
      return entity;
    };
  }

  private join(
    set: DbSet<any>,
    source: string,
    name: string,
    paths: Paths,
  ): { idName: string; read: (row: SqlRow) => EntityRow } {
    const { table, type, fk = 'id', pk = 'id' } = set.navigationConfig[name]!;
    if (pk !== 'id') this.isOneToOne = false;
    const related = set.context.set(table)!;
    // Must be read before `add` pushes the related table, while the count is still the number of
    // its alias.
    const idName = `e${this.tables.length}.id`;
    const read = this.add(related, paths, (joined, alias) => {
      const match = `${alias}.${columnName(related, pk)} = ${source}.${columnName(set, fk)}`;
      // The related set's own condition belongs in ON: in WHERE it would also remove parent rows
      // that a LEFT JOIN keeps without a match.
      const { text, params } = related.forcedWhereCondition({ text: match, params: [] }, alias);
      this.params.push(...params);
      return `${type} JOIN ${joined} ON ${text}`;
    });
    return { idName, read };
  }
}

function columnName(set: DbSet<any>, property: string): string {
  return quoted((set.table.columns as Record<string, DatabaseColumn>)[property]!.columnName);
}

/*
 * Checks the table definitions against a real database, brought from its oldest form to the
 * present by the migrations. One test compares columns, key and NOT NULL rules with the schema;
 * the other saves rows and reads them back. All cases share one connection, so saved rows stay for
 * later cases.
 */
import { durationOf, fromMilliseconds } from '@app/core/dates/DateTime';
import { parseDay } from '@app/core/dates/StoredDay';
import { groupify } from '@app/core/tools/collections';
import { oldestDatabase, rowsOf } from '@testing/databases';
import { beforeAll, describe, expect, test } from 'vitest';
import { MobileEntityChangeManager } from '../changes/MobileEntityChangeManager';
import type { IDbConnection, SqlRow } from '../connection/IDbConnection';
import { runMigrations } from '../migrations/runMigrations';
import type { Filter } from '../query/Filter';
import { AsyncRepository } from '../repositories/AsyncRepository';
import type { DatabaseTable } from './DatabaseTable';
import { isMockTable } from './mockDataTable';

/**
 * The pattern takes in planTables.ts but not planTable.ts. `in` throws on a primitive, so these
 * modules may export only objects or functions. Mock tables live in memory and have no schema to
 * compare.
 */
const definitions = Object.values(import.meta.glob<Record<string, DatabaseTable>>('./*Tables.ts', { eager: true }))
  .flatMap((module) => Object.entries(module))
  .filter(([, exported]) => 'columnsArray' in exported && !isMockTable(exported));

/**
 * SQLite ignores case in column names, so the comparison does too.
 */
const lowerCase = (names: readonly unknown[]) => names.map((name) => String(name).toLowerCase()).toSorted();

/** Values that a column of a wrong type would change. Whatever is not here is an enumeration's number. */
const samples: Readonly<Record<string, unknown>> = {
  number: 7.5,
  string: '007',
  boolean: true,
  DateTime: fromMilliseconds(Date.UTC(2024, 4, 1, 12, 34, 56, 789)),
  StoredDay: parseDay('2024-05-01'),
  Duration: durationOf(2_700_500),
  Locale: 'de',
};

function rowFor({ columnsArray }: DatabaseTable, isFull: boolean): Record<string, unknown> {
  const values = columnsArray.map(({ propertyName, type, converter }) => {
    const plainType = type.replace(/ \| null$/, '');
    // A whole number, since an INTEGER PRIMARY KEY refuses 7.5.
    if (propertyName === 'id') return ['id', type === 'string' ? '007' : 7];
    if (plainType !== type && !isFull) return [propertyName, null];
    // The sample wins over the converter: a DateTime with a converter still gets a date,
    // `string[]` gets the list, and `GenderId` gets 1.
    return [propertyName, samples[plainType] ?? (converter ? [{ id: 7, start: samples.DateTime }] : 1)];
  });
  return Object.fromEntries(values);
}

describe('the migrated database', () => {
  let connection: IDbConnection;
  let columns: Map<unknown, SqlRow[]>;

  beforeAll(async () => {
    connection = await oldestDatabase();
    await runMigrations(connection);
    // Gives one row for each column of each table. `notnull` is quoted because it is an SQL
    // keyword, and `pk` is 0 outside the key.
    const rows = await rowsOf(
      connection,
      `SELECT entry.name AS tableName, column.name, column."notnull" AS isRequired, column.dflt_value AS fallback, column.pk
       FROM sqlite_master AS entry, pragma_table_info(entry.name) AS column WHERE entry.type = 'table'`,
    );
    columns = groupify(rows, ({ tableName }) => tableName);
  });

  test.each(definitions)('has the columns and the key of %s', (_, definition) => {
    const stored = columns.get(definition.tableName) ?? [];
    const defined = new Map(definition.columnsArray.map((column) => [column.columnName.toLowerCase(), column]));

    // The database may have more columns than the definition, but not fewer; a missing table has
    // none and fails here.
    const names = lowerCase(stored.map(({ name }) => name));
    expect(names).toEqual(expect.arrayContaining([...defined.keys()]));

    // Sorting drops the order of the key's parts, so only its members count.
    const key = lowerCase(stored.filter(({ pk }) => pk).map(({ name }) => name));
    expect(key).toEqual(lowerCase(definition.databaseKey.map((property) => definition.columns[property]!.columnName)));

    // A NOT NULL column is a problem if its definition allows null, or if no definition fills it
    // and it has no default.
    const refused = stored.filter(({ name, isRequired, fallback }) => {
      const column = defined.get(String(name).toLowerCase());
      return isRequired && (column ? column.type.endsWith(' | null') : fallback === null);
    });
    expect(lowerCase(refused.map(({ name }) => name)), 'columns that refuse what is written').toEqual([]);
  });

  test.each(definitions)('gives back what was saved through %s', async (_, definition) => {
    const repository = new AsyncRepository(definition, connection, new MobileEntityChangeManager(), () => null);
    for (const isFull of [true, false]) {
      const row = rowFor(definition, isFull);
      // Saves a copy, so that nothing `save` does to the object can alter the expected row.
      await repository.save({ ...row });
      const key = Object.fromEntries(definition.databaseKey.map((property) => [property, row[property]]));
      const [read] = await repository.all({ filter: key as Filter });
      // Dates inside stored JSON come back as texts, so both sides are compared as JSON. If no row
      // was found, parsing undefined throws and the test fails.
      expect(JSON.parse(JSON.stringify(read))).toEqual(JSON.parse(JSON.stringify(row)));
    }
  });
});

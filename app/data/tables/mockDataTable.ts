import type { DatabaseTable } from './DatabaseTable';
import { defineTable } from './defineTable';

const mockData = new WeakMap<DatabaseTable<any>, readonly object[]>();

/** A table whose rows live in memory and cannot be written. The rows show its columns. */
export function mockDataTable<Row extends object>(
  tableName: string,
  rows: readonly [Row, ...Row[]],
): DatabaseTable<Row> {
  const columns = Object.fromEntries(Object.keys(rows[0]).map((property) => [property, 'any' as const]));
  const table = defineTable(tableName, columns) as unknown as DatabaseTable<Row>;
  mockData.set(table, rows);
  return table;
}

export function isMockTable(table: DatabaseTable<any>): boolean {
  return mockData.has(table);
}

export function getMockData<Row>(table: DatabaseTable<Row>): readonly Row[] {
  return (mockData.get(table) ?? []) as readonly Row[];
}

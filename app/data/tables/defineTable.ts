import type { ColumnConverter, DatabaseColumn, DatabaseTable } from './DatabaseTable';
import type { ColumnType, ValueOf } from './ValueTypes';

interface ColumnOptions {
  /** The entity's property, where it is not the column's name. */
  readonly property?: string;
  readonly converter?: ColumnConverter;
  readonly defaultValue?: unknown;
}

type Column = ColumnType | readonly [type: ColumnType, options: ColumnOptions];
type PropertyOf<Name, Defined> = Defined extends readonly [
  ColumnType,
  { readonly property: infer Property extends string },
]
  ? Property
  : Name;
type TypeOf<Defined> = Defined extends readonly [infer Type, ColumnOptions] ? Type : Defined;
type RowOfColumns<Columns> = {
  -readonly [Name in keyof Columns as PropertyOf<Name, Columns[Name]>]: ValueOf<TypeOf<Columns[Name]>>;
};

/**
 * `defineTable('Team', { id: 'number', ownerId: ['number', { property: 'memberId' }] })`: columns in the order of the
 * table, each with its value's type. The column under the property `id` is the primary key.
 */
export function defineTable<const Columns extends Readonly<Record<string, Column>>>(
  tableName: string,
  definitions: Columns,
  databaseKey: readonly string[] = ['id'],
): DatabaseTable<RowOfColumns<Columns>> {
  const columnsArray = Object.entries<Column>(definitions).map(([columnName, column]): DatabaseColumn => {
    const [type, { property = columnName, ...options }] =
      typeof column === 'string' ? [column, {} as ColumnOptions] : column;
    return { columnName, propertyName: property, type, ...options, ...(property === 'id' && { isPrimary: true }) };
  });
  const columns = Object.fromEntries(columnsArray.map((column) => [column.propertyName, column]));
  return { tableName, columns: columns as DatabaseTable<RowOfColumns<Columns>>['columns'], columnsArray, databaseKey };
}

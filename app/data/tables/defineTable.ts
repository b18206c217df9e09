import type { ColumnConverter, DatabaseColumn, DatabaseTable } from './DatabaseTable';
import type { ColumnType, ValueOf } from './ValueTypes';

export interface ColumnOptions {
  /** The entity's property, where it is not the column's name. */
  readonly property?: string;
  readonly converter?: ColumnConverter<never> | ColumnConverter;
  readonly defaultValue?: unknown;
}

export type ColumnList = Readonly<Record<string, ColumnType | readonly [type: ColumnType, options: ColumnOptions]>>;

type PropertyOf<Name, Column> = Column extends readonly [ColumnType, { readonly property: infer Property extends string }]
  ? Property
  : Name;
type TypeOf<Column> = Column extends readonly [infer Type, ColumnOptions] ? Type : Column;
type RowOfList<List> = { -readonly [Name in keyof List as PropertyOf<Name, List[Name]>]: ValueOf<TypeOf<List[Name]>> };

/**
 * `defineTable('Team', { id: 'number', ownerId: ['number', { property: 'memberId' }] })`: columns in the order of the
 * table, each with its value's type. The column under the property `id` is the primary key.
 */
export function defineTable<const List extends ColumnList>(
  tableName: string,
  list: List,
  databaseKey: readonly (keyof RowOfList<List> & string)[] = ['id' as keyof RowOfList<List> & string],
): DatabaseTable<RowOfList<List>> {
  const columnsArray = Object.entries<ColumnList[string]>(list).map(([columnName, column]): DatabaseColumn => {
    const [type, options] = typeof column === 'string' ? [column, {} as ColumnOptions] : column;
    const propertyName = options.property ?? columnName;
    return {
      columnName,
      propertyName,
      type,
      ...(propertyName === 'id' && { isPrimary: true as const }),
      ...(options.converter && { converter: options.converter as ColumnConverter }),
      ...('defaultValue' in options && { defaultValue: options.defaultValue }),
    };
  });
  const columns = Object.fromEntries(columnsArray.map((column) => [column.propertyName, column]));
  return { tableName, columns: columns as DatabaseTable<RowOfList<List>>['columns'], columnsArray, databaseKey };
}

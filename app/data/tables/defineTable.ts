import type { ColumnConverter, DatabaseColumn, DatabaseTable } from './DatabaseTable';

export interface ColumnOptions {
  /** The entity's property, where it is not the column's name. */
  readonly property?: string;
  readonly primary?: true;
  readonly converter?: ColumnConverter<never> | ColumnConverter;
  readonly defaultValue?: unknown;
}

export type ColumnList = Readonly<Record<string, string | readonly [type: string, options: ColumnOptions]>>;

/**
 * `defineTable('Team', { id: ['number', { primary: true }], name: 'string' })`: columns in the order of the table,
 * each with its value's type.
 */
export function defineTable(tableName: string, list: ColumnList, databaseKey: readonly string[] = ['id']): DatabaseTable {
  const columnsArray = Object.entries(list).map(([columnName, column]): DatabaseColumn => {
    const [type, options] = typeof column === 'string' ? [column, {} as ColumnOptions] : column;
    return {
      columnName,
      propertyName: options.property ?? columnName,
      type,
      ...(options.primary && { isPrimary: true as const }),
      ...(options.converter && { converter: options.converter as ColumnConverter }),
      ...('defaultValue' in options && { defaultValue: options.defaultValue }),
    };
  });
  const columns = Object.fromEntries(columnsArray.map((column) => [column.propertyName, column]));
  return { tableName, columns, columnsArray, databaseKey };
}

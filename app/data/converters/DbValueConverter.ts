import type { SqlRow, SqlValue } from '../connection/IDbConnection';
import type { ColumnConverter, DatabaseColumn, DatabaseTable } from '../tables/DatabaseTable';
import { durationToMilliseconds, nullableConverter } from './columnConverters';
import { dateTimeToTicks } from './dateTimeToTicks';

const defaultConverters: Readonly<Record<string, ColumnConverter>> = {
  DateTime: nullableConverter(dateTimeToTicks) as ColumnConverter,
  StoredDay: nullableConverter(dateTimeToTicks) as ColumnConverter,
  Duration: nullableConverter(durationToMilliseconds) as ColumnConverter,
  boolean: nullableConverter<boolean>({
    to: (stored) => Number(stored) !== 0,
    from: (value) => (value ? 1 : 0),
  }) as ColumnConverter,
};

/** Turns the rows of one table into records of its properties, and single values back into what is stored. */
export class DbValueConverter<Row = Record<string, unknown>> {
  private readonly converters: ReadonlyMap<string, ColumnConverter | undefined>;
  private readonly readAll: (row: SqlRow) => Row;

  constructor(private readonly table: DatabaseTable<Row>) {
    this.converters = new Map(table.columnsArray.map((column) => [column.propertyName, this.converterOf(column)]));
    this.readAll = this.reader();
  }

  /** Columns that the row lacks are left out of the record. */
  toEntity(row: SqlRow, columns?: readonly (keyof Row & string)[]): Row {
    return columns ? this.reader('', columns)(row) : this.readAll(row);
  }

  /** A date's, duration's or boolean's conversion by the text of its type; nothing for types that are stored as they are. */
  getDefaultConverterForType(type: string): ColumnConverter | undefined {
    return defaultConverters[type.replace(/ \| null$/, '')];
  }

  /** Converts a value to its stored form, for a write or for a comparison. */
  toStored(propertyName: string, value: unknown): SqlValue {
    const converter = this.converters.get(propertyName);
    if (converter) return converter.from(value);
    return (value ?? null) as SqlValue;
  }

  /** Reads rows in which the key of each property is the prefix followed by its name. */
  reader(prefix = '', columns?: readonly string[]): (row: SqlRow) => Row {
    const read = this.table.columnsArray
      .filter(({ propertyName }) => !columns || columns.includes(propertyName))
      .map((column) => ({
        column,
        name: prefix + column.propertyName,
        converter: this.converters.get(column.propertyName),
      }));

    return (row) => {
      const entity: Record<string, unknown> = {};
      for (const { column, name, converter } of read) {
        const stored = name in row ? row[name] : storedUnderColumnName(row, column);
        if (stored !== undefined) entity[column.propertyName] = converter ? converter.to(stored) : stored;
      }
      return entity as Row;
    };
  }

  private converterOf(column: DatabaseColumn): ColumnConverter | undefined {
    // Some columns hold nulls although their type has none, so no converter ever sees one.
    if (column.converter) return nullableConverter(column.converter);
    return this.getDefaultConverterForType(column.type);
  }
}

/** Rows of hand-written statements carry the columns' own names, in whatever case the table was made with. */
function storedUnderColumnName(row: SqlRow, { columnName }: DatabaseColumn): SqlValue | undefined {
  const wanted = columnName.toLowerCase();
  const found = Object.keys(row).find((name) => name.toLowerCase() === wanted);
  return found === undefined ? undefined : row[found];
}

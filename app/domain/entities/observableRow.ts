import { copyOf } from '@app/data/context/DomainEntity';
import type { DatabaseTable } from '@app/data/tables/DatabaseTable';
import { makeObservable, observableRef } from 'mobx';

interface ObservableRow<Row> {
  /** The stored fields as a plain record, with copies of its dates and durations. */
  toJS(): Row;
}

type RowClass<Row> = new (row: Partial<Row>, defaults?: Partial<Row>) => Row & ObservableRow<Row>;

/**
 * `class Team extends observableRow(teamTable) {}`: a base class with one observable field for each column of the
 * table. A field that the row lacks takes its default, or null; a null in the row stays null.
 */
export function observableRow<Row extends object>(table: DatabaseTable<Row>): RowClass<Row> {
  return observableFields(table.columnsArray.map(({ propertyName }) => propertyName as keyof Row));
}

/** The same for an entity whose fields are not exactly the columns of a table. */
export function observableFields<Row extends object>(fields: readonly (keyof Row)[]): RowClass<Row> {
  const annotations = Object.fromEntries(fields.map((field) => [field, observableRef]));
  const copy = (row: Partial<Row>, defaults: Partial<Row> = {}) =>
    Object.fromEntries(
      fields.map((field) => [field, copyOf(row[field] === undefined ? (defaults[field] ?? null) : row[field])]),
    ) as Row;

  return class {
    constructor(row: Partial<Row>, defaults?: Partial<Row>) {
      Object.assign(this, copy(row, defaults));
      makeObservable<object, PropertyKey>(this, annotations);
    }

    toJS(): Row {
      return copy(this as object);
    }
  } as RowClass<Row>;
}

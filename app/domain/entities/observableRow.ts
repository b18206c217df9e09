import { copyOf } from '@app/data/context/DomainEntity';
import type { DatabaseTable } from '@app/data/tables/DatabaseTable';
import { type IObservableValue, observable } from 'mobx';

interface ObservableRow<Row> {
  /** The stored fields as a plain record, with copies of its dates and durations. */
  toJS(): Row;
  /**
   * The entity's way to the rest of the application. A class narrows it with `declare readonly service: …`. With a field
   * of its own, a failed assertion would print the whole application, so none can be created.
   */
  readonly service?: object;
}

type RowClass<Row> = new (row: Partial<Row>, defaults?: Partial<Row>, service?: object) => Row & ObservableRow<Row>;

/**
 * `class Team extends observableRow(teamTable) {}`: a base class with one observable field for each column of the
 * table. A field that the row lacks takes its default, or null; a null in the row stays null.
 */
export function observableRow<Row extends object>(table: DatabaseTable<Row>): RowClass<Row> {
  return observableFields(table.columnsArray.map(({ propertyName }) => propertyName as keyof Row));
}

/** The same for an entity whose fields are not exactly the columns of a table. */
export function observableFields<Row extends object>(fields: readonly (keyof Row)[]): RowClass<Row> {
  const copy = (row: Partial<Row>, defaults: Partial<Row> = {}) => {
    const values: Partial<Record<keyof Row, unknown>> = {};
    for (const field of fields)
      values[field] = copyOf(row[field] === undefined ? (defaults[field] ?? null) : row[field]);
    return values as Row;
  };

  class Fields {
    readonly #initial: Row;
    /** A field becomes observable when it is first used. Lists create entities by the hundred and read few fields. */
    readonly #boxes: { [Field in keyof Row]?: IObservableValue<Row[Field]> } = {};

    constructor(row: Partial<Row>, defaults?: Partial<Row>, service?: object) {
      this.#initial = copy(row, defaults);
      Object.defineProperty(this, 'service', { value: service });
      for (const [field, accessors] of Fields.#properties) Object.defineProperty(this, field, accessors);
    }

    toJS(): Row {
      return copy(this as object);
    }

    #box<Field extends keyof Row>(field: Field): IObservableValue<Row[Field]> {
      return (this.#boxes[field] ??= observable.box(this.#initial[field], { deep: false, name: String(field) }));
    }

    static readonly #properties = fields.map((field): [keyof Row, PropertyDescriptor & ThisType<Fields>] => [
      field,
      {
        enumerable: true,
        configurable: true,
        get() {
          return this.#box(field).get();
        },
        set(value) {
          this.#box(field).set(value);
        },
      },
    ]);
  }
  return Fields as unknown as RowClass<Row>;
}

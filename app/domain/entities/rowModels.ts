/*
 * Derives converters between stored rows and plain models from a table's column list. createModels
 * works out the field name, parser and nullability of the columns once, and both directions reuse
 * them. Dates and durations leave as text, and the column's type name picks the parser that reads
 * them back. The two exported factories differ only in how they name the model's fields.
 */
import { type DateTime, type Duration, isDateTime, isDuration } from '@app/core/dates/DateTime';
import { ApiTimeSpanFormat, formatDuration, parseTimeSpan } from '@app/core/dates/timeSpan';
import type { DatabaseTable } from '@app/data/tables/DatabaseTable';
import type { CapitalisedModelOf, ModelOf } from '@app/data/tables/models';
import type { TypeNameOf } from '@app/data/tables/ValueTypes';
import { parseInstant, parseStoredDay } from './modelFields';

type Values = Readonly<Record<string, unknown>>;

interface RowModels<Row, Model> {
  toModel(row: Row): Model;
  /** Fields that the model lacks stay absent. Those that are no columns are left out. */
  toPartialEntity(model: Partial<Model>): Partial<Row>;
}

/**
 * The Record type makes the compiler ask for a parser for each type name that TypeNameOf yields
 * here.
 */
const PARSERS: Readonly<Record<TypeNameOf<DateTime | Duration>, (text: string) => unknown>> = {
  DateTime: parseInstant,
  StoredDay: parseStoredDay,
  Duration: parseTimeSpan,
};
const parserOf = new Map(Object.entries(PARSERS));

/**
 * Changes the first letter only: "memberId" becomes "MemberId", and an empty name stays empty.
 */
export const capitalise = (name: string) => name.charAt(0).toUpperCase() + name.slice(1);

/** Every column of the table travels, so a new one needs no line of its own. */
export function modelsOf<Row>(table: DatabaseTable<Row>): RowModels<Row, ModelOf<Row>> {
  return createModels(table, (name) => name);
}

export function capitalisedModelsOf<Row>(table: DatabaseTable<Row>): RowModels<Row, CapitalisedModelOf<Row>> {
  return createModels(table, capitalise);
}

function createModels<Row, Model>(
  { columnsArray }: DatabaseTable<Row>,
  fieldOf: (property: string) => string,
): RowModels<Row, Model> {
  const columns = columnsArray.map(({ propertyName: property, type }) => {
    // "DateTime | null" is cut to "DateTime", which finds its parser, and the difference from the
    // full type marks the column as nullable. A plain "DateTime" is unchanged and so counts as
    // required.
    const required = type.replace(/ \| null$/, '');
    return { property, field: fieldOf(property), parse: parserOf.get(required), isNullable: required !== type };
  });
  return {
    toModel(row) {
      const values = row as Values;
      return Object.fromEntries(columns.map(({ property, field }) => [field, toSent(values[property])])) as Model;
    },
    toPartialEntity(model) {
      const row: Record<string, unknown> = {};
      for (const { property, field, parse, isNullable } of columns) {
        const sent = (model as Values)[field];
        // Only undefined means absent. A null goes on, so that a partial model can clear a column.
        if (sent === undefined) continue;
        // In a nullable column an empty text becomes null too. In a required date column it
        // reaches the parser, which throws.
        if (parse) row[property] = isNullable && !sent ? null : parse(sent as string);
        else row[property] = sent;
      }
      return row as Partial<Row>;
    },
  };
}

function toSent(value: unknown): unknown {
  if (isDateTime(value)) return value.toISOString();
  return isDuration(value) ? formatDuration(value, ApiTimeSpanFormat) : value;
}

import type { DatabaseTable } from '@app/data/tables/DatabaseTable';
import type { TypeNameOf } from '@app/data/tables/ValueTypes';
import type { StoredRow } from './LocalTable';
import { type FieldsByKind, ModelShape } from './ModelShape';

type Kind = keyof FieldsByKind;

/** What is no number and no list of records. */
const KINDS: Readonly<Record<Exclude<TypeNameOf<unknown>, TypeNameOf<number | readonly object[]>>, Kind>> = {
  any: 'any',
  boolean: 'boolean',
  string: 'text',
  Locale: 'text',
  DateTime: 'date',
  StoredDay: 'date',
  Duration: 'span',
  'number[]': 'numbers',
  'string[]': 'any',
  'CalendarRecurrenceDataType | {}': 'record',
  DeprecatedNonSyncedMemberSettingsBag: 'record',
  'number | {\n  id: any;\n  start: any;\n} | IStageEventModel': 'any',
};
const kinds = new Map<string, Kind>(Object.entries(KINDS));

function kindOf(property: string, type: string): Kind {
  if (type === 'string' && /^id$|Id$/.test(property)) return 'guid';
  return kinds.get(type) ?? (type.endsWith('[]') ? 'records' : 'number');
}

/**
 * The shape of rows that travel with the columns of their table. The owner may be missing, and so may whatever can be
 * null. `unlike` names the fields that differ from their columns, and `fieldOf` gives a column's name as it travels.
 */
export function shapeOfTable(
  { columnsArray }: DatabaseTable<StoredRow>,
  unlike: FieldsByKind = {},
  fieldOf = (property: string) => property,
): ModelShape {
  const fields = new Map<Kind, string>(Object.entries(unlike) as [Kind, string][]);
  const named = new Set(Object.values(unlike).join(' ').replaceAll('?', '').split(/\s+/));
  for (const { propertyName, type } of columnsArray) {
    const field = fieldOf(propertyName);
    // Only the device notes this, about its own copy.
    if (named.has(field) || propertyName === 'isSynchronized') continue;
    const required = type.replace(/ \| null$/, '');
    const kind = kindOf(propertyName, required);
    const mark = required !== type || propertyName === 'memberId' ? '?' : '';
    fields.set(kind, `${fields.get(kind) ?? ''} ${field}${mark}`);
  }
  return new ModelShape(Object.fromEntries(fields));
}

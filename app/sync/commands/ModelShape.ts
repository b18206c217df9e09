import { parseTimeSpan } from '@app/core/dates/timeSpan';
import type { EntityKey } from '@app/data/changes/EntityChangeManager';
import type { RowStub } from '@app/domain/sync/ISyncService';
import moment from 'moment';

const DATE_TIME = /^\d{4}-\d\d-\d\d(?:T\d\d:\d\d(?::\d\d(?:\.\d+)?)?(?:Z|[+-]\d\d:\d\d)?)?$/;
const ID = /^[A-Za-z0-9-]+$/;

export function isRecord(value: unknown): value is Readonly<Record<string, unknown>> {
  return typeof value === 'object' && value !== null && !Array.isArray(value);
}

function isDate(value: unknown): value is string {
  return typeof value === 'string' && DATE_TIME.test(value) && !Number.isNaN(Date.parse(value));
}

function isTimeSpan(value: unknown): boolean {
  try {
    return typeof value === 'string' && parseTimeSpan(value).isValid();
  } catch {
    return false;
  }
}

const KINDS = {
  number: Number.isFinite,
  text: (value: unknown) => typeof value === 'string',
  /** An id that may become part of an address or a file name. */
  guid: (value: unknown) => typeof value === 'string' && ID.test(value),
  boolean: (value: unknown) => typeof value === 'boolean',
  date: isDate,
  span: isTimeSpan,
  spanOrSeconds: (value: unknown) => isTimeSpan(value) || Number.isFinite(value),
  numbers: (value: unknown) => Array.isArray(value) && value.every(Number.isFinite),
  records: (value: unknown) => Array.isArray(value) && value.every(isRecord),
  record: isRecord,
  any: () => true,
};

const TESTS = new Map<string, (value: unknown) => boolean>(Object.entries(KINDS));

export type FieldsByKind = Partial<Record<keyof typeof KINDS, string>>;

/**
 * The fields of a resource's rows by their kinds, as `new ModelShape({ number: 'id parentId?', date: 'updated?' })`.
 * A field with a question mark may be null or missing. A row is stored only if all these fields fit. Its
 * other fields are stored unchecked.
 */
export class ModelShape {
  private readonly fields = new Map<string, { readonly kind: string; readonly isOptional: boolean }>();
  private readonly idField: string;

  constructor(
    fieldsByKind: FieldsByKind,
    /** The shapes of the records inside a field. */
    private readonly nested: Readonly<Record<string, ModelShape>> = {},
  ) {
    for (const [kind, names] of Object.entries(fieldsByKind)) {
      for (const name of names.trim().split(/\s+/)) {
        this.fields.set(name.replace('?', ''), { kind, isOptional: name.endsWith('?') });
      }
    }
    this.idField = this.fields.has('Id') ? 'Id' : 'id';
  }

  has(field: string): boolean {
    return this.fields.has(field);
  }

  /** Undefined unless the model has an id of the right kind. */
  idOf(model: unknown): EntityKey | undefined {
    const id = isRecord(model) ? model[this.idField] : undefined;
    return this.isId(id) ? id : undefined;
  }

  isId(id: unknown): id is EntityKey {
    return this.fits(this.idField, id);
  }

  /** A change to a stored row may leave fields out, a new row may not. The error names the field and never its value. */
  check(model: unknown, { isNew }: { readonly isNew: boolean }): void {
    if (!isRecord(model)) throw new Error('The web service answered without a row');
    for (const [name, { kind, isOptional }] of this.fields) {
      const value = model[name];
      const isExcused = value === undefined ? isOptional || !isNew : value === null && isOptional;
      if (!isExcused && !this.fits(name, value)) {
        throw new Error(`"${name}" of row ${this.idOf(model)} is ${value === undefined ? 'missing' : `no ${kind}`}`);
      }
      if (value) for (const inner of [value].flat()) this.nested[name]?.check(inner, { isNew: true });
    }
  }

  /** The model field for field, with its dates read as UTC. */
  copy(model: object, renamed: Readonly<Record<string, string>> = {}): object {
    const read = ([name, value]: [string, unknown]) => [
      Object.hasOwn(renamed, name) ? renamed[name] : name,
      this.fields.get(name)?.kind === 'date' && typeof value === 'string' ? moment.utc(value) : value,
    ];
    return Object.fromEntries(Object.entries(model).map(read));
  }

  /** Checks and copies the whole row with which the web service answers a push. */
  read(model: object): object {
    this.check(model, { isNew: true });
    return this.copy(model);
  }

  /** One entry that cannot be read fails the list: leaving it out would delete the row that it stands for. */
  toStubs(models: unknown): RowStub[] {
    if (!Array.isArray(models)) throw new Error('The web service answered without a list');
    return models.map((stub: unknown) => {
      if (!isRecord(stub) || !this.isId(stub.id)) throw new Error('The list of stubs holds an invalid id');
      const updated = stub.updated ?? '1970-01-01';
      if (!isDate(updated)) throw new Error(`The stub of row ${stub.id} has an invalid date`);
      // Each synchronisation reads thousands of these, and a number is read several times as fast as a text.
      return { id: stub.id, updated: moment.utc(updated.endsWith('Z') ? Date.parse(updated) : updated) };
    });
  }

  private fits(name: string, value: unknown): boolean {
    return TESTS.get(this.fields.get(name)?.kind ?? '')?.(value) ?? false;
  }
}

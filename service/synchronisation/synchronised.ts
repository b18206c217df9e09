import { toPascalCase } from '../server/keyCase';
import { type Answer, Refusal, type Resource, type ServiceRequest } from '../server/Resource';
import { memberTable } from '../store/Store';
import type { Table } from '../store/Table';
import { massUpdateTable } from './MassUpdate';

const BATCH_SIZE = 100;

export interface Row {
  readonly id: number | string;
  /** UTC. */
  readonly updated: string;
  readonly [field: string]: unknown;
}

export interface SynchronisedTable {
  readonly path: string;
  /** Its name in the data file; the rows have camel-case keys. */
  readonly table: string;
  /** The rows are the same for every member. */
  readonly isCatalogue?: boolean;
}

/**
 * A table that devices hold too: it answers a list of ids and times, rows by `ids`, and the changes of a mass update
 * by `mu`. A resource that also takes rows adds its own handlers to what this gives.
 */
export function synchronised({ path, table, isCatalogue = false }: SynchronisedTable): Resource {
  const rowsFor = (request: ServiceRequest): Table<Row> =>
    isCatalogue ? request.data.table(table) : memberTable<Row>(table)(request);
  return {
    path,
    get: (request) => {
      const update = request.query.get('mu');
      if (update !== null) return rowAnswer(request, readMassUpdate(request, update));
      const ids = request.query.get('ids');
      const rows = rowsFor(request);
      if (ids === null)
        return rowAnswer(
          request,
          rows.all().map(({ id, updated }) => ({ id, updated })),
        );
      return rowAnswer(
        request,
        ids.split(',').flatMap((id) => rows.get(id) ?? []),
      );
    },
  };
}

/** Keeps a row that a device sent, or that the web service made, and stamps it. */
export function storeRow<Fields extends { readonly id: Row['id'] }>(table: Table<Row>, fields: Fields): Fields & Row {
  const row = { ...fields, updated: new Date().toISOString() };
  table.set(row.id, row);
  return row;
}

/** In the key case that the device asked for. */
export function rowAnswer(request: ServiceRequest, body: unknown): Answer {
  return {
    body: request.wantsCamelCase ? body : toPascalCase(body),
    headers: { 'Velantor-BatchSize': String(BATCH_SIZE) },
  };
}

function readMassUpdate({ data, query }: ServiceRequest, id: string) {
  const update = massUpdateTable(data).get(id);
  if (!update) throw new Refusal(404, 'There is no such update');
  const start = Number(query.get('c') ?? 0);
  const end = start + BATCH_SIZE;
  return { items: update.items.slice(start, end), continuation: end < update.items.length ? String(end) : null };
}

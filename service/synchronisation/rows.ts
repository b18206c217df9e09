import { groupify } from '@app/core/tools/collections';
import { isDeepStrictEqual } from 'node:util';
import { instant, orNull, record } from '../server/input';
import type { Store } from '../store/Store';
import type { Key, Table } from '../store/Table';

/** What devices hold too. Rows are kept with camel-case keys, and their durations as seconds. */
export interface Row {
  readonly id: Key;
  /** UTC. */
  readonly updated: string;
}

export type Unstamped<Stored> = Omit<Stored, 'updated'>;

/** A table of the store, or a list that is part of the program. */
export type Rows<Stored> = Pick<Table<Stored>, 'get' | 'all'>;

export function fixedRows<Stored extends Row>(rows: readonly Stored[]): Rows<Stored> {
  const byId = new Map(rows.map((row) => [String(row.id), row]));
  return { get: (id) => byId.get(String(id)), all: () => [...rows] };
}

export const toStubs = (rows: readonly Row[]) => rows.map(({ id, updated }) => ({ id, updated }));

/** Keeps a row and stamps it. Devices compare whole seconds, so each change of a row gets a second of its own. */
export function storeRow<Fields extends Pick<Row, 'id'>>(
  table: Table<NoInfer<Fields> & Row>,
  fields: Fields,
): Fields & Row {
  const before = table.get(fields.id);
  const earliest = before ? (Math.floor(Date.parse(before.updated) / 1000) + 1) * 1000 : 0;
  const row = { ...fields, updated: new Date(Math.max(Date.now(), earliest)).toISOString() };
  table.set(row.id, row);
  return row;
}

/** More than can be given, so that the ids never run ahead of the time. */
const IDS_PER_MILLISECOND = 1000;

const readTime = record({ updated: orNull(instant) });

/**
 * Keeps what a rider has chosen, unless a later choice from another device has arrived before it. Gives the row that
 * holds. Its stamp is the time of the choice, to the millisecond.
 */
export function storeChoice<Fields extends Pick<Row, 'id'>>(
  table: Table<NoInfer<Fields> & Row>,
  fields: Fields,
  body: unknown,
): Fields & Row {
  const before = table.get(fields.id);
  const latest = before ? Date.parse(before.updated) : 0;
  // A time in the future comes from a device whose clock is ahead, and counts as now. The stamp given last may lie a
  // moment after now, and the choice that follows it is still the later one.
  const time = Math.min(readTime(body).updated ?? Infinity, Math.max(Date.now(), latest));
  if (before && latest > time) return before;
  const row = { ...fields, updated: new Date(Math.max(time, latest + 1)).toISOString() };
  table.set(row.id, row);
  return row;
}

/** Makes a computed table hold just these rows. One that is as it was keeps its stamp, so no device pulls it again. */
export function replaceRows<Fields extends Pick<Row, 'id'>>(
  table: Table<NoInfer<Fields> & Row>,
  rows: readonly Fields[],
): void {
  const left = new Map<Key, Row>(table.all().map((row) => [row.id, row]));
  for (const row of rows) {
    const before = left.get(row.id);
    left.delete(row.id);
    if (!isDeepStrictEqual({ ...row, updated: before?.updated }, before)) storeRow(table, row);
  }
  for (const id of left.keys()) table.delete(id);
}

/** Gives each computed row the id of the stored row with the same identity, or a new one. */
export function withIds<Fields>(
  data: Store,
  rows: readonly Fields[],
  stored: readonly (Fields & { readonly id: number })[],
  identityOf: (row: Fields) => string,
): (Fields & { id: number })[] {
  const known = groupify(stored, identityOf);
  return rows.map((row) => ({ ...row, id: known.get(identityOf(row))?.shift()?.id ?? nextId(data) }));
}

/**
 * Unique among all members, because the riders of one device share its tables. It grows with the time too: a new data
 * file, or a backup, must not give another row an id that devices know from before.
 */
export function nextId(data: Store): number {
  const counters = data.table<number>('Counter');
  const id = Math.max((counters.get('id') ?? 0) + 1, Date.now() * IDS_PER_MILLISECOND);
  counters.set('id', id);
  return id;
}

/** As "[d.]hh:mm:ss". */
export function toTimeSpan(seconds: number): string {
  const days = Math.floor(seconds / 86_400);
  return (days ? `${days}.` : '') + new Date(seconds * 1000).toISOString().slice(11, 19);
}

export const toOptionalTimeSpan = (seconds: number | null) => (seconds === null ? null : toTimeSpan(seconds));

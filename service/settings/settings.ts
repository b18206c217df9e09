/*
 * Answers questions for settings by their ids, from a table of the member's own or from one that
 * is shared. Both reads go through the same lookup, but only the member's table takes writes: the
 * body is checked first, then weighed against the stored row by its stamp.
 */
import type { DbMemberSetting } from '@app/data/tables/memberTables';
import { anyValue, matching, type ReadersOf, record } from '../server/input';
import type { Resource } from '../server/Resource';
import { tablePerMember } from '../store/Store';
import type { Table } from '../store/Table';
import { storeChoice } from '../synchronisation/rows';
import { massUpdatePage } from '../synchronisation/synchronised';

export interface Setting {
  readonly id: string;
  readonly value: unknown;
  readonly updated: string;
}

export const settingsOf = tablePerMember<Setting>('MemberSetting');

/**
 * A comma in an id would make it unreachable, because `findSettings` splits the list of ids at
 * commas.
 */
export const readSetting = record({
  id: matching(/^[^,\p{Cc}]{1,200}$/u, 'a key'),
  value: anyValue(256 * 1024),
} satisfies ReadersOf<DbMemberSetting>);

function findSettings(table: Table<Setting>, query: URLSearchParams): Setting[] {
  // Rows come in the order of the ids asked for, and an id without a row is left out, so
  // `unknown,calendar-view` gives at most one row.
  return (query.get('ids') ?? '').split(',').flatMap((id) => table.get(id) ?? []);
}

/** The member's own. */
export const memberSettings: Resource = {
  path: 'v1/membersettings',
  get: (request) => massUpdatePage(request) ?? { body: findSettings(settingsOf(request), request.query) },
  put: (request) => {
    // The raw body goes along because the checked one has no `updated`.
    return { body: storeChoice(settingsOf(request), readSetting(request.body), request.body) };
  },
};

/** The maker's, alike for all devices. */
export const settings: Resource = {
  path: 'v1/settings',
  get: ({ data, query }) => ({ body: findSettings(data.table('Setting'), query) }),
};

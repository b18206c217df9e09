import type { DbMemberSetting } from '@app/data/tables/memberTables';
import { anyValue, matching, type ReadersOf, record } from '../server/input';
import type { Resource } from '../server/Resource';
import { memberTable } from '../store/Store';
import type { Table } from '../store/Table';
import { storeRow } from '../synchronisation/rows';
import { massUpdatePage } from '../synchronisation/synchronised';

export interface Setting {
  readonly id: string;
  readonly value: unknown;
  readonly updated: string;
}

export const settingsOf = memberTable<Setting>('MemberSetting');

const readSetting = record({
  id: matching(/^[^,\p{Cc}]{1,200}$/u, 'a key'),
  value: anyValue(256 * 1024),
} satisfies ReadersOf<DbMemberSetting>);

function findSettings(table: Table<Setting>, query: URLSearchParams): Setting[] {
  return (query.get('ids') ?? '').split(',').flatMap((id) => table.get(id) ?? []);
}

/** The member's own. */
export const memberSettings: Resource = {
  path: 'v1/membersettings',
  get: (request) => massUpdatePage(request) ?? { body: findSettings(settingsOf(request), request.query) },
  put: (request) => {
    // Stamped here: other devices find the last change by its time, whatever the sender's clock says.
    return { body: storeRow(settingsOf(request), readSetting(request.body)) };
  },
};

/** The maker's, alike for all devices. */
export const settings: Resource = {
  path: 'v1/settings',
  get: ({ data, query }) => ({ body: findSettings(data.table('Setting'), query) }),
};

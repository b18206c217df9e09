import { readObject, readText, type Resource } from '../server/Resource';
import type { Table } from '../store/Table';

export interface Setting {
  readonly id: string;
  readonly value: unknown;
  readonly updated: string;
}

function findSettings(table: Table<Setting>, query: URLSearchParams): Setting[] {
  return (query.get('ids') ?? '').split(',').flatMap((id) => table.get(id) ?? []);
}

/** The member's own. */
export const memberSettings: Resource = {
  path: 'v1/membersettings',
  get: ({ memberTable, query }) => ({ body: findSettings(memberTable('MemberSetting'), query) }),
  put: (request) => {
    const id = readText(request, 'id');
    // Stamped here: other devices find the last change by its time, whatever the sender's clock says.
    const setting: Setting = { id, value: readObject(request).value ?? null, updated: new Date().toISOString() };
    request.memberTable<Setting>('MemberSetting').set(id, setting);
    return { body: setting };
  },
};

/** The maker's, alike for all devices. */
export const settings: Resource = {
  path: 'v1/settings',
  get: ({ data, query }) => ({ body: findSettings(data.table('Setting'), query) }),
};

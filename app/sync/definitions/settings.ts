/*
 * Describes how two tables of settings are matched with the web service, which answers with all
 * requested settings at once. Each definition uses one list of synchronised keys three times: for
 * the request, to drop other entries from the answer, and to choose the local rows. A key outside
 * the list therefore stays on the device. Member settings are also sent, one at a time, while
 * global settings are only pulled.
 */
import { withCamelCaseKeys } from '@app/api/jsonFormat';
import type { EntityKey } from '@app/data/changes/EntityChangeManager';
import { type DbMemberSetting, memberSettingTable } from '@app/data/tables/memberTables';
import { globalSettingTable } from '@app/data/tables/systemTables';
import { getMemberSettingSyncIds } from '@app/domain/settings/MemberSettingKey';
import { MemberSettingsEndpoint } from '@app/domain/settings/MemberSettingsEndpoint';
import { getSettingSyncIds, SettingEndpoint } from '@app/domain/settings/SettingEndpoint';
import { define } from '../commands/Definition';
import { ModelShape } from '../commands/ModelShape';
import { WholeList } from './sources';

/**
 * The value may be of any kind or missing. The same shape also reads the answer to a sent setting.
 */
const shape = new ModelShape({ text: 'id', any: 'value?', date: 'updated?' });

/** A setting that was looked up and never set has a row without a time stamp. Such a default is not sent. */
const wasSet = ({ updated, isSynchronized }: DbMemberSetting) => !!updated || isSynchronized;

/** Only the synchronised keys take part; the others belong to this device. */
export const memberSettings = define({
  table: memberSettingTable,
  shape,
  isChoice: true,
  // WholeList answers batches from what its last getStubs kept, so stubs and batches of a run must
  // come from the same instance.
  endpoint(client) {
    const endpoint = new MemberSettingsEndpoint(client);
    const ids = getMemberSettingSyncIds();
    return new WholeList(endpoint.path, (signal) => endpoint.get(ids, signal), ids);
  },
  // Given ids narrow the synchronised keys and never widen them: with keys a, b and c, the ids b
  // and x read only b. Defaults that were never set are left out, so they do not count as local
  // rows.
  async getLocalEntities({ table }, _stubs, ids?: readonly EntityKey[]) {
    const keys = getMemberSettingSyncIds().filter((key) => !ids || ids.includes(key));
    return (await table(memberSettingTable).read({ id: keys })).filter(wasSet);
  },
  outbound: {
    // For a row that is not synchronised, wasSet comes down to having a time stamp.
    isEligible: (row) => !row.isSynchronized && wasSet(row),
    // An undefined value becomes null, because JSON would drop the field altogether.
    async push({ id, value = null, updated }, { httpClient }, signal) {
      const setting = { id, value, updated: updated?.toISOString() };
      const { data } = await new MemberSettingsEndpoint(httpClient).put(setting, signal);
      // The keys must be in camel case before the shape looks for its fields.
      return shape.read(withCamelCaseKeys(data));
    },
  },
});

/** The table holds the device's own settings too, which take no part. */
export const globalSettings = define({
  table: globalSettingTable,
  shape,
  endpoint(client) {
    const endpoint = new SettingEndpoint(client);
    const ids = getSettingSyncIds();
    return new WholeList(endpoint.path, (signal) => endpoint.get(ids, signal), ids);
  },
  // The value is stored as text. A text stays as it is, without added quotes, and anything else
  // becomes JSON: true is stored as 'true' and 5 as '5'.
  map: ({ value, ...model }) => ({
    ...shape.copy(model),
    value: typeof value === 'string' ? value : JSON.stringify(value),
  }),
  getLocalEntities: ({ table }) => table(globalSettingTable).read({ id: getSettingSyncIds() }),
});

import { Endpoint } from '@app/api/Endpoint';
import type { DbMemberSetting } from '@app/data/tables/memberTables';
import type { OwnModelOf } from '@app/data/tables/models';
import type { AxiosResponse } from 'axios';

/** A setting as the web service sends and takes it. */
export interface ServerMemberSetting extends Omit<OwnModelOf<DbMemberSetting>, 'updated'> {
  readonly updated?: string | null;
}

export class MemberSettingsEndpoint extends Endpoint {
  readonly path = 'v1/membersettings';

  /** Settings that the web service doesn't have are missing from the answer. */
  get(ids: readonly string[], signal?: AbortSignal): Promise<AxiosResponse<ServerMemberSetting[]>> {
    return this.client.get(`${this.path}?ids=${ids.map(encodeURIComponent).join(',')}`, { signal }, false);
  }

  /** Resolves with the setting as it was stored. */
  put(setting: ServerMemberSetting, signal?: AbortSignal): Promise<AxiosResponse<ServerMemberSetting>> {
    return this.client.put(this.path, setting, { signal });
  }
}

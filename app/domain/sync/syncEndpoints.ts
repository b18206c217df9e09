import { Endpoint, listOf } from '@app/api/Endpoint';
import { JsonFormatHeader, withCamelCaseKeys } from '@app/api/jsonFormat';
import type { AxiosResponse } from 'axios';

/** The window around today, and a list of stubs for each table that has rows in it. */
export interface PrimeData {
  readonly range: readonly [start: string, end: string];
  readonly [stubs: string]: unknown;
}

export class PrimeEndpoint extends Endpoint {
  readonly path = 'v1/prime';

  /** The web service chooses each end of the window that is not given. The answer never comes from the cache. */
  get(signal?: AbortSignal, { past = 0, future = 0 } = {}): Promise<AxiosResponse<PrimeData>> {
    const query = [past && `p=${past}`, future && `f=${future}`].filter(Boolean).join('&');
    return this.client.get(query ? `${this.path}?${query}` : this.path, {
      camelCase: true,
      forceUpdate: true,
      signal,
    });
  }
}

/** A change to many rows of one table, which the web service publishes as one unit. */
export interface MassUpdate {
  readonly id: string;
  /** The entity type name of the table. */
  readonly type: string;
  readonly date: string;
  /** It is applied once for the device, and not once for each member. */
  readonly isGeneral: boolean;
}

export interface MassUpdatePage {
  readonly items?: readonly object[] | null;
  readonly continuation?: string | null;
}

/** How the rows of a mass update can be fetched. */
export enum Fetch {
  Full = 0,
  Batch = 1,
}

export class MassUpdateEndpoint extends Endpoint {
  readonly path = 'v1/massupdates';

  async get(signal?: AbortSignal): Promise<MassUpdate[]> {
    return listOf(await this.client.get<MassUpdate[]>(this.path, { signal })).map(withCamelCaseKeys);
  }

  /** The changed rows come from the table's own resource, in the format of its batches. */
  async getPage(
    resource: { readonly path: string; readonly batch?: { readonly camelCase?: boolean } },
    id: string,
    continuation: string | null,
    signal?: AbortSignal,
  ): Promise<MassUpdatePage> {
    const query = `mu=${encodeURIComponent(id)}${continuation ? `&c=${encodeURIComponent(continuation)}` : ''}`;
    const headers = JsonFormatHeader(resource.batch?.camelCase);
    const { data } = await this.client.get<MassUpdatePage>(`${resource.path}?${query}`, { headers, signal });
    return withCamelCaseKeys(data);
  }
}

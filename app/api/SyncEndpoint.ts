import type { AxiosResponse } from 'axios';
import { Endpoint, listOf } from './Endpoint';
import type { HttpClient } from './HttpClient';
import { getBatchSizeHeader, JsonFormatHeader } from './jsonFormat';

export type RowId = number | string;

export interface Stub {
  readonly id: RowId;
  /** UTC. */
  readonly updated: string;
}

interface RequestForm {
  /** Query text that goes with every request of this kind, as "i2=true". */
  readonly additionalParams?: string;
  readonly camelCase?: boolean;
}

export interface SyncEndpointOptions {
  readonly path: string;
  /** Rows by id, by default in Pascal case. */
  readonly batch?: RequestForm;
  /** The list of ids and times, by default in camel case. */
  readonly stubs?: RequestForm;
}

export interface BatchResult<Model = Record<string, unknown>> {
  readonly models: Model[];
  readonly preferredBatchSize: number | undefined;
}

/** The remote side of a synchronised table: it lists the ids and update times of its rows, and serves rows by id. */
export class SyncEndpoint<Model = Record<string, unknown>> extends Endpoint {
  constructor(
    readonly options: SyncEndpointOptions,
    client?: HttpClient,
  ) {
    super(client);
  }

  override get path(): string {
    return this.options.path;
  }

  async getStubs(signal?: AbortSignal): Promise<BatchResult<Stub>> {
    const { additionalParams = '', camelCase = true } = this.options.stubs ?? {};
    const query = additionalParams.trim();
    const url = query ? `${this.getBaseUrl()}?${query}` : this.getBaseUrl();
    return toBatch(await this.client.get<Stub[]>(url, { headers: JsonFormatHeader(camelCase), signal }, false));
  }

  fetchBatch(ids: readonly RowId[], signal?: AbortSignal, useCache = true): Promise<AxiosResponse<Model[]>> {
    const { additionalParams = '', camelCase } = this.options.batch ?? {};
    const query = [`ids=${ids.join(',')}`, additionalParams.trim()].filter(Boolean).join('&');
    const headers = JsonFormatHeader(camelCase);
    return this.client.get<Model[]>(`${this.getBaseUrl()}?${query}`, { headers, signal }, useCache);
  }

  /** Bypasses the client's cache, since the row may have changed within the last second. */
  async getLatest(id: RowId, signal?: AbortSignal): Promise<Model | undefined> {
    return listOf(await this.fetchBatch([encodeURIComponent(id)], signal, false))[0];
  }

  /** A failed batch is retried in halves. Once a batch is down to three rows, they are requested one by one. */
  async getBatch(ids: readonly RowId[], signal?: AbortSignal): Promise<BatchResult<Model>> {
    try {
      return toBatch(await this.fetchBatch(ids, signal));
    } catch (failure) {
      if (ids.length === 0 || signal?.aborted) throw failure;
    }
    const isSmall = ids.length < 4;
    const half = Math.ceil(ids.length / 2);
    const pieces = isSmall ? ids.map((id) => [id]) : [ids.slice(0, half), ids.slice(half)];
    const models: Model[] = [];
    let preferredBatchSize: number | undefined;
    for (const piece of pieces) {
      const batch = isSmall ? toBatch(await this.fetchBatch(piece, signal)) : await this.getBatch(piece, signal);
      models.push(...batch.models);
      preferredBatchSize = batch.preferredBatchSize;
    }
    return { models, preferredBatchSize };
  }
}

function toBatch<Model>(response: AxiosResponse<Model[]>): BatchResult<Model> {
  return { models: listOf(response), preferredBatchSize: getBatchSizeHeader(response) };
}

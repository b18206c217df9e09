// The kinds of resource that definitions read from.

import { listOf } from '@app/api/Endpoint';
import type { HttpClient } from '@app/api/HttpClient';
import { withCamelCaseKeys } from '@app/api/jsonFormat';
import { type BatchResult, type RowId, SyncEndpoint } from '@app/api/SyncEndpoint';
import type { AxiosResponse } from 'axios';
import type { RowSource } from '../commands/Definition';

/** A resource that has nothing but stubs and batches, both in camel case. */
export function resourceAt<Model extends object = object>(path: string) {
  return (client: HttpClient) => new SyncEndpoint<Model>({ path, batch: { camelCase: true } }, client);
}

/** A resource that answers with all of its rows at once. They serve as the stubs, and batches need no request. */
export class WholeList<Model extends { readonly id: RowId }> implements RowSource<Model> {
  readonly options: RowSource<Model>['options'];
  private models: Model[] = [];

  constructor(
    path: string,
    private readonly get: (signal: AbortSignal) => Promise<AxiosResponse<Model[]>>,
    /** Rows under other ids are ignored. */
    private readonly ids?: readonly RowId[],
  ) {
    this.options = { path, batch: { camelCase: true } };
  }

  async getStubs(signal: AbortSignal): Promise<BatchResult<object>> {
    const models = listOf(await this.get(signal)).map(withCamelCaseKeys);
    // An entry without a text for an id stays in, so that the list is refused.
    this.models = models.filter((model) => typeof model?.id !== 'string' || (this.ids?.includes(model.id) ?? true));
    return { models: this.models, preferredBatchSize: undefined };
  }

  async getBatch(ids: readonly RowId[]): Promise<BatchResult<Model>> {
    return { models: this.models.filter(({ id }) => ids.includes(id)), preferredBatchSize: undefined };
  }
}

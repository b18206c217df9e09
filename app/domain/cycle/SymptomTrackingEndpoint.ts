/*
 * Exchanges tracked symptom entries with the web service. The model type and `toModel` both derive
 * from the table definition, so a changed column reaches them without edits here.
 */
import type { HttpClient } from '@app/api/HttpClient';
import { SyncEndpoint } from '@app/api/SyncEndpoint';
import type { RowOf } from '@app/data/tables/DatabaseTable';
import type { ModelOf } from '@app/data/tables/models';
import { symptomTrackingTable } from '@app/data/tables/surveyTables';
import type { AxiosResponse } from 'axios';
import { modelsOf } from '../entities/rowModels';

export type SymptomTrackingModel = ModelOf<RowOf<typeof symptomTrackingTable>>;

export const { toModel } = modelsOf(symptomTrackingTable);

export class SymptomTrackingEndpoint extends SyncEndpoint<SymptomTrackingModel> {
  constructor(client?: HttpClient) {
    super({ path: 'v1/symptomtracking', batch: { camelCase: true } }, client);
  }

  /**
   * Sends one entry outside the batches, so it sets `camelCase` itself. Resolves with the whole
   * response, not just its data.
   */
  put(model: SymptomTrackingModel, signal?: AbortSignal): Promise<AxiosResponse<SymptomTrackingModel>> {
    return this.client.put(this.path, model, { camelCase: true, signal });
  }
}

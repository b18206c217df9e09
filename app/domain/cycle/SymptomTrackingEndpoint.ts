import type { HttpClient } from '@app/api/HttpClient';
import { SyncEndpoint } from '@app/api/SyncEndpoint';
import type { Symptom } from '@app/data/tables/storedRecords';
import type { AxiosResponse } from 'axios';

export interface SymptomTrackingModel {
  readonly id: number;
  readonly date: string;
  readonly periodFlowId: number | null;
  readonly symptoms: readonly Symptom[];
  readonly updated: string;
}

export class SymptomTrackingEndpoint extends SyncEndpoint<SymptomTrackingModel> {
  constructor(client?: HttpClient) {
    super({ path: 'v1/symptomtracking', batch: { camelCase: true } }, client);
  }

  put(model: SymptomTrackingModel, signal?: AbortSignal): Promise<AxiosResponse<SymptomTrackingModel>> {
    return this.client.put(this.path, model, { camelCase: true, signal });
  }
}

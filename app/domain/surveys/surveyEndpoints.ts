import { listOf } from '@app/api/Endpoint';
import type { HttpClient } from '@app/api/HttpClient';
import { withCamelCaseKeys } from '@app/api/jsonFormat';
import { type Stub, SyncEndpoint } from '@app/api/SyncEndpoint';
import type { SurveyWorkoutType } from '@app/core/enumerations';
import type { classificationTable } from '@app/data/tables/activityTables';
import type { RowOf } from '@app/data/tables/DatabaseTable';
import type { surveyOptionTable, surveyResponseTable } from '@app/data/tables/surveyTables';
import type { RidePackageModel } from '@app/formats/ride-file/rideDataModels';

/** A row as it travels: its dates are texts, and what only the device knows is left out. */
type ModelOf<Row, Dates extends keyof Row> = Omit<Row, Dates | 'memberId' | 'isSynchronized'> & Record<Dates, string>;

export interface ClassificationRequest {
  readonly id: string;
  readonly ftp: number;
  readonly workoutId: number | null;
  readonly package: RidePackageModel;
}

/** `surveyOptions` names the answers that the survey offers for the ride. */
export type ClassificationModel = ModelOf<RowOf<typeof classificationTable>, 'updated'> & { surveyOptions: Stub[] };

export class ClassificationEndpoint extends SyncEndpoint<ClassificationModel> {
  constructor(client?: HttpClient) {
    super({ path: 'v1/classifications', batch: { camelCase: true } }, client);
  }

  async classify(request: ClassificationRequest, signal?: AbortSignal): Promise<ClassificationModel> {
    return (await this.client.post<ClassificationModel>(this.path, request, { camelCase: true, signal })).data;
  }
}

type SurveyResponseRow = RowOf<typeof surveyResponseTable>;

export type SurveyResponseModel = ModelOf<SurveyResponseRow, 'created' | 'updated'>;
export type SurveyOptionTree = ModelOf<RowOf<typeof surveyOptionTable>, 'updated'> & { children: SurveyOptionTree[] };

/** A ride that is still waiting for its survey. */
export interface MissedSurvey {
  readonly id: string;
  readonly type: SurveyWorkoutType;
  readonly isOutside: boolean;
  readonly hasAssociatedWorkout: boolean;
  readonly isRace: boolean;
}

export function toModel({ id, created, surveyOptionId, text, type, updated }: SurveyResponseRow): SurveyResponseModel {
  return { id, created: created.toISOString(), surveyOptionId, text, type, updated: updated.toISOString() };
}

export class SurveyResponseEndpoint extends SyncEndpoint<SurveyResponseModel> {
  constructor(client?: HttpClient) {
    super({ path: 'v1/surveyresponses', batch: { camelCase: true } }, client);
  }

  /** Any failure gives an empty list. */
  getOptions(workoutRecordId: string): Promise<SurveyOptionTree[]> {
    return this.client
      .get<SurveyOptionTree[]>(`${this.path}/options/${encodeURIComponent(workoutRecordId)}`, { camelCase: true })
      .then(listOf)
      .catch(() => []);
  }

  /** Resolves with the response as the web service has stored it. */
  async put(model: SurveyResponseModel, signal?: AbortSignal): Promise<SurveyResponseModel> {
    return withCamelCaseKeys((await this.client.put<SurveyResponseModel>(this.path, model, { signal })).data);
  }

  async check(): Promise<MissedSurvey | null> {
    return (await this.client.get<MissedSurvey | null>(`${this.path}/check`, { camelCase: true })).data || null;
  }
}

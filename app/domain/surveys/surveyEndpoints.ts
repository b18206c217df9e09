/*
 * Carries ride classifications and survey answers between the device and the web service. Both
 * endpoints give `SyncEndpoint` a path and a camel-case batch format, and add single requests of
 * their own. Survey answers hold moments as rows and ISO strings as models, and `toModel` and
 * `toRow` translate between the two.
 */
import { listOf } from '@app/api/Endpoint';
import type { HttpClient } from '@app/api/HttpClient';
import { withCamelCaseKeys } from '@app/api/jsonFormat';
import { SyncEndpoint } from '@app/api/SyncEndpoint';
import type { SurveyWorkoutType } from '@app/core/enumerations';
import type { ProjectedLevel } from '@app/core/training/ftpDetection';
import type { classificationTable } from '@app/data/tables/activityTables';
import type { RowOf } from '@app/data/tables/DatabaseTable';
import type { OwnModelOf } from '@app/data/tables/models';
import type { surveyResponseTable } from '@app/data/tables/surveyTables';
import type { RidePackageModel } from '@app/formats/ride-file/rideDataModels';
import moment from 'moment-timezone';

/** An answer that the survey offers for one ride, and the levels that the rider will have after giving it. */
export interface SurveyOptionStub {
  readonly id: number;
  readonly updated: string;
  /**
   * Options can nest to any depth, so a search for an id has to descend. The list may be missing
   * or null as well as empty.
   */
  readonly children?: readonly SurveyOptionStub[] | null;
  readonly projections?: readonly ProjectedLevel[] | null;
  readonly keyLevelProjections?: readonly ProjectedLevel[] | null;
}

export interface ClassificationRequest {
  readonly id: string;
  readonly ftp: number;
  readonly workoutId: number | null;
  readonly package: RidePackageModel;
}

export type ClassificationModel = OwnModelOf<RowOf<typeof classificationTable>> & {
  surveyOptions: SurveyOptionStub[] | null;
};

export class ClassificationEndpoint extends SyncEndpoint<ClassificationModel> {
  constructor(client?: HttpClient) {
    super({ path: 'v1/classifications', batch: { camelCase: true } }, client);
  }

  /**
   * Posts to the path that the base class was given and resolves with the body alone. Unlike
   * `getOptions`, it rejects when the request fails.
   */
  async classify(request: ClassificationRequest, signal?: AbortSignal): Promise<ClassificationModel> {
    return (await this.client.post<ClassificationModel>(this.path, request, { camelCase: true, signal })).data;
  }
}

type SurveyResponseRow = RowOf<typeof surveyResponseTable>;

export type SurveyResponseModel = OwnModelOf<SurveyResponseRow>;

/** A ride that is still waiting for its survey. */
export interface MissedSurvey {
  readonly id: string;
  readonly type: SurveyWorkoutType;
  readonly name: string;
  readonly date: string;
  readonly surveyOptions: readonly SurveyOptionStub[] | null;
  readonly associatedWorkoutName: string | null;
  readonly isOutside: boolean;
  readonly hasAssociatedWorkout: boolean;
  readonly isRace: boolean;
}

/**
 * `toISOString` gives UTC whatever zone the moment is in. The fields are named one by one, so a
 * new column travels only once it is added here and in `toRow`.
 */
export function toModel({ id, created, surveyOptionId, text, type, updated }: SurveyResponseRow): SurveyResponseModel {
  return { id, created: created.toISOString(), surveyOptionId, text, type, updated: updated.toISOString() };
}

/**
 * Parses in UTC mode: 23:30Z stays 23:30 on the same day in whatever zone the device is, and
 * `toModel` gives the same instant back.
 */
export function toRow({ id, created, surveyOptionId, text, type, updated }: SurveyResponseModel) {
  return { id, created: moment.utc(created), surveyOptionId, text, type, updated: moment.utc(updated) };
}

export class SurveyResponseEndpoint extends SyncEndpoint<SurveyResponseModel> {
  constructor(client?: HttpClient) {
    super({ path: 'v1/surveyresponses', batch: { camelCase: true } }, client);
  }

  /** Any failure gives an empty list. */
  getOptions(workoutRecordId: string): Promise<SurveyOptionStub[]> {
    return this.client
      .get<SurveyOptionStub[]>(`${this.path}/options/${encodeURIComponent(workoutRecordId)}`, { camelCase: true })
      .then(listOf)
      .catch(() => []);
  }

  /** Resolves with the response as the web service has stored it. */
  async put(model: SurveyResponseModel, signal?: AbortSignal): Promise<SurveyResponseModel> {
    return withCamelCaseKeys((await this.client.put<SurveyResponseModel>(this.path, model, { signal })).data);
  }

  /**
   * An empty body becomes null too, so callers have one value to test for. A failed request
   * rejects and is not mistaken for "nothing missed".
   */
  async check(): Promise<MissedSurvey | null> {
    return (await this.client.get<MissedSurvey | null>(`${this.path}/check`, { camelCase: true })).data || null;
  }
}

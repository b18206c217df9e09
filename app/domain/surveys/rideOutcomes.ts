// What the web service and the rider said about a ride. Both are keyed by the ride's id.

import { inject } from '@app/core/container/inject';
import { ClassificationRepository, SurveyResponseRepository } from '@app/data/repositories/plainRepositories';
import { classificationTable } from '@app/data/tables/activityTables';
import type { RowOf } from '@app/data/tables/DatabaseTable';
import { surveyResponseTable } from '@app/data/tables/surveyTables';
import { MemberOwnedService } from '../entities/MemberOwnedService';
import { observableRow } from '../entities/observableRow';

type ClassificationRow = RowOf<typeof classificationTable>;
type SurveyResponseRow = RowOf<typeof surveyResponseTable>;

export class Classification extends observableRow(classificationTable) {}

export class ClassificationDomainService extends MemberOwnedService<Classification, ClassificationRow> {
  constructor(repository = inject(ClassificationRepository)) {
    super(repository);
  }

  createDomainEntity(row: ClassificationRow): Classification {
    return new Classification(row);
  }
}

export class SurveyResponse extends observableRow(surveyResponseTable) {}

export class SurveyResponseService extends MemberOwnedService<SurveyResponse, SurveyResponseRow> {
  constructor(repository = inject(SurveyResponseRepository)) {
    super(repository);
  }

  createDomainEntity(row: SurveyResponseRow): SurveyResponse {
    return new SurveyResponse(row);
  }
}

export const IClassificationDomainServiceType = ClassificationDomainService;
export const ISurveyResponseServiceType = SurveyResponseService;

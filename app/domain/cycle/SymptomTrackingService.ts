import { inject } from '@app/core/container/inject';
import { presentTime } from '@app/core/dates/clock';
import { utcNow } from '@app/core/dates/DateTime';
import { SymptomTrackingRepository } from '@app/data/repositories/plainRepositories';
import { DomainService } from '@app/data/services/DomainService';
import type { RowOf } from '@app/data/tables/DatabaseTable';
import { symptomTrackingTable } from '@app/data/tables/surveyTables';
import { observableRow } from '../entities/observableRow';
import { emptyAtSignOut } from '../session/MemberCache';

type Row = RowOf<typeof symptomTrackingTable>;

/** The period flow and the symptoms that the rider tracked on one day. */
export class SymptomTracking extends observableRow(symptomTrackingTable) {
  constructor(row: Partial<Row> & Pick<Row, 'date'>) {
    super(row, { id: presentTime(), periodFlowId: 0, symptoms: [], updated: utcNow() });
  }
}

/** The rows name no member, so `CycleDataOwner` puts them aside when another rider signs in. */
export class SymptomTrackingService extends DomainService<SymptomTracking, Row> {
  static readonly singleton = true;

  constructor(repository = inject(SymptomTrackingRepository)) {
    super(repository);
    emptyAtSignOut(this);
  }

  createDomainEntity(row: Row): SymptomTracking {
    return new SymptomTracking(row);
  }
}

export const ISymptomTrackingServiceType = SymptomTrackingService;

/*
 * Caches the training zones as observable entities built from their table rows. The base class
 * does the reading, and this one supplies the repository and turns each row into an entity.
 */
import { inject } from '@app/core/container/inject';
import { ProgressionRepository } from '@app/data/repositories/plainRepositories';
import { DomainService } from '@app/data/services/DomainService';
import type { RowOf } from '@app/data/tables/DatabaseTable';
import { progressionTable } from '@app/data/tables/levelTables';
import { observableRow } from '../entities/observableRow';
import { reloadAfterRoleSync } from './reloadAfterRoleSync';

type Row = RowOf<typeof progressionTable>;

/** A training zone, with its name. */
export class Progression extends observableRow(progressionTable) {}

export class ProgressionService extends DomainService<Progression, Row> {
  static readonly singleton = true;

  constructor(repository = inject(ProgressionRepository)) {
    super(repository);
    // A change of the early-access role deletes the zone rows, so the cache has to be read again
    // once synchronisation has refilled them.
    reloadAfterRoleSync(this);
  }

  createDomainEntity(row: Row): Progression {
    return new Progression(row);
  }
}

export const IProgressionServiceType = ProgressionService;

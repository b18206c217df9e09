import { inject } from '@app/core/container/inject';
import type { ProgressionId } from '@app/core/enumerations';
import { roundRungmark } from '@app/core/training/levels';
import { CyclingRungmarkRepository } from '@app/data/repositories/plainRepositories';
import { notReadYet } from '@app/data/services/lazyEntity';
import type { RowOf } from '@app/data/tables/DatabaseTable';
import { cyclingRungmarkTable } from '@app/data/tables/levelTables';
import { MemberOwnedService } from '../entities/MemberOwnedService';
import { observableRow } from '../entities/observableRow';
import { reloadAfterRoleSync } from './reloadAfterRoleSync';

type Row = RowOf<typeof cyclingRungmarkTable>;

export type CyclingRungmarkSnapshot = Row & { readonly roundedRungmark: number };

/** The member's level in one zone. `id` is the zone's. */
export class CyclingRungmark extends observableRow(cyclingRungmarkTable) {
  get roundedRungmark(): number {
    return roundRungmark(this.rungmark);
  }

  getSnapshot(): CyclingRungmarkSnapshot {
    return { ...this.toJS(), roundedRungmark: this.roundedRungmark };
  }
}

/** The member's current levels. The web service computes them; the application only shows them. */
export class CyclingRungmarkService extends MemberOwnedService<CyclingRungmark, Row> {
  constructor(repository = inject(CyclingRungmarkRepository)) {
    super(repository);
    reloadAfterRoleSync(this);
  }

  /** Answers from the cache alone, so everybody but screens awaits `load` first. */
  levelIn(zone: ProgressionId): number | null {
    return this.entities.get(zone)?.rungmark ?? (this.hasRead(zone) ? null : notReadYet(`The level in zone ${zone}`));
  }

  /** With an earlier copy of its data, the web service has older levels, and those count. */
  protected override isNewer(): boolean {
    return false;
  }

  createDomainEntity(row: Row): CyclingRungmark {
    return new CyclingRungmark(row);
  }
}

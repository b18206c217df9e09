import { inject } from '@app/core/container/inject';
import { TrainerRepository } from '@app/data/repositories/plainRepositories';
import { DomainService } from '@app/data/services/DomainService';
import { lazyEntity } from '@app/data/services/lazyEntity';
import type { RowOf } from '@app/data/tables/DatabaseTable';
import { trainerTable } from '@app/data/tables/deviceTables';
import { observableRow } from '../entities/observableRow';

type Row = RowOf<typeof trainerTable>;

/** An entry of the catalogue of power curves: a manufacturer, one of its models, or a resistance setting of a model. */
export class Trainer extends observableRow(trainerTable) {
  readonly #service: TrainerService;

  constructor(row: Row, service: TrainerService) {
    super(row);
    this.#service = service;
  }

  /** Null for a manufacturer, and while the entry is being loaded. */
  get parent(): Trainer | null {
    return lazyEntity(this.#service, this.parentId);
  }
}

export class TrainerService extends DomainService<Trainer, Row> {
  static readonly singleton = true;

  constructor(repository = inject(TrainerRepository)) {
    super(repository);
  }

  createDomainEntity(row: Row): Trainer {
    return new Trainer(row, this);
  }
}

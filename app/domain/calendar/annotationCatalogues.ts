import { inject } from '@app/core/container/inject';
import { AnnotationColorRepository } from '@app/data/repositories/plainRepositories';
import { DomainService } from '@app/data/services/DomainService';
import { annotationColorTable } from '@app/data/tables/calendarTables';
import type { RowOf } from '@app/data/tables/DatabaseTable';
import { observableRow } from '../entities/observableRow';

type ColorRow = RowOf<typeof annotationColorTable>;

export class AnnotationColor extends observableRow(annotationColorTable) {}

export class AnnotationColorService extends DomainService<AnnotationColor, ColorRow> {
  static readonly singleton = true;

  constructor(repository = inject(AnnotationColorRepository)) {
    super(repository);
  }

  createDomainEntity(row: ColorRow): AnnotationColor {
    return new AnnotationColor(row);
  }
}

export const IAnnotationColorServiceType = AnnotationColorService;

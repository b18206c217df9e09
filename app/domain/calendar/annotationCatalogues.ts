/*
 * Provides two catalogues, the colours and the types of annotations, each as an entity class
 * derived from its table and a service that caches such entities. A row that the repository
 * delivers passes through createDomainEntity and comes out as an observable entity. The two halves
 * are alike and independent of each other.
 */
import { inject } from '@app/core/container/inject';
import { AnnotationColorRepository, AnnotationTypeRepository } from '@app/data/repositories/plainRepositories';
import { DomainService } from '@app/data/services/DomainService';
import { annotationColorTable, annotationTypeTable } from '@app/data/tables/calendarTables';
import type { RowOf } from '@app/data/tables/DatabaseTable';
import { observableRow } from '../entities/observableRow';

type ColorRow = RowOf<typeof annotationColorTable>;
type TypeRow = RowOf<typeof annotationTypeTable>;

/**
 * The fields come from the table definition, so a column added there needs no change here.
 */
export class AnnotationColor extends observableRow(annotationColorTable) {}

export class AnnotationColorService extends DomainService<AnnotationColor, ColorRow> {
  static readonly singleton = true;

  constructor(repository = inject(AnnotationColorRepository)) {
    super(repository);
  }

  /**
   * Takes a complete row, not a partial one, so there are no defaults to fill in.
   */
  createDomainEntity(row: ColorRow): AnnotationColor {
    return new AnnotationColor(row);
  }
}

export class AnnotationType extends observableRow(annotationTypeTable) {}

export class AnnotationTypeService extends DomainService<AnnotationType, TypeRow> {
  static readonly singleton = true;

  constructor(repository = inject(AnnotationTypeRepository)) {
    super(repository);
  }

  createDomainEntity(row: TypeRow): AnnotationType {
    return new AnnotationType(row);
  }
}

/**
 * These are the classes themselves under a second name, so asking the container for either name
 * means the same key.
 */
export const IAnnotationColorServiceType = AnnotationColorService;
export const IAnnotationTypeServiceType = AnnotationTypeService;

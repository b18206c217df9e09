/*
 * The columns of the annotation type table as an entity, with nothing derived.
 */
import { entityOf } from '../context/DomainEntity';
import type { annotationTypeTable } from '../tables/annotationTypeTable';
import type { RowOf } from '../tables/DatabaseTable';

export class AnnotationType extends entityOf<RowOf<typeof annotationTypeTable>>() {}

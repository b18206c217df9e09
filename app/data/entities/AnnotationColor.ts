/*
 * The columns of the annotation color table as an entity, with nothing derived.
 */
import { entityOf } from '../context/DomainEntity';
import type { annotationColorTable } from '../tables/annotationColorTable';
import type { RowOf } from '../tables/DatabaseTable';

export class AnnotationColor extends entityOf<RowOf<typeof annotationColorTable>>() {}

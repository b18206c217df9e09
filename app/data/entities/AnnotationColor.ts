import { entityOf } from '../context/DomainEntity';
import type { RowOf } from '../tables/DatabaseTable';
import type { annotationColorTable } from '../tables/annotationColorTable';

export class AnnotationColor extends entityOf<RowOf<typeof annotationColorTable>>() {}

import { entityOf } from '../context/DomainEntity';
import type { RowOf } from '../tables/DatabaseTable';
import type { annotationTypeTable } from '../tables/annotationTypeTable';

export class AnnotationType extends entityOf<RowOf<typeof annotationTypeTable>>() {}

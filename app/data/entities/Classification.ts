import { entityOf } from '../context/DomainEntity';
import type { RowOf } from '../tables/DatabaseTable';
import type { classificationTable } from '../tables/classificationTable';

export class Classification extends entityOf<RowOf<typeof classificationTable>>() {}

/*
 * The columns of the classification table as an entity, with nothing derived.
 */
import { entityOf } from '../context/DomainEntity';
import type { classificationTable } from '../tables/classificationTable';
import type { RowOf } from '../tables/DatabaseTable';

export class Classification extends entityOf<RowOf<typeof classificationTable>>() {}

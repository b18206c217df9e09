/*
 * The columns of the plan table as an entity that can also carry its related category entity.
 */
import { type DomainEntity, entityOf } from '../context/DomainEntity';
import type { RowOf } from '../tables/DatabaseTable';
import type { planCategoryTable } from '../tables/planCategoryTable';
import type { planTable } from '../tables/planTable';

export class PlanEntity extends entityOf<RowOf<typeof planTable>>() {
  declare planCategory?: (DomainEntity & RowOf<typeof planCategoryTable>) | null;
}

/*
 * Adds the name of the related plan to the row of a custom plan phase.
 */
import { entityOf } from '../context/DomainEntity';
import type { RowOf } from '../tables/DatabaseTable';
import type { customPlanPhaseTable } from '../tables/planTables';
import type { PlanEntity } from './plainEntities';

export class CustomPlanPhase extends entityOf<RowOf<typeof customPlanPhaseTable>>() {
  declare plan?: PlanEntity | null;

  /**
   * Empty when no plan is attached.
   */
  get planName(): string {
    return this.plan?.name ?? '';
  }
}

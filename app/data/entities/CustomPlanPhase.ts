import { entityOf } from '../context/DomainEntity';
import type { customPlanPhaseTable } from '../tables/customPlanPhaseTable';
import type { RowOf } from '../tables/DatabaseTable';
import type { PlanEntity } from './PlanEntity';

export class CustomPlanPhase extends entityOf<RowOf<typeof customPlanPhaseTable>>() {
  declare plan?: PlanEntity | null;

  get planName(): string {
    return this.plan?.name ?? '';
  }
}

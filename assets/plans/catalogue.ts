import { CustomPlanDiscipline, CustomPlanPhase, CustomPlanVolume } from '@app/core/enumerations';
import type { CataloguePlan } from './CataloguePlan';
import { readPlans } from './readPlans';

const sources = import.meta.glob<string>('./catalogue/*.txt', { query: '?raw', import: 'default', eager: true });

/** Every training plan, and the tree of categories that holds them. */
export const planCatalogue = readPlans(sources);

export const planById = (planId: number) => planCatalogue.plans.find(({ id }) => id === planId);

export interface PlanWish extends Pick<CataloguePlan, 'phase' | 'volume' | 'isMasters'> {
  readonly discipline: CustomPlanDiscipline;
}

/** The first choice for a goal in one phase. Throws for the discipline and the volume that mark an ad hoc plan. */
export function planFor({ phase, discipline, volume, isMasters }: PlanWish): CataloguePlan {
  const found = planCatalogue.plans.find(
    (plan) =>
      plan.phase === phase &&
      plan.volume === volume &&
      plan.isMasters === isMasters &&
      plan.disciplines.includes(discipline),
  );
  if (found) return found;
  const wish = [CustomPlanDiscipline[discipline], CustomPlanPhase[phase], CustomPlanVolume[volume]];
  throw new Error(`No plan serves ${wish.join(', ')}`);
}

/**
 * The plans that can take this one's place, itself included: those of its phase, volume and sport. Masters get masters
 * plans, and those that have no masters version because they are gentle already.
 */
export function planOptionsOf(plan: CataloguePlan, isForMasters = plan.isMasters): CataloguePlan[] {
  return planCatalogue.plans.filter(
    (other) =>
      other.phase === plan.phase &&
      other.volume === plan.volume &&
      other.isTriathlon === plan.isTriathlon &&
      (isForMasters ? other.mastersEquivalentId === null : !other.isMasters),
  );
}

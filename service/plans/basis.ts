import { PROGRESSION_ORDER } from '@app/core/training/levels';
import { todayOf } from '../calendar/days';
import { levelsOf, progressionsOf } from '../levels/updateLevels';
import type { ServiceRequest } from '../server/Resource';
import type { Basis } from './CustomPlan';
import type { PlanInput } from './planInput';

/** The rider's levels today. In a zone without a ride the level says little, so experience sets a floor: 2, 3 or 4. */
export function basisOf(request: ServiceRequest, { experienceLevel }: Pick<PlanInput, 'experienceLevel'>): Basis {
  const ridden = new Set(
    progressionsOf(request)
      .all()
      .map(({ progressionId }) => progressionId),
  );
  const levels = PROGRESSION_ORDER.map((zone) => {
    const level = levelsOf(request).get(zone)?.rungmark ?? 1;
    return [zone, ridden.has(zone) ? level : Math.max(level, experienceLevel + 1)];
  });
  return { day: todayOf(request), levels: Object.fromEntries(levels) };
}

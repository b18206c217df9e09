import { RacePriority } from '@app/core/enumerations';
import { PROGRESSION_ORDER } from '@app/core/training/levels';
import { type Rider, todayOf } from '../calendar/days';
import { beginAt, ledgerOf, levelsOf } from '../levels/updateLevels';
import type { Owner } from '../store/Store';
import type { Basis } from './CustomPlan';
import { racesOnCalendar } from './planEvents';
import { eventsOf, type PlanInput } from './planInput';

/**
 * The rider's levels today. In a zone in which no ride has shown the rider's level, experience sets a floor: 2, 3 or
 * 4. Nobody is asked about experience for an ad hoc plan.
 */
export function basisOf(rider: Rider, input: PlanInput): Basis {
  const { experienceLevel, adHocPlanId, startDate } = input;
  const ledger = ledgerOf(rider);
  const now = new Date().toISOString();
  const levels = PROGRESSION_ORDER.map((zone) => {
    const level = levelsOf(rider).get(zone)?.rungmark ?? 1;
    return [zone, ledger.hasShown(zone, now) || adHocPlanId !== null ? level : Math.max(level, experienceLevel + 1)];
  });
  const today = todayOf(rider);
  // A plan of the catalogue begins with the workouts that the rider was shown, even if its first week has begun.
  const day = adHocPlanId !== null && startDate < today ? startDate : today;
  return { day, levels: Object.fromEntries(levels), raceBefore: raceBefore(rider, input) };
}

/**
 * Lifts the zones in which no ride has shown the rider's level to what experience promises, or a plan's first workouts
 * would seem far too hard. No higher: a level that was reached since then can decay again.
 */
export function beginAtExperience(owner: Owner, { experienceLevel, adHocPlanId }: PlanInput, date?: string): void {
  if (adHocPlanId !== null) return;
  const levels = PROGRESSION_ORDER.map((zone) => [zone, experienceLevel + 1]);
  beginAt(owner, Object.fromEntries(levels), date);
}

/** A plan of the catalogue stays as it stands. */
export function raceBefore(rider: Rider, input: PlanInput): string | null {
  if (input.adHocPlanId !== null) return null;
  const own = new Set(eventsOf(input).map(({ id }) => id));
  const dates = racesOnCalendar(rider).flatMap(({ id, date, racePriority }) =>
    racePriority === RacePriority.A && date <= input.startDate && !own.has(id) ? date : [],
  );
  return dates.toSorted().at(-1) ?? null;
}

// Spreads a jump in training between two blocks over several weeks. The README states the rule.

import { ActivityType } from '@app/core/enumerations';
import { clamp, sumBy } from '@app/core/tools/numbers';
import { type CatalogueWeek, type PlanRide, type PlanSession, RideRole } from '../../assets/plans/CataloguePlan';
import { shortestSession } from '../../assets/plans/shapeWeeks';
import { tssOfSession } from '../catalogue/planWorkouts';
import type { WeekKind } from './phases';

/** No week may exceed its predecessors by 30 percent. Workouts differ from the estimate, so it stays well below. */
const MOST_GROWTH = 1.15;
const MOST_RUN_GROWTH = 15 * 60;
/** In minutes, like the time of every ride. */
const MOST_RIDE_GROWTH = 30;
/** Of the time that its day has, because few hard workouts fill it. */
const HARD_RIDE_SHARE = 5 / 6;
const LEAST_SHARE = 0.3;
const SHORTEST_RIDE = 30;
const WEEKS_BACK = 4;
const STRESS_A_MINUTE = { [RideRole.Hard]: 0.9, [RideRole.Endurance]: 0.7, [RideRole.Easy]: 0.4 };

interface Week {
  readonly kind: WeekKind;
  readonly pattern: CatalogueWeek;
}

const isHard = ({ role }: PlanRide) => role === RideRole.Hard;
const isRun = ({ activityType }: PlanSession) => activityType === ActivityType.Running;

const stressOfRides = (rides: readonly PlanRide[]) =>
  sumBy(rides, ({ role, minutes }) => STRESS_A_MINUTE[role] * minutes);
const stressOf = ({ pattern: { rides, sessions } }: Week) => stressOfRides(rides) + sumBy(sessions, tssOfSession);

const longestRunOf = ({ pattern }: Week) => Math.max(0, ...pattern.sessions.filter(isRun).map((run) => run.duration));
const longestRideOf = ({ pattern }: Week) =>
  Math.max(...pattern.rides.map((ride) => ride.minutes * (isHard(ride) ? HARD_RIDE_SHARE : 1)));

/**
 * Fits the weeks of a block to a rider who has trained as the weeks before it ask. Intervals keep their time, and the
 * rest is shortened, so that the training stress does not jump. A light week is shortened like the loading week before
 * it.
 */
export function growInto<Each extends Week>(weeks: readonly Each[], before: readonly Each[]): Each[] {
  if (before.length === 0) return [...weeks];
  const grown: Each[] = [];
  let shareOfAll = 1;
  for (const week of weeks) {
    const lately = [...before, ...grown].slice(-WEEKS_BACK);
    let share = shareOfAll;
    if (week.kind === 'load') {
      const stress = stressOf(week);
      const excess = Math.max(0, stress - MOST_GROWTH * Math.max(...lately.map(stressOf)));
      const rest = stress - stressOfRides(week.pattern.rides.filter(isHard));
      shareOfAll = 1 - excess / stress;
      share = excess > 0 ? clamp(1 - excess / rest, LEAST_SHARE, 1) : 1;
    }
    const longest = {
      run: Math.max(...lately.map(longestRunOf)) + MOST_RUN_GROWTH,
      ride: 15 * Math.floor(Math.max(...lately.map(longestRideOf)) / 15) + MOST_RIDE_GROWTH,
    };
    grown.push({ ...week, pattern: shortened(week.pattern, share, longest) });
  }
  return grown;
}

function shortened(
  { rides, sessions, ...week }: CatalogueWeek,
  share: number,
  longest: { readonly run: number; readonly ride: number },
): CatalogueWeek {
  const cut = (amount: number, unit: number, least = unit) =>
    share < 1 ? Math.min(amount, Math.max(least, unit * Math.round((amount * share) / unit))) : amount;
  return {
    ...week,
    rides: rides.map((ride) => ({
      ...ride,
      minutes: Math.min(isHard(ride) ? ride.minutes : cut(ride.minutes, 15, SHORTEST_RIDE), longest.ride),
    })),
    sessions: sessions.map((session) => ({
      ...session,
      duration: Math.min(cut(session.duration, 300, shortestSession(session)), isRun(session) ? longest.run : Infinity),
      distance: session.distance && cut(session.distance, 100),
    })),
  };
}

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
/** The stress of all but the intervals. */
const stressOfRest = ({ pattern: { rides, sessions } }: Week) =>
  stressOfRides(rides.filter((ride) => !isHard(ride))) + sumBy(sessions, tssOfSession);
const stressOf = (week: Week) => stressOfRides(week.pattern.rides.filter(isHard)) + stressOfRest(week);

const longestRunOf = ({ pattern }: Week) => Math.max(0, ...pattern.sessions.filter(isRun).map((run) => run.duration));
const longestRideOf = ({ pattern }: Week) =>
  Math.max(...pattern.rides.map((ride) => ride.minutes * (isHard(ride) ? HARD_RIDE_SHARE : 1)));

/**
 * Fits the weeks of a block to a rider who has trained as the weeks before it ask. Intervals keep their time, and the
 * rest is shortened, so that the training stress does not jump. But it keeps as much stress as in `lighter`, the same
 * weeks at the volume below, or longer intervals could cost more training than they bring. A light week is shortened like
 * the loading week before it.
 */
export function growInto<Each extends Week>(
  weeks: readonly Each[],
  before: readonly Each[],
  lighter: readonly Each[] = [],
): Each[] {
  const grown: Each[] = [];
  let shareOfAll = 1;
  for (const [position, week] of weeks.entries()) {
    const lately = [...before, ...grown].slice(-WEEKS_BACK);
    if (lately.length === 0) {
      grown.push(week);
      continue;
    }
    // What is too long for the rider must not count as stress, or the rest of the week would pay for it.
    const fitting = { ...week, pattern: withinReach(week.pattern, lately) };
    let share = shareOfAll;
    if (week.kind === 'load') {
      const rest = stressOfRest(fitting);
      const excess = stressOf(fitting) - MOST_GROWTH * Math.max(...lately.map(stressOf));
      const least = lighter[position] ? stressOfRest(lighter[position]) : 0;
      const kept = clamp(rest - excess, Math.max(LEAST_SHARE * rest, least), rest);
      share = rest > 0 ? kept / rest : 1;
      shareOfAll = 1 - (rest - kept) / stressOf(fitting);
    }
    grown.push(share < 1 ? { ...fitting, pattern: shortened(fitting.pattern, share) } : fitting);
  }
  return grown;
}

/** The longest run and the longest ride grow by a little at most. */
function withinReach({ rides, sessions, ...week }: CatalogueWeek, lately: readonly Week[]): CatalogueWeek {
  const longestRun = Math.max(...lately.map(longestRunOf)) + MOST_RUN_GROWTH;
  const longestRide = 15 * Math.floor(Math.max(...lately.map(longestRideOf)) / 15) + MOST_RIDE_GROWTH;
  return {
    ...week,
    rides: rides.map((ride) => ({ ...ride, minutes: Math.min(ride.minutes, longestRide) })),
    sessions: sessions.map((session) =>
      isRun(session) ? { ...session, duration: Math.min(session.duration, longestRun) } : session,
    ),
  };
}

function shortened({ rides, sessions, ...week }: CatalogueWeek, share: number): CatalogueWeek {
  const cut = (amount: number, unit: number, least = unit) =>
    Math.min(amount, Math.max(least, unit * Math.round((amount * share) / unit)));
  return {
    ...week,
    rides: rides.map((ride) => (isHard(ride) ? ride : { ...ride, minutes: cut(ride.minutes, 15, SHORTEST_RIDE) })),
    sessions: sessions.map((session) => ({
      ...session,
      duration: cut(session.duration, 300, shortestSession(session)),
      distance: session.distance && cut(session.distance, 100),
    })),
  };
}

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
 * rest is shortened, so that the training stress does not jump. But nothing gets shorter than in `lighter`, the same
 * weeks at the volume below: the long ride must not pay for more days. A light week is shortened like the loading week
 * before it.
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
      const kept = clamp(rest - excess, LEAST_SHARE * rest, rest);
      share = rest > 0 ? kept / rest : 1;
      shareOfAll = 1 - (rest - kept) / stressOf(fitting);
    }
    grown.push(share < 1 ? { ...fitting, pattern: shortened(fitting.pattern, share, lighter[position]) } : fitting);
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

function shortened({ rides, sessions, ...week }: CatalogueWeek, share: number, lighter?: Week): CatalogueWeek {
  const cut = (amount: number, unit: number, shortest = unit, least = 0) =>
    Math.min(amount, Math.max(shortest, least, unit * Math.round((amount * share) / unit)));
  return {
    ...week,
    rides: rides.map((ride) => {
      const least = lighter?.pattern.rides.find(({ day }) => day === ride.day);
      return isHard(ride) ? ride : { ...ride, minutes: cut(ride.minutes, 15, SHORTEST_RIDE, least?.minutes) };
    }),
    sessions: sessions.map((session) => {
      const isSame = (each: PlanSession) => each.day === session.day && each.activityType === session.activityType;
      const least = lighter?.pattern.sessions.find(isSame);
      return {
        ...session,
        duration: cut(session.duration, 300, shortestSession(session), least?.duration),
        distance: session.distance && cut(session.distance, 100, 100, least?.distance ?? 0),
      };
    }),
  };
}

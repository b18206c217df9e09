// Turns the one week that a coach writes down into the weeks of a plan. The README states the rules.

import { ActivityType, ProgressionId, WeekDay } from '@app/core/enumerations';
import { type CatalogueWeek, type PlanRide, type PlanSession, RideRole } from './CataloguePlan';

export interface WeekOutline {
  readonly kind: 'load' | 'recovery' | 'taper';
  readonly tips: string;
}

export interface WrittenSession extends PlanSession {
  /** The session that replaces this one in a light week. */
  readonly light: Pick<PlanSession, 'name' | 'description' | 'intensityRating'>;
}

export interface WrittenWeek {
  readonly rides: readonly PlanRide[];
  readonly sessions: readonly WrittenSession[];
}

const LEVELS_A_RUNG = 0.4;
const LONG_RIDE = 90;
const LONGEST_RIDE = 240;
const SESSION_GROWTH = 0.07;
/** In seconds. A shorter run or swim is not worth the preparation. */
export const shortestSession = ({ activityType }: Pick<PlanSession, 'activityType'>) =>
  60 * (activityType === ActivityType.Running ? 20 : 10);
const LIGHT_SHARE = 0.65;
const LIGHT_STEP = -1.5;
const CALM_PROFILES = ['Steady', 'Long Rides', 'Waves', 'Cadence Drills'];

const roundTo = (step: number, value: number) => step * Math.round(value / step);

export function shapeWeeks(planId: number, written: WrittenWeek, outlines: readonly WeekOutline[]): CatalogueWeek[] {
  let nextRung = 0;
  return outlines.map(({ kind, tips }, position) => {
    // A block begins where the one before it ended.
    const days = kind === 'load' ? loadWeek(written, nextRung++) : lightWeek(written, kind === 'taper');
    if (kind !== 'load') nextRung--;
    return {
      id: 100 * planId + position + 1,
      name: `Week ${position + 1}${{ load: '', recovery: ': Recovery', taper: ': Taper' }[kind]}`,
      tips,
      isRecovery: kind !== 'load',
      isTaper: kind === 'taper',
      ...days,
    };
  });
}

function loadWeek({ rides, sessions }: WrittenWeek, rung: number) {
  const grow = (ride: PlanRide): PlanRide => {
    const isLong = ride.role === RideRole.Endurance && ride.minutes >= LONG_RIDE;
    const minutes = isLong ? Math.min(LONGEST_RIDE, ride.minutes + 15 * rung) : ride.minutes;
    return { ...ride, minutes, step: Number((LEVELS_A_RUNG * (rung + 1)).toFixed(1)) };
  };
  return { rides: rides.map(grow), sessions: sessions.map((session) => scaled(session, 1 + SESSION_GROWTH * rung)) };
}

function lightWeek({ rides, sessions }: WrittenWeek, isTaper: boolean) {
  const sharpener = isTaper ? rides.find(({ role }) => role === RideRole.Hard) : undefined;
  const ease = (ride: PlanRide): PlanRide => ({
    ...(ride.role === RideRole.Hard && ride !== sharpener ? asEndurance(ride) : ride),
    minutes: Math.max(
      30,
      roundTo(15, Math.min(ride.minutes * LIGHT_SHARE, isTaper || ride.role === RideRole.Hard ? 60 : Infinity)),
    ),
    step: LIGHT_STEP,
  });
  return {
    rides: rides.map(ease),
    // Without the session on Monday, a triathlete has a day of rest.
    sessions: sessions
      .filter(({ day }) => day !== WeekDay.Monday)
      .map((session) => scaled({ ...session, ...session.light }, LIGHT_SHARE)),
  };
}

/** Masters ride two hard days a week instead of three. */
export function withEasierThursday<Week extends Pick<WrittenWeek, 'rides'>>(week: Week): Week {
  const ease = (ride: PlanRide) =>
    ride.day === WeekDay.Thursday && ride.role === RideRole.Hard
      ? { ...asEndurance(ride), minutes: Math.min(ride.minutes, 75) }
      : ride;
  return { ...week, rides: week.rides.map(ease) };
}

function asEndurance(ride: PlanRide): PlanRide {
  return { ...ride, role: RideRole.Endurance, zone: ProgressionId.Endurance, profiles: CALM_PROFILES };
}

function scaled({ light: _light, ...session }: WrittenSession, factor: number): PlanSession {
  return {
    ...session,
    duration: Math.max(shortestSession(session), roundTo(300, session.duration * factor)),
    distance: session.distance && roundTo(100, session.distance * factor),
  };
}

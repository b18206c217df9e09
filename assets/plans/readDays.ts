/*
 * Turns source lines into the kinds of runs and swims, and into the written week that shapeWeeks
 * later stretches over a plan. readSessionKinds has to run first, because readDays looks up each
 * day's word in its map and takes a word that is missing there for a ride. A day's line holds
 * three amounts, so the same lines are read again for each volume. A line that does not fit throws
 * an error that names its place.
 */
import { ActivityType, type CustomPlanVolume, ProgressionId } from '@app/core/enumerations';
import { profiles as knownProfiles } from '../workouts/packagedCatalogue';
import { type SourceLine, sourceError } from '../workouts/SourceLine';
import { type PlanRide, RideRole } from './CataloguePlan';
import type { WrittenSession, WrittenWeek } from './shapeWeeks';

export type SessionKind = Omit<WrittenSession, 'day' | 'duration' | 'distance'>;

/**
 * The position in this list becomes the WeekDay, so it has to keep the order of that enum.
 */
const DAYS = ['Mon', 'Tue', 'Wed', 'Thu', 'Fri', 'Sat', 'Sun'];
/**
 * "Tue VO2Max -/60/75 | Waves" is no ride at low volume, 60 minutes at mid and 75 at high.
 */
const DAY = /^(\w+) (\S+) ([\d-]+)\/([\d-]+)\/([\d-]+)(?: \| (.+))?$/;
const SESSION = /^session (\S+) \| (run|swim) (\d+) \| (.+?) \| (.+)$/;

const { Endurance, Tempo, SweetSpot, Threshold, VO2Max, Anaerobic, Sprint } = ProgressionId;
const HARD_ZONES: Readonly<Record<string, ProgressionId>> = { Tempo, SweetSpot, Threshold, VO2Max, Anaerobic, Sprint };
const CALM_ROLES: Readonly<Record<string, RideRole>> = { easy: RideRole.Easy, endurance: RideRole.Endurance };

/** Includes the rests at the wall. */
const SWIM_SECONDS_A_METRE = 1.4;

/** The runs and swims by their keys. The first of a sport is its easiest, and replaces the others in light weeks. */
export function readSessionKinds(lines: readonly SourceLine[]): ReadonlyMap<string, SessionKind> {
  const kinds = new Map<string, SessionKind>();
  for (const line of lines) {
    const [, key, sport, rating, name, description] = SESSION.exec(line.text) ?? [];
    if (!key || !name || !description) throw sourceError(line, 'expected "key | sport rating | name | description"');
    const activityType = sport === 'run' ? ActivityType.Running : ActivityType.Swimming;
    const own = { name, description, intensityRating: Number(rating) };
    // The first kind of a sport finds none before it and becomes its own light version; later ones
    // take over that same version. The order of the lines therefore matters.
    const light = [...kinds.values()].find((kind) => kind.activityType === activityType)?.light ?? own;
    kinds.set(key, { ...own, activityType, light });
  }
  return kinds;
}

/** The week of one volume. */
export function readDays(
  lines: readonly SourceLine[],
  volume: CustomPlanVolume,
  kinds: ReadonlyMap<string, SessionKind>,
): WrittenWeek {
  const rides: PlanRide[] = [];
  const sessions: WrittenSession[] = [];
  for (const line of lines) {
    const [, dayName = '', what = '', low, mid, high, profiles] = DAY.exec(line.text) ?? [];
    const day = DAYS.indexOf(dayName);
    if (day < 0) throw sourceError(line, 'expected "day what low/mid/high"');
    // Uses the enum's value as an index, so Low, Mid and High have to be 0, 1 and 2.
    const amount = Number([low, mid, high][volume]);
    // A dash becomes NaN and, like 0, leaves the day out. An unknown word in such a line only
    // throws at a volume that has an amount.
    if (!amount) continue;
    const kind = kinds.get(what);
    if (kind) sessions.push({ ...kind, day, ...lengthOf(kind, amount) });
    else rides.push({ ...readRide(line, what, profiles?.split(', ') ?? []), day, minutes: amount, step: 0 });
  }
  return { rides, sessions };
}

/**
 * The amount is metres for a swim and minutes for a run: 1000 becomes 1400 seconds, 30 becomes
 * 1800.
 */
function lengthOf({ activityType }: SessionKind, amount: number) {
  return activityType === ActivityType.Swimming
    ? { distance: amount, duration: amount * SWIM_SECONDS_A_METRE }
    : { distance: null, duration: 60 * amount };
}

function readRide(line: SourceLine, what: string, profiles: readonly string[]) {
  const role = what in HARD_ZONES ? RideRole.Hard : CALM_ROLES[what];
  if (!role) throw sourceError(line, `no zone or session is called ${what}`);
  if (profiles.some((profile) => !knownProfiles.includes(profile))) throw sourceError(line, 'no such profile');
  // Easy and endurance rides share the Endurance zone; only their role tells them apart.
  return { role, zone: HARD_ZONES[what] ?? Endurance, profiles };
}

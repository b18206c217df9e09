// Spares a rider who is unwell or tired. The README states the rules.

import { ActivityType, DayColor, OpenType, ProgressionId, StressEstimateType } from '@app/core/enumerations';
import { mapify } from '@app/core/tools/collections';
import { colorOn } from '../../calendar/dayColors';
import { addDays, daysBetween, todayOf } from '../../calendar/days';
import type { ServiceRequest } from '../../server/Resource';
import { settingsOf } from '../../settings/settings';
import type { Unstamped } from '../../synchronisation/rows';
import { activitiesOf } from '../../tables/Activity';
import { knownSince } from '../../tables/arrivals';
import { type PlannedActivity, plannedActivitiesOf, planWorkout } from '../../tables/PlannedActivity';
import type { Basis } from '../CustomPlan';
import { isRide } from '../draftPlan';
import type { Proposal } from '../layOut';
import { overriding } from '../proposeChanges';
import { easyRide } from '../rides';
import { spoiltRides } from './illness';
import { type OpenSession, workoutOf } from './moveRides';

/** In seconds, with some grace for a workout that overruns. */
const LONGEST_EASY_RIDE = 65 * 60;

/**
 * Spread over a planned activity, this leaves its id and date alone, so the stored row itself
 * turns into the rest day. sessionsOn skips that type, so such a day is not eased again.
 */
const REST_DAY = {
  type: ActivityType.Rest,
  name: 'Rest Day',
  notes: null,
  workoutId: null,
  originalWorkoutId: null,
  openType: OpenType.None,
  duration: 0,
  distance: null,
  stressEstimateType: StressEstimateType.None,
  stressEstimateValue: 0,
} satisfies Partial<PlannedActivity>;

interface News {
  /** The instant after which rides, answers and moves count. */
  readonly since: string;
  /**
   * What easyRide chooses by. proposeAdaptation passes that of the plan after its changes, not
   * before.
   */
  readonly basis: Basis;
}

/** The proposal with what an illness and the colours of today and tomorrow call for. */
export function easeDays(
  request: ServiceRequest,
  open: readonly OpenSession[],
  proposal: Proposal,
  news: News,
): Proposal {
  // Illness goes first, since whatever it changes then counts as news to followColours.
  const eased = overriding(proposal, spareTheUnwell(request, open, proposal, news));
  // Only an explicit false switches the colours off; without the setting they apply. The easing
  // for illness stays either way.
  if (settingsOf(request).get('isDlEnabled')?.value === false) return eased;
  return overriding(eased, followColours(request, open, eased, news));
}

/** What a proposal makes of the sessions of a day. */
function sessionsOn(day: string, open: readonly OpenSession[], { saved, deleted }: Proposal) {
  // A session the proposal leaves alone gets the stored object itself as `next`, and followColours
  // detects changes by that identity.
  const changed = mapify(saved, ({ id }) => id);
  return open
    .filter(({ stored }) => stored.date === day && !deleted.some(({ id }) => id === stored.id))
    .map((each) => ({ ...each, next: changed.get(each.stored.id) ?? each.stored }))
    .filter(({ next }) => next.type !== ActivityType.Rest);
}

/**
 * The session tells what the plan intended, `next` what is left of it: a hard session that already
 * holds an endurance workout needs no easing.
 */
const isHard = ({ session, next }: ReturnType<typeof sessionsOn>[number]) =>
  isRide(session) && session.isHard && workoutOf(next)?.progressionId !== ProgressionId.Endurance;

/** Makes the rides easy, and each rather different from those around it. What the proposal changes counts as changed. */
function lighten(
  request: ServiceRequest,
  rides: ReturnType<typeof sessionsOn>,
  { saved }: Proposal,
  basis: Basis,
): Unstamped<PlannedActivity>[] {
  // The proposal's rows come last so that they replace the stored ones of the same id.
  const planned = mapify<Unstamped<PlannedActivity>, string>(
    [...plannedActivitiesOf(request).all(), ...saved],
    ({ id }) => id,
  );
  return rides.map(({ next }) => {
    // Days count from the ride being replaced: for a ride on the 10th, a workout on the 12th has
    // day 2.
    const others = [...planned.values()].flatMap((other) => {
      const workout = other.id === next.id ? undefined : workoutOf(other);
      return workout ? { day: daysBetween(next.date, other.date), workout } : [];
    });
    const { workout } = easyRide({ day: 0, minutes: next.duration / 60 }, basis, others);
    const easy = { ...next, ...planWorkout(workout), openType: OpenType.None };
    // The next ride of this call must see the workout just chosen, or both could get the same.
    planned.set(easy.id, easy);
    return easy;
  });
}

function spareTheUnwell(
  request: ServiceRequest,
  open: readonly OpenSession[],
  proposal: Proposal,
  { since, basis }: News,
): Proposal {
  const today = todayOf(request);
  const spoilt = spoiltRides(request).filter(({ told }) => told > since);
  // Both ends count: from the 10th until the 13th is a difference of 3, so 4 days.
  const days = spoilt.flatMap(({ day, until }) =>
    Array.from({ length: daysBetween(day, until) + 1 }, (_, position) => addDays(day, position)),
  );
  // Illnesses can overlap, and without the set a shared day would have its rides replaced twice.
  // Rides that aren't hard are replaced only above 3900 seconds.
  const rides = [...new Set(days)]
    .filter((day) => day >= today)
    .flatMap((day) => sessionsOn(day, open, proposal))
    .filter((each) => isHard(each) || (isRide(each.session) && each.next.duration > LONGEST_EASY_RIDE));
  return { saved: lighten(request, rides, proposal, basis), deleted: [] };
}

function followColours(
  request: ServiceRequest,
  open: readonly OpenSession[],
  proposal: Proposal,
  { since, basis }: News,
): Proposal {
  const hasRidden = activitiesOf(request)
    .all()
    .some(({ id, dateTime }) => knownSince(request, id, dateTime) > since);
  // One newly known ride makes all sessions news. Otherwise a session must be changed by the
  // proposal, or have been moved off its planned date since.
  const isNews = ({ session, stored, next }: ReturnType<typeof sessionsOn>[number]) =>
    hasRidden || next !== stored || (stored.date !== session.date && stored.updated > since);

  const changesOn = (day: string): Proposal => {
    const due = sessionsOn(day, open, proposal).filter(isNews);
    const [first, ...others] = due;
    const color = first ? colorOn(request, day) : DayColor.Green;
    // Red spares easy sessions too: the first becomes the rest day and the others go, so that the
    // day holds one entry.
    if (first && color === DayColor.Red)
      return { saved: [{ ...first.next, ...REST_DAY }], deleted: others.map(({ stored }) => stored) };
    const hard = color === DayColor.Yellow ? due.filter(isHard) : [];
    return { saved: lighten(request, hard, proposal, basis), deleted: [] };
  };

  const today = todayOf(request);
  // At most one day changes: if today turns red and tomorrow is yellow with a hard ride, only
  // today is eased. Checking `saved` suffices, as deletions come only along with a rest day.
  const eased = [today, addDays(today, 1)].map(changesOn).find((changes) => changes.saved.length > 0);
  return eased ?? { saved: [], deleted: [] };
}

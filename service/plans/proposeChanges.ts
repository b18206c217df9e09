// Works out what a plan that is new or has changed must change on the calendar. Nothing is stored here.

import { mapify } from '@app/core/tools/collections';
import { isDeepStrictEqual } from 'node:util';
import { type Rider, todayOf } from '../calendar/days';
import { isDone, plannedActivitiesOf, type PlannedActivity } from '../calendar/PlannedActivity';
import { memberTable } from '../store/Store';
import type { Unstamped } from '../synchronisation/rows';
import { adaptedActivities } from './adaptation/adaptationHistory';
import type { CustomPlan } from './CustomPlan';
import { dayRulesOf } from './dayRules';
import { activitiesOfPlan } from './planRows';

export interface Proposal {
  readonly saved: readonly Unstamped<PlannedActivity>[];
  readonly deleted: readonly PlannedActivity[];
}

export interface Reach {
  /** The first day that may change, by default today. */
  readonly from?: string;
  /** The days on which the plan also overrides what the rider, but not an adaptation, has changed. */
  readonly resets?: (day: string) => boolean;
}

interface PlanSession {
  readonly activity: Unstamped<PlannedActivity>;
  /** It has no place on its own day. */
  readonly isDropped: boolean;
}

function sessionsOf(plan: CustomPlan): Map<string, PlanSession> {
  const { planned, dropped } = activitiesOfPlan(plan);
  const sessions = [
    ...planned.map((activity) => ({ activity, isDropped: false })),
    ...dropped.map((activity) => ({ activity, isDropped: true })),
  ];
  return mapify(sessions, ({ activity }) => activity.id);
}

/** A session that lost its day. */
interface Taken {
  /** The day on which the rider had it, or its own if only that was lost. */
  readonly date: string;
  /** How many there were to keep that day free before it was lost: the rider may have moved a workout to such a day. */
  readonly reasons?: number;
  /** What left the calendar. Null if the rider had deleted it before, or still has it on another day. */
  readonly removed: PlannedActivity | null;
  /** What the plan wanted then. */
  readonly drafted: Unstamped<PlannedActivity>;
}

/** By planned activity, until the session can have the day again. */
export const takenOf = memberTable<Taken>('TakenActivity');

/** The sessions of the changed plan, with what is known of each. */
export function comparePlans(
  rider: Rider,
  before: CustomPlan | null,
  after: CustomPlan,
  { from = todayOf(rider), resets = () => false }: Reach = {},
) {
  const formerly = before ? sessionsOf(before) : new Map<string, PlanSession>();
  const wantedNow = sessionsOf(after);
  const reasonsBefore = before ? dayRulesOf(before.input).countReasons : () => 0;
  const reasons = dayRulesOf(after.input).countReasons;
  const isGivenBack = ({ date, reasons: former = 0, drafted }: Taken, { isDropped }: PlanSession) =>
    date === drafted.date ? !isDropped : reasons(date) <= former;

  const sessions = [...wantedNow].map(([id, wanted]) => {
    const earlier = formerly.get(id);
    const stored = plannedActivitiesOf(rider).get(id);
    const taken = takenOf(rider).get(id);
    const isReset = resets(wanted.activity.date);
    /** Whether it lost its day and can have it again. */
    const canReturn = !!taken && !isReset && isGivenBack(taken, wanted);
    const recalled = canReturn && taken.date >= from ? recall(stored, earlier, taken) : { had: stored, was: earlier };
    return { id, earlier, wanted, stored, taken, canReturn, isReset, ...recalled };
  });
  return {
    sessions,
    /** Those that are no longer part of the plan. */
    left: [...formerly.keys()].filter((id) => !wantedNow.has(id)),
    from,
    reasonsBefore,
    isTaken: (day: string) => reasons(day) > reasonsBefore(day),
  };
}

export type Comparison = ReturnType<typeof comparePlans>;
type ComparedSession = Comparison['sessions'][number];

/**
 * What the rider gets back of a session, and what the plan wanted when the calendar last followed it. `had` is null if the
 * rider had deleted it.
 */
function recall(
  stored: PlannedActivity | undefined,
  earlier: PlanSession | undefined,
  { date, removed, drafted }: Taken,
) {
  const then = { activity: drafted, isDropped: true };
  if (!stored) return { had: removed && { ...removed, date }, was: then };
  if (date === drafted.date) return { had: stored, was: then };
  // On its own day it has only waited for the other one.
  return { had: stored.date === drafted.date ? { ...stored, date } : stored, was: earlier };
}

/**
 * A session that is the same in both plans stays as the rider has it, and so does all that is past or done. One that the
 * rider has moved stays even if its own day becomes free. But if the day to which it was moved becomes free, it goes back
 * to its own, or is removed if that has passed, is free too, or holds what the rider has moved there. When the day can be
 * trained on again, it returns as it was.
 */
export function proposeChanges(rider: Rider, { sessions, left, from, isTaken }: Comparison): Proposal {
  const mayChange = (stored: PlannedActivity) => stored.date >= from && !isDone(stored);
  const isAdapted = adaptedActivities(rider);
  /** The days to which the rider has moved sessions, by sport. */
  const movedTo = new Set(
    sessions.flatMap(({ wanted: { activity }, had }) =>
      had && had.date !== activity.date ? `${activity.type} ${had.date}` : [],
    ),
  );
  const saved: Unstamped<PlannedActivity>[] = [];
  const deleted = left.flatMap((id) => plannedActivitiesOf(rider).get(id) ?? []).filter(mayChange);
  for (const session of sessions) {
    const { stored, had, wanted } = session;
    const { activity, isDropped } = wanted;
    if (stored && !mayChange(stored)) continue;
    const hasOwnDay = !isDropped && activity.date >= from;
    const isGivenAway = movedTo.has(`${activity.type} ${activity.date}`);
    if (!had) {
      if (hasOwnDay && isMissing(session, isGivenAway)) saved.push(activity);
      continue;
    }
    const isInTheWay = isTaken(had.date);
    const mustLeave = isInTheWay ? !hasOwnDay || isGivenAway : isDropped && !mayStay(session, had);
    // Where the session would now lie in the past, it stays as it is.
    const renewed = hasOwnDay ? renew(session, had, isInTheWay, isAdapted) : had;
    if (mustLeave) deleted.push(had);
    else if (!isDeepStrictEqual({ ...renewed, updated: stored?.updated }, stored)) saved.push(renewed);
  }
  return { saved, deleted };
}

/** Whether a session that is not on the calendar belongs there. */
function isMissing({ had, was, taken, isReset }: ComparedSession, isGivenAway: boolean): boolean {
  const isDeleted = had === null || (was && !was.isDropped);
  // It comes back once the day to which the rider had moved it can be trained on again.
  const isWaiting = taken?.removed && isGivenAway;
  return isReset || !(isDeleted || isWaiting);
}

/** Whether a session without a place on its own day lies on another one, or was left there before. */
const mayStay = ({ was, wanted, isReset }: ComparedSession, had: PlannedActivity): boolean =>
  !isReset && (had.date !== (was ?? wanted).activity.date || !!was?.isDropped);

/** The session as the plan now wants it, with what the rider has made of it. */
function renew(
  { was, wanted: { activity }, isReset }: ComparedSession,
  had: PlannedActivity,
  isInTheWay: boolean,
  isAdapted: (planned: PlannedActivity) => boolean,
): Unstamped<PlannedActivity> {
  const day = activity.date;
  const isSame = isDeepStrictEqual(was && { ...was.activity, date: day }, activity);
  const keepsWorkout = isSame && (!isReset || isAdapted(had));
  const keepsDay = !isInTheWay && !isReset && was?.activity.date === day;
  const { created, timeOfDay, notes, date } = had;
  const laidAnew = { ...activity, created, timeOfDay, notes: activity.notes ?? notes };
  return { ...(keepsWorkout ? had : laidAnew), date: keepsDay ? date : day };
}

/** Both proposals as one. Where they change the same activity, the later one holds. */
export function overriding(earlier: Proposal, later: Proposal): Proposal {
  const taken = new Set([...later.saved, ...later.deleted].map(({ id }) => id));
  return {
    saved: [...earlier.saved.filter(({ id }) => !taken.has(id)), ...later.saved],
    deleted: [...earlier.deleted, ...later.deleted],
  };
}

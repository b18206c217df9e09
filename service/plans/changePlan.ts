// Brings the calendar in line with a plan that is new or has changed.

import { mapify } from '@app/core/tools/collections';
import { isDeepStrictEqual } from 'node:util';
import { type Annotation, annotationsOf } from '../calendar/annotations';
import {
  type AnnotationChanges,
  calendarAnswer,
  deletePlannedActivities,
  savePlannedActivity,
} from '../calendar/changes';
import { addDays, type Rider, todayOf } from '../calendar/days';
import { isDone, plannedActivitiesOf, type PlannedActivity } from '../calendar/PlannedActivity';
import { memberTable, type Owner } from '../store/Store';
import { storeRow, type Unstamped } from '../synchronisation/rows';
import { adaptedActivities } from './adaptation/adaptationHistory';
import { type CustomPlan, customPlansOf, newsBeginsOf } from './CustomPlan';
import { dayRulesOf } from './dayRules';
import { lastWeekOf } from './phases';
import type { PlanInput } from './planInput';
import { activitiesOfPlan, annotationsOfPlan, updatePlanPhases } from './planRows';

export interface Proposal {
  readonly saved: readonly Unstamped<PlannedActivity>[];
  readonly deleted: readonly PlannedActivity[];
}

export interface PlanChanges extends Proposal {
  readonly saved: readonly PlannedActivity[];
  readonly annotations: Required<AnnotationChanges>;
}

interface Reach {
  /** The first day that may change, by default today. */
  readonly from?: string;
  /** The days on which the plan also overrides what the rider, but not an adaptation, has changed. */
  readonly resets?: (day: string) => boolean;
}

export const endOf = (input: PlanInput) => addDays(lastWeekOf(input), 6);

export function withInput(plan: CustomPlan, changes: Partial<PlanInput>): CustomPlan {
  const input = { ...plan.input, ...changes };
  return { ...plan, input, end: endOf(input) };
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
const takenOf = memberTable<Taken>('TakenActivity');

function compareDays(before: CustomPlan | null, after: CustomPlan) {
  const reasonsBefore = before ? dayRulesOf(before.input).countReasons : () => 0;
  const reasons = dayRulesOf(after.input).countReasons;
  return {
    reasonsBefore,
    isTaken: (day: string) => reasons(day) > reasonsBefore(day),
    /** Whether a session that lost its day can have it again, as the plan now wants it. */
    canReturn: ({ date, reasons: former = 0, drafted }: Taken, { isDropped }: PlanSession) =>
      date === drafted.date ? !isDropped : reasons(date) <= former,
  };
}

/**
 * What must change on the calendar when one plan becomes the other. A session that is the same in both stays as the
 * rider has it, and so does all that is past or done. One that the rider has moved stays even if its own day becomes
 * free. But if the day to which it was moved becomes free, it goes back to its own, or is removed if that has passed, is
 * free too, or holds what the rider has moved there. When the day can be trained on again, it returns as it was. Nothing
 * is stored.
 */
export function proposeChanges(
  rider: Rider,
  before: CustomPlan | null,
  after: CustomPlan,
  { from = todayOf(rider), resets = () => false }: Reach = {},
): Proposal {
  const formerly = before ? sessionsOf(before) : new Map<string, PlanSession>();
  const wanted = sessionsOf(after);
  const { isTaken, canReturn } = compareDays(before, after);
  const isAdapted = adaptedActivities(rider);
  const mayChange = (present: PlannedActivity) => present.date >= from && !isDone(present);
  const left = [...formerly.keys()].filter((id) => !wanted.has(id));
  const deleted = left.flatMap((id) => plannedActivitiesOf(rider).get(id) ?? []).filter(mayChange);
  const saved: Unstamped<PlannedActivity>[] = [];

  /** What the rider has of a session, and what the plan wanted then. */
  const recall = (id: string, session: PlanSession) => {
    const present = plannedActivitiesOf(rider).get(id);
    const taken = takenOf(rider).get(id);
    const isReturning = taken && !resets(session.activity.date) && taken.date >= from && canReturn(taken, session);
    if (!isReturning) return { had: present, was: formerly.get(id), isNew: !present };
    const { date, removed, drafted } = taken;
    const then = { activity: drafted, isDropped: true };
    if (!present) return { had: removed && { ...removed, date }, was: then, isNew: false };
    if (date === drafted.date) return { had: present, was: then, isNew: false };
    // On its own day it has only waited for the other one.
    const had = present.date === drafted.date ? { ...present, date } : present;
    return { had, was: formerly.get(id), isNew: false };
  };

  /** Whether the rider has moved another session of the same sport to this one's own day. */
  const isGivenAway = ({ id, type, date }: Unstamped<PlannedActivity>) =>
    [...wanted].some(
      ([otherId, other]) =>
        otherId !== id &&
        other.activity.type === type &&
        other.activity.date !== date &&
        recall(otherId, other).had?.date === date,
    );

  /** It comes back once the day to which the rider had moved it can be trained on again. */
  const isWaiting = (activity: Unstamped<PlannedActivity>) =>
    !!takenOf(rider).get(activity.id)?.removed && isGivenAway(activity);

  /** What becomes of a session that the rider has. Null if it leaves the calendar. */
  const renew = (
    had: PlannedActivity,
    was: PlanSession | undefined,
    { activity, isDropped }: PlanSession,
    isReset: boolean,
  ) => {
    const day = activity.date;
    const isInTheWay = isTaken(had.date);
    const isOnOwnDay = had.date === (was?.activity ?? activity).date;
    const mayStay = !isReset && !isInTheWay && (!isOnOwnDay || was?.isDropped);
    if ((isDropped && !mayStay) || (isInTheWay && (day < from || isGivenAway(activity)))) return null;
    // Where the session would now lie in the past, it stays as it is.
    if (isDropped || day < from) return had;
    const isSame = isDeepStrictEqual(was && { ...was.activity, date: day }, activity);
    const keepsWorkout = isSame && (!isReset || isAdapted(had));
    const keepsDay = !isInTheWay && !isReset && was?.activity.date === day;
    const { created, timeOfDay, notes, date } = had;
    const laidAnew = { ...activity, created, timeOfDay, notes: activity.notes ?? notes };
    return { ...(keepsWorkout ? had : laidAnew), date: keepsDay ? date : day };
  };

  for (const [id, session] of wanted) {
    const { activity, isDropped } = session;
    const isReset = resets(activity.date);
    const present = plannedActivitiesOf(rider).get(id);
    if (present && !mayChange(present)) continue;
    const { had, was, isNew } = recall(id, session);
    if (!had) {
      const isDeleted = was && !was.isDropped;
      const isMissing = isNew && !isDropped && activity.date >= from;
      if (isMissing && (isReset || !(isDeleted || isWaiting(activity)))) saved.push(activity);
      continue;
    }
    const renewed = renew(had, was, session, isReset);
    if (!renewed) deleted.push(had);
    else if (!isDeepStrictEqual({ ...renewed, updated: present?.updated }, present)) saved.push(renewed);
  }
  return { saved, deleted };
}

/** Both proposals as one. Where they change the same activity, the later one holds. */
export function overriding(earlier: Proposal, later: Proposal): Proposal {
  const taken = new Set([...later.saved, ...later.deleted].map(({ id }) => id));
  return {
    saved: [...earlier.saved.filter(({ id }) => !taken.has(id)), ...later.saved],
    deleted: [...earlier.deleted, ...later.deleted],
  };
}

/** Stores the plan with its annotations, and makes the changes that it calls for, or else those that are given. */
export function changePlan(
  rider: Rider,
  before: CustomPlan | null,
  after: CustomPlan,
  { changes, ...reach }: Reach & { readonly changes?: Proposal } = {},
): PlanChanges {
  const { saved, deleted } = changes ?? proposeChanges(rider, before, after, reach);
  const isLaidAnew = ({ id, workoutId }: Unstamped<PlannedActivity>) =>
    (plannedActivitiesOf(rider).get(id)?.workoutId ?? workoutId) !== workoutId;
  // These workouts know nothing of what the rides have shown since the plan was made, so it must count once more.
  if (!changes && saved.some(isLaidAnew)) newsBeginsOf(rider).set(after.id, after.created);
  if (before) rememberTaken(rider, before, after, { saved, deleted }, reach);
  customPlansOf(rider).set(after.id, after);
  updatePlanPhases(rider);
  deletePlannedActivities(rider, deleted);
  return {
    saved: saved.map((activity) => savePlannedActivity(rider, activity)),
    deleted,
    annotations: changeAnnotations(rider, before, after),
  };
}

/** To be called before the changes are made. */
function rememberTaken(
  rider: Rider,
  before: CustomPlan,
  after: CustomPlan,
  { saved, deleted }: Proposal,
  { resets = () => false }: Reach,
): void {
  const { reasonsBefore, isTaken, canReturn } = compareDays(before, after);
  const wanted = sessionsOf(after);
  const table = takenOf(rider);
  for (const [id, { activity, isDropped }] of sessionsOf(before)) {
    const session = wanted.get(id);
    const stored = plannedActivitiesOf(rider).get(id);
    const taken = table.get(id);
    const isLaidAnew = !session || resets(session.activity.date);
    const isOver = !taken || isLaidAnew || canReturn(taken, session);
    if (taken && isOver) table.forget(id);
    if (isLaidAnew) continue;
    const { date } = stored ?? activity;
    const removed = deleted.find((each) => each.id === id) ?? null;
    const isBack = saved.some((each) => each.id === id);
    // While its own day is lost, a session does not follow the plan.
    const drafted = isDropped && taken ? taken.drafted : activity;
    if (!isOver && (date === activity.date || !isTaken(date))) {
      // It still waits for that day, on its own or off the calendar. What the rider deletes from there does not return.
      if (removed) table.set(id, { ...taken, removed, drafted });
      else if (isBack) table.set(id, { ...taken, removed: null });
    } else if (stored || isBack || !isDropped) {
      if (isTaken(date)) table.set(id, { date, reasons: reasonsBefore(date), removed, drafted });
      else if (session.isDropped) table.set(id, { date: activity.date, removed, drafted });
    }
  }
}

function changeAnnotations(owner: Owner, before: CustomPlan | null, after: CustomPlan) {
  const table = annotationsOf(owner);
  const left = mapify(before ? annotationsOfPlan(before) : [], ({ id }) => id);
  const changed = annotationsOfPlan(after).flatMap((annotation) => {
    const was = left.get(annotation.id);
    left.delete(annotation.id);
    return isDeepStrictEqual(was, annotation) ? [] : storeRow<Unstamped<Annotation>>(table, annotation).id;
  });
  for (const id of left.keys()) table.delete(id);
  return { changed, deleted: [...left.keys()] };
}

export const joinChanges = (...all: readonly PlanChanges[]): PlanChanges => ({
  saved: all.flatMap(({ saved }) => saved),
  deleted: all.flatMap(({ deleted }) => deleted),
  annotations: {
    changed: all.flatMap(({ annotations }) => annotations.changed),
    deleted: all.flatMap(({ annotations }) => annotations.deleted),
  },
});

/** How a change of a plan is answered. */
export function changesAnswer(owner: Owner, { saved, deleted, annotations }: PlanChanges) {
  const { Activities, Annotations } = calendarAnswer(owner, saved, annotations);
  return { Activities: { AddedOrModified: Activities, Deleted: deleted.map(({ id }) => id) }, Annotations };
}

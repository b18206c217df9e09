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
import type { Owner } from '../store/Store';
import { storeRow, type Unstamped } from '../synchronisation/rows';
import { type CustomPlan, customPlansOf } from './CustomPlan';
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
  /** The days on which the plan also overrides what the rider has moved, swapped or deleted. */
  readonly resets?: (day: string) => boolean;
}

export const endOf = (input: PlanInput) => addDays(lastWeekOf(input), 6);

export function withInput(plan: CustomPlan, changes: Partial<PlanInput>): CustomPlan {
  const input = { ...plan.input, ...changes };
  return { ...plan, input, end: endOf(input) };
}

const isTimeOff = ({ input }: CustomPlan, day: string): boolean =>
  input.vacations.some((each) => each.adaptAroundVacation && each.startDate <= day && day <= each.endDate);

/**
 * What must change on the calendar when one plan becomes the other. A session that is the same in both stays as the
 * rider has it, and so does all that is past or done. But one that the rider has moved to a day that becomes time off
 * goes back to its own day, or is removed if that has passed. Nothing is stored.
 */
export function proposeChanges(
  rider: Rider,
  before: CustomPlan | null,
  after: CustomPlan,
  { from = todayOf(rider), resets = () => false }: Reach = {},
): Proposal {
  const formerly = mapify(before ? activitiesOfPlan(before) : [], ({ id }) => id);
  const wanted = mapify(activitiesOfPlan(after), ({ id }) => id);
  const saved: Unstamped<PlannedActivity>[] = [];
  const deleted: PlannedActivity[] = [];

  for (const id of new Set([...wanted.keys(), ...formerly.keys()])) {
    const [was, is] = [formerly.get(id), wanted.get(id)];
    const isReset = resets((is ?? was)!.date);
    const isSame = !isReset && isDeepStrictEqual(was, is);
    const stored = plannedActivitiesOf(rider).get(id);
    const isInTheWay = !!stored && isTimeOff(after, stored.date) && !(before && isTimeOff(before, stored.date));
    if (isSame && !isInTheWay) continue;
    if (!stored) {
      if (is && is.date >= from && (isReset || !was)) saved.push(is);
    } else if (stored.date >= from && !isDone(stored)) {
      if (!is || (isInTheWay && is.date < from)) deleted.push(stored);
      else if (isSame) saved.push({ ...stored, date: is.date });
      else {
        const keepsDay = !isInTheWay && (is.date < from || (!isReset && was?.date === is.date));
        const { updated, created, timeOfDay, notes, date } = stored;
        const next = { ...is, created, timeOfDay, notes: is.notes ?? notes, date: keepsDay ? date : is.date };
        if (!isDeepStrictEqual({ ...next, updated }, stored)) saved.push(next);
      }
    }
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
  customPlansOf(rider).set(after.id, after);
  updatePlanPhases(rider);
  deletePlannedActivities(rider, deleted);
  return {
    saved: saved.map((activity) => savePlannedActivity(rider, activity)),
    deleted,
    annotations: changeAnnotations(rider, before, after),
  };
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

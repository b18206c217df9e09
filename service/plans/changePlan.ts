// Stores a plan that is new or has changed, and brings the calendar in line with it.

import { mapify } from '@app/core/tools/collections';
import { isDeepStrictEqual } from 'node:util';
import { type Annotation, annotationsOf } from '../calendar/annotations';
import {
  type AnnotationChanges,
  calendarAnswer,
  deletePlannedActivities,
  savePlannedActivity,
} from '../calendar/changes';
import type { Rider } from '../calendar/days';
import { plannedActivitiesOf, type PlannedActivity } from '../calendar/PlannedActivity';
import type { Owner } from '../store/Store';
import { storeRow, type Unstamped } from '../synchronisation/rows';
import { type CustomPlan, customPlansOf, newsBeginsOf } from './CustomPlan';
import { annotationsOfPlan, updatePlanPhases } from './planRows';
import { comparePlans, type Comparison, type Proposal, proposeChanges, type Reach, takenOf } from './proposeChanges';

export interface PlanChanges extends Proposal {
  readonly saved: readonly PlannedActivity[];
  readonly annotations: Required<AnnotationChanges>;
}

/** Stores the plan with its annotations, and makes the changes that it calls for, or else those that are given. */
export function changePlan(
  rider: Rider,
  before: CustomPlan | null,
  after: CustomPlan,
  { changes, ...reach }: Reach & { readonly changes?: Proposal } = {},
): PlanChanges {
  const comparison = comparePlans(rider, before, after, reach);
  const proposal = changes ?? proposeChanges(rider, comparison);
  const { saved, deleted } = proposal;
  const isLaidAnew = ({ id, workoutId }: Unstamped<PlannedActivity>) =>
    (plannedActivitiesOf(rider).get(id)?.workoutId ?? workoutId) !== workoutId;
  // These workouts know nothing of what the rides have shown since the plan was made, so it must count once more.
  if (!changes && saved.some(isLaidAnew)) newsBeginsOf(rider).set(after.id, after.created);
  rememberTaken(rider, comparison, proposal);
  customPlansOf(rider).set(after.id, after);
  updatePlanPhases(rider);
  deletePlannedActivities(rider, deleted);
  return {
    saved: saved.map((activity) => savePlannedActivity(rider, activity)),
    deleted,
    annotations: changeAnnotations(rider, before, after),
  };
}

/** Notes which sessions lose their day, so that they can have it again as the rider had them. */
function rememberTaken(
  rider: Rider,
  { sessions, left, isTaken, reasonsBefore }: Comparison,
  { saved, deleted }: Proposal,
): void {
  const table = takenOf(rider);
  for (const id of left) table.forget(id);
  for (const { id, earlier, wanted, stored, taken, canReturn, isReset } of sessions) {
    if (!earlier) continue;
    const isOver = !taken || isReset || canReturn;
    if (taken && isOver) table.forget(id);
    if (isReset) continue;
    const ownDay = earlier.activity.date;
    const { date } = stored ?? earlier.activity;
    const removed = deleted.find((each) => each.id === id) ?? null;
    const isBack = saved.some((each) => each.id === id);
    // While its own day is lost, a session does not follow the plan.
    const drafted = earlier.isDropped && taken ? taken.drafted : earlier.activity;
    if (!isOver && (date === ownDay || !isTaken(date))) {
      // It still waits for that day, on its own or off the calendar. What the rider deletes from there does not return.
      if (removed) table.set(id, { ...taken, removed, drafted });
      else if (isBack) table.set(id, { ...taken, removed: null });
    } else if (stored || isBack || !earlier.isDropped || taken?.removed === null) {
      // One that is missing though it was not removed has been deleted by the rider, and must not return either.
      if (isTaken(date)) table.set(id, { date, reasons: reasonsBefore(date), removed, drafted });
      else if (wanted.isDropped) table.set(id, { date: ownDay, removed, drafted });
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

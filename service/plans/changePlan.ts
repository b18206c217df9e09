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
import { type Rider, todayOf } from '../calendar/days';
import type { Owner } from '../store/Store';
import { storeRow, type Unstamped } from '../synchronisation/rows';
import { plannedActivitiesOf, type PlannedActivity } from '../tables/PlannedActivity';
import { keepChoices, readChoices } from './choices';
import { type CustomPlan, customPlansOf, newsBeginsOf } from './CustomPlan';
import type { Proposal } from './layOut';
import { annotationsOfPlan, updatePlanPhases } from './planRows';
import { proposeChanges, type Reach } from './proposeChanges';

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
  const proposal = proposeChanges(rider, before, after, reach);
  const { saved, deleted } = changes ?? proposal;
  const isLaidAnew = ({ id, workoutId }: Unstamped<PlannedActivity>) =>
    (plannedActivitiesOf(rider).get(id)?.workoutId ?? workoutId) !== workoutId;
  // These workouts know nothing of the rides since the plan was made, so those must call for an adaptation once more.
  if (!changes && saved.some(isLaidAnew)) newsBeginsOf(rider).set(after.id, after.created);
  const from = reach.from ?? todayOf(rider);
  keepChoices(rider, after, from, proposal.choices);
  customPlansOf(rider).set(after.id, after);
  updatePlanPhases(rider);
  deletePlannedActivities(rider, deleted);
  const stored = saved.map((activity) => savePlannedActivity(rider, activity));
  // The rider may have kept what the plan would remove. Unless that is noted now, nobody notices when it is deleted.
  if (changes) keepChoices(rider, after, from, readChoices(rider, after));
  return { saved: stored, deleted, annotations: changeAnnotations(rider, before, after) };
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

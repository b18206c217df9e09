import { isDeepStrictEqual } from 'node:util';
import type { Accounts } from '../accounts/Accounts';
import { annotationsOf } from '../calendar/annotations';
import { type Rider, todayOf } from '../calendar/days';
import { recurrencesOf } from '../calendar/recurrences';
import { PACKAGED, workoutCatalogue } from '../catalogue/workouts';
import { isObject } from '../server/input';
import type { Store } from '../store/Store';
import type { Table } from '../store/Table';
import { type Row, storeRow } from '../synchronisation/rows';
import { isDone, plannedActivitiesOf, plannedWorkoutId } from '../tables/PlannedActivity';
import { type CustomPlan, customPlansOf } from './CustomPlan';
import { annotationsOfPlan } from './planRows';

/**
 * The calendar repeats what the catalogue says: the figures of workouts, and the tips of a plan's weeks. After an update
 * that changes the catalogue, both follow it, and devices get them with their next synchronisation.
 */
export function followCatalogue(data: Store, accounts: Accounts): void {
  const followed = data.table<string>('FollowedCatalogue');
  if (followed.get('updated') === PACKAGED) return;
  data.transaction(() => {
    for (const { Id: memberId } of accounts.members.all()) {
      const rider = { data, accounts, memberId };
      updateWorkouts(rider);
      customPlansOf(rider)
        .all()
        .forEach((plan) => updateNotes(rider, plan));
    }
    followed.set('updated', PACKAGED);
  });
}

function updateWorkouts(rider: Rider): void {
  const { workouts } = workoutCatalogue();
  const today = todayOf(rider);
  const planned = plannedActivitiesOf(rider);
  for (const activity of planned.all()) {
    const workout = workouts.get(plannedWorkoutId(activity) ?? 0);
    if (!workout || activity.date < today || isDone(activity)) continue;
    const { duration, tss: stressEstimateValue } = workout;
    change(planned, activity, { duration, stressEstimateValue });
  }
  const recurrences = recurrencesOf(rider);
  for (const series of recurrences.all()) {
    const template = series.dataTemplate;
    const workout = isObject(template) && !template.OpenType && workouts.get(Number(template.WorkoutId));
    if (!workout) continue;
    const { duration: Duration, tss: StressEstimateValue } = workout;
    change(recurrences, series, { dataTemplate: { ...template, Duration, StressEstimateValue } });
  }
}

function updateNotes(rider: Rider, plan: CustomPlan): void {
  const notes = annotationsOf(rider);
  for (const { id, text, data } of notesOf(plan)) {
    const note = notes.get(id);
    if (note) change(notes, note, { text, data });
  }
}

/** A row that is as it was keeps its stamp, so no device pulls it again. */
function change<Stored extends Row>(table: Table<Stored>, row: Stored, changes: Partial<Stored>): void {
  const changed = { ...row, ...changes };
  if (!isDeepStrictEqual(changed, row)) storeRow(table, changed);
}

/** A plan that today's rules refuse keeps its notes. It must not keep the service from starting. */
function notesOf(plan: CustomPlan) {
  try {
    return annotationsOfPlan(plan);
  } catch {
    return [];
  }
}

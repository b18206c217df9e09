import { OpenType } from '@app/core/enumerations';
import { isDeepStrictEqual } from 'node:util';
import type { Accounts } from '../accounts/Accounts';
import { annotationsOf } from '../calendar/annotations';
import { type Rider, todayOf } from '../calendar/days';
import { planWorkout } from '../calendar/plannedActivities';
import { isDone, type PlannedActivity, plannedActivitiesOf } from '../calendar/PlannedActivity';
import { PACKAGED, workoutCatalogue } from '../catalogue/workouts';
import type { Store } from '../store/Store';
import { storeRow } from '../synchronisation/rows';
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
  const today = todayOf(rider);
  const planned = plannedActivitiesOf(rider);
  for (const activity of planned.all()) {
    if (activity.date < today || isDone(activity) || activity.openType !== OpenType.None) continue;
    const workout = activity.workoutId === null ? undefined : workoutCatalogue().workouts.get(activity.workoutId);
    const current: PlannedActivity = workout ? { ...activity, ...planWorkout(workout) } : activity;
    if (!isDeepStrictEqual(current, activity)) storeRow(planned, current);
  }
}

function updateNotes(rider: Rider, plan: CustomPlan): void {
  const notes = annotationsOf(rider);
  for (const { id, text, data } of notesOf(plan)) {
    const note = notes.get(id);
    if (note && !isDeepStrictEqual([note.text, note.data], [text, data])) storeRow(notes, { ...note, text, data });
  }
}

/** A plan that today's rules refuse keeps its notes. It must not keep the service from starting. */
function notesOf(plan: CustomPlan) {
  try {
    return annotationsOfPlan(plan);
  } catch {
    return [];
  }
}

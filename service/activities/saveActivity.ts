import { updateLevels } from '../levels/updateLevels';
import type { Owner } from '../store/Store';
import { storeRow, type Unstamped } from '../synchronisation/rows';
import { activitiesOf, type Activity, deletedActivitiesOf } from '../tables/Activity';
import { plannedActivitiesOf, type PlannedActivity } from '../tables/PlannedActivity';
import { deletedExtentsOf, deleteRecording, extentOf, recordingsOf } from '../tables/Recording';
import { classificationsOf, surveyResponsesOf } from '../tables/Survey';

export function saveActivity(owner: Owner, activity: Unstamped<Activity>): Activity {
  const stored = storeRow(activitiesOf(owner), activity);
  updateLevels(owner);
  return stored;
}

/**
 * Takes with it all that came of the activity. Deleting one again is no error: the first answer may have been lost. Nor is
 * deleting one that is missing: after a loss of data, another device could still bring it back.
 */
export function deleteActivity(owner: Owner, id: string): void {
  if (deletedActivitiesOf(owner).get(id)) return;
  const stored = activitiesOf(owner).get(id);
  if (stored) deletedExtentsOf(owner).set(id, extentOf(stored, recordingsOf(owner).get(id)));
  for (const tableOf of [activitiesOf, classificationsOf, surveyResponsesOf]) tableOf(owner).delete(id);
  deleteRecording(owner, id);
  deletedActivitiesOf(owner).set(id, new Date().toISOString());
  const planned = plannedActivitiesOf(owner);
  for (const activity of planned.all()) {
    if (activity.workoutRecordId === id) storeRow<PlannedActivity>(planned, { ...activity, workoutRecordId: null });
  }
  updateLevels(owner);
}

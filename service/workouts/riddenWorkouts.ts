import { ActivityType } from '@app/core/enumerations';
import { mapify } from '@app/core/tools/collections';
import moment from 'moment-timezone';
import { zoneOf } from '../accounts/timeZones';
import { addDays, dayOf } from '../calendar/days';
import { ridesInOrder } from '../levels/updateLevels';
import type { Owner } from '../store/Store';
import { plannedActivitiesOf, plannedWorkoutId } from '../tables/PlannedActivity';

/**
 * What was ridden on which day, the earliest first. Many riders record nothing outside, and only mark it as done. An
 * outside ride counts as the workout with which it is matched.
 */
export function riddenWorkouts(owner: Owner) {
  const planned = plannedActivitiesOf(owner).all();
  const zone = zoneOf(owner);
  const matched = mapify(planned, ({ workoutRecordId }) => workoutRecordId);
  const recorded = ridesInOrder(owner).map(({ id, workoutId, outsideInfo, dateTime }) => ({
    workoutId: outsideInfo ? plannedWorkoutId(matched.get(id)) : workoutId,
    day: dayOf(moment.tz(dateTime, zone)),
  }));
  const marked = planned
    .filter((each) => each.type === ActivityType.Cycling && each.isManualComplete && !each.workoutRecordId)
    .map((each) => ({ workoutId: plannedWorkoutId(each), day: addDays(each.date, 0) }));
  return [...recorded, ...marked].toSorted((a, b) => a.day.localeCompare(b.day));
}

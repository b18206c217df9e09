import { ActivityType } from '@app/core/enumerations';
import { mapify } from '@app/core/tools/collections';
import moment from 'moment-timezone';
import { zoneOf } from '../accounts/timeZones';
import { addDays, dayOf } from '../calendar/days';
import { ridesInOrder } from '../levels/doneWorkouts';
import type { Owner } from '../store/Store';
import { countedWorkoutId, isOnlyMarked, plannedActivitiesOf, plannedWorkoutId } from '../tables/PlannedActivity';

/** What was ridden on which day, whether it was recorded or only marked as done, the earliest first. */
export function riddenWorkouts(owner: Owner) {
  const planned = plannedActivitiesOf(owner).all();
  const zone = zoneOf(owner);
  const matched = mapify(planned, ({ workoutRecordId }) => workoutRecordId);
  const recorded = ridesInOrder(owner).map((ride) => ({
    workoutId: countedWorkoutId(ride, matched.get(ride.id)),
    day: dayOf(moment.tz(ride.dateTime, zone)),
  }));
  const marked = planned
    .filter((each) => each.type === ActivityType.Cycling && isOnlyMarked(each))
    .map((each) => ({ workoutId: plannedWorkoutId(each), day: addDays(each.date, 0) }));
  return [...recorded, ...marked].toSorted((a, b) => a.day.localeCompare(b.day));
}

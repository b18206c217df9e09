import { ActivityType } from '@app/core/enumerations';
import { mapify } from '@app/core/tools/collections';
import moment from 'moment-timezone';
import { zoneOf } from '../accounts/timeZones';
import { ridesInOrder } from '../levels/doneWorkouts';
import type { Owner } from '../store/Store';
import { countedWorkoutId, isOnlyMarked, plannedActivitiesOf, plannedWorkoutId } from '../tables/PlannedActivity';
import { addDays, dayOf, daysBetween, type Rider, todayOf } from './days';

/** After so many days without a ride, a rider begins anew. */
export const BREAK_DAYS = 14;
/** After so many, the FTP is no longer what it was. Six weeks from one Tuesday to another have one day less without a ride. */
export const LONG_BREAK_DAYS = 41;

/** What was ridden on which day, whether it was recorded or only marked as done, the earliest first. */
export function riddenWorkouts(owner: Owner) {
  const planned = plannedActivitiesOf(owner).all();
  const zone = zoneOf(owner);
  const matched = mapify(planned, ({ workoutRecordId }) => workoutRecordId);
  const recorded = ridesInOrder(owner).map((ride) => ({
    workoutId: countedWorkoutId(ride, matched.get(ride.id)),
    // To parse a text takes moment most of its time.
    day: dayOf(moment.tz(Date.parse(ride.dateTime), zone)),
  }));
  const marked = planned
    .filter((each) => each.type === ActivityType.Cycling && isOnlyMarked(each))
    .map((each) => ({ workoutId: plannedWorkoutId(each), day: addDays(each.date, 0) }));
  return [...recorded, ...marked].toSorted((a, b) => a.day.localeCompare(b.day));
}

/** The day on which the rider began again after the latest break of so many days, or today during one. */
export function returnFromBreak(rider: Rider, length: number): string | undefined {
  const days = [...riddenWorkouts(rider).map(({ day }) => day), todayOf(rider)];
  return days.findLast((day, position) => position > 0 && daysBetween(days[position - 1]!, day) > length);
}

/** Whether the rider is taking a break. New riders are not. */
export function isAway(rider: Rider, ridden = riddenWorkouts(rider)): boolean {
  const last = ridden.at(-1);
  return !!last && last.day < addDays(todayOf(rider), -BREAK_DAYS);
}

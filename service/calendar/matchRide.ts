import { ActivityType, RacePriority } from '@app/core/enumerations';
import { workoutCatalogue } from '../catalogue/workouts';
import type { ServiceRequest } from '../server/Resource';
import type { Owner } from '../store/Store';
import { storeRow, type Unstamped } from '../synchronisation/rows';
import { activeSeconds, activitiesOf, type Activity, isRide } from '../tables/Activity';
import { isDone, plannedActivitiesOf, plannedWorkoutId, type PlannedActivity } from '../tables/PlannedActivity';
import { dayOf, localTime } from './days';
import { occurrencesBetween, type Recurrence, recurrencesOf } from './recurrences';

type Planned = Unstamped<PlannedActivity>;

/**
 * Matches a new ride with what was planned for its day on the member's clock: the same workout, inside or outside, or
 * else the planned ride that is nearest in length. In that case the ride must last at least half as long as planned, so
 * that a warm-up does not complete the day's training. The rider matches races by hand. A matched occurrence leaves its
 * series.
 *
 * A ride that was stored `before` may since have been ridden on. Only what it was too short for can then take it: a
 * rider who has unmatched it must not find it matched again.
 */
export function matchRide(request: ServiceRequest, ride: Activity, before?: Activity): void {
  const stored = plannedActivitiesOf(request).all();
  if (!isRide(ride) || stored.some(({ workoutRecordId }) => workoutRecordId === ride.id)) return;
  const day = dayOf(localTime(request, ride.dateTime));
  const occurrences = occurrencesBetween(request, day, day).filter(
    ({ activity }) => !stored.some(({ id }) => id === activity.id),
  );
  const ofDay = stored.filter(({ date }) => date.startsWith(day.slice(0, 10)));
  const open = [...ofDay, ...occurrences.map(({ activity }) => activity)]
    .filter(isOpen)
    .toSorted((a, b) => Math.abs(a.duration - activeSeconds(ride)) - Math.abs(b.duration - activeSeconds(ride)));
  const isLongEnough = (ridden: Activity, { duration }: Planned) => activeSeconds(ridden) >= duration / 2;
  const match = before
    ? open.find((planned) => isLongEnough(ride, planned) && !isLongEnough(before, planned))
    : (open.find((planned) => isSameWorkout(planned, ride)) ??
      ofDay.find((planned) => isSameWorkout(planned, ride) && isOnlyBegun(request, planned, ride)) ??
      open.find((planned) => isLongEnough(ride, planned)));
  if (!match) return;
  storeRow<Planned>(plannedActivitiesOf(request), { ...match, workoutRecordId: ride.id });
  const left = occurrences.find(({ activity }) => activity === match);
  if (left) storeRow<Unstamped<Recurrence>>(recurrencesOf(request), left.rest);
}

/** A ride belongs to one planned activity only. Takes the ride from all others, and returns those. */
export function unmatchOthers(owner: Owner, { id, workoutRecordId }: Planned): PlannedActivity[] {
  if (!workoutRecordId) return [];
  return plannedActivitiesOf(owner)
    .all()
    .filter((other) => other.id !== id && other.workoutRecordId === workoutRecordId)
    .map((other) => storeRow<Planned>(plannedActivitiesOf(owner), { ...other, workoutRecordId: null }));
}

function isOpen(planned: Planned): boolean {
  return planned.type === ActivityType.Cycling && planned.racePriority === RacePriority.None && !isDone(planned);
}

/**
 * A device matches a ride when it begins. If the device then dies, the rider starts the workout again on another one.
 * The first ride never arrives, or is cut short.
 */
function isOnlyBegun(owner: Owner, { workoutRecordId, duration }: Planned, ride: Activity): boolean {
  const first = workoutRecordId && activitiesOf(owner).get(workoutRecordId);
  if (!first) return workoutRecordId !== null;
  return activeSeconds(first) < Math.min(activeSeconds(ride), duration / 2);
}

function isSameWorkout(planned: Planned, { workoutId }: Activity): boolean {
  const plannedId = plannedWorkoutId(planned);
  if (!workoutId || !plannedId) return false;
  return [workoutId, workoutCatalogue().workouts.get(workoutId)?.outsideEquivalentId].includes(plannedId);
}

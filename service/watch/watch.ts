/*
 * Answers which planned outside workouts a rider's watch should show, and stores where a device
 * wants its notifications. The list is worked out anew on each request from the rider's planned
 * activities and the catalogue, while registrations are kept in a table per member under the
 * device id.
 */
import { OUTSIDE_WORKOUT_TYPE_ID } from '@app/core/training/workoutIds';
import { toModel } from '../calendar/changes';
import { addDays, todayOf } from '../calendar/days';
import { workoutCatalogue } from '../catalogue/workouts';
import { flag, record, text, textId } from '../server/input';
import { type Answer, NO_CONTENT, type Resource, type ServiceRequest } from '../server/Resource';
import { tablePerMember } from '../store/Store';
import { inAskedCase } from '../synchronisation/synchronised';
import { plannedActivitiesOf } from '../tables/PlannedActivity';

const DAYS_AHEAD = 7;

const readRegistration = record({ hub: text(), isDisabled: flag, pushChannel: text(1000) });

/** Where each of a member's devices receives notifications. This service keeps them and sends none. */
export const pushRegistrationsOf = tablePerMember<ReturnType<typeof readRegistration>>('PushRegistration');

/** The outside workouts that belong on the rider's watch: from yesterday to a week ahead. */
function plannedForWatch(request: ServiceRequest): Answer {
  const today = todayOf(request);
  // Both ends count: with 11 June as today, the list covers 10 to 18 June.
  const [first, last] = [addDays(today, -1), addDays(today, DAYS_AHEAD)];
  const { workouts } = workoutCatalogue();
  const planned = plannedActivitiesOf(request)
    .all()
    .filter(({ date }) => date >= first && date <= last)
    .filter(({ workoutId }) => workouts.get(workoutId ?? 0)?.type === OUTSIDE_WORKOUT_TYPE_ID);
  return { body: planned.map((activity) => inAskedCase(request, toModel(activity, request))) };
}

export const watchResources: readonly Resource[] = [
  { path: 'v1/externalworkouts/apple', get: plannedForWatch },
  {
    path: 'v1/notifications/devices/apple/:deviceId',
    // The id and the body are both read before the table is written. Posting again for a device
    // replaces its earlier registration.
    post: (request) => {
      pushRegistrationsOf(request).set(textId(request.parameters.deviceId, 'deviceId'), readRegistration(request.body));
      return NO_CONTENT;
    },
  },
];

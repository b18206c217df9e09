import { OpenType, ProgressionId, RideType } from '@app/core/enumerations';
import { isTestId } from '@app/core/training/workoutIds';
import { ridesOf, toSummary } from '../activities/workoutRecords';
import { calendarAnswer, deletePlannedActivities, NO_ID, savePlannedActivity, toModel } from '../calendar/changes';
import { dayOf, localTime } from '../calendar/days';
import { unmatchOthers } from '../calendar/matchRide';
import { replaceFirstOccurrence } from '../calendar/recurrences';
import { followStages, markOf } from '../calendar/stageRaces';
import { type CatalogueWorkout, workoutCatalogue } from '../catalogue/workouts';
import { rideLevels } from '../levels/levels';
import { customPlansOf, planWithout, raceOffer } from '../plans/CustomPlan';
import { calendarTime, flag, integer, integerText, or, readEditedRow, record, text, textId } from '../server/input';
import { capitaliseKeys, toPascalCase } from '../server/keyCase';
import { type Answer, found, NO_CONTENT, Refusal, type Resource, type ServiceRequest } from '../server/Resource';
import { type Owner, tablePerMember } from '../store/Store';
import type { Row, Unstamped } from '../synchronisation/rows';
import { synchronised } from '../synchronisation/synchronised';
import { deletedActivitiesOf } from '../tables/Activity';
import {
  OPEN_RIDE_NAMES,
  plannedActivitiesOf,
  planWorkout,
  type PlannedActivity,
  readPlannedActivity,
} from '../tables/PlannedActivity';

const readGroupWorkout = record({ groupWorkoutRoomId: text(), scheduledStartUtc: calendarTime });

/** An open ride remembers the workout that it replaced. One that had none becomes an endurance workout of its length. */
function withRideType(activity: PlannedActivity, type: RideType): PlannedActivity {
  const workoutId = activity.workoutId ?? activity.originalWorkoutId;
  if (type === RideType.SoloRide || type === RideType.GroupRide) {
    const openType = type === RideType.SoloRide ? OpenType.SoloRide : OpenType.GroupRide;
    return { ...activity, openType, name: OPEN_RIDE_NAMES[openType], workoutId };
  }
  const { workouts } = workoutCatalogue();
  const gap = ({ duration }: CatalogueWorkout) => Math.abs(duration - activity.duration);
  const withOutsideVersion = workouts.all().filter(({ outsideEquivalentId }) => outsideEquivalentId !== null);
  const inside =
    withOutsideVersion.find(({ outsideEquivalentId }) => outsideEquivalentId === workoutId) ??
    workouts.get(workoutId ?? 0) ??
    withOutsideVersion
      .filter(({ progressionId }) => progressionId === ProgressionId.Endurance)
      .toSorted((a, b) => gap(a) - gap(b))[0]!;
  const workout = type === RideType.VLIndoor ? inside : workouts.get(inside.outsideEquivalentId ?? 0);
  if (!workout) throw new Refusal(409, 'The workout has no outside version');
  return { ...activity, ...planWorkout(workout), openType: OpenType.None };
}

const activityWithId = (request: ServiceRequest, id: unknown) =>
  found(plannedActivitiesOf(request).get(textId(id, 'id')), 'planned activity');

/** A device that replaces a test sends the new workout's id alone, and leaves its name and figures to the service. */
function followWorkout(before: PlannedActivity | undefined, sent: Unstamped<PlannedActivity>) {
  const isTestReplaced = before && isTestId(before.workoutId) && sent.workoutId !== before.workoutId;
  const workout = isTestReplaced && sent.name === before.name && workoutCatalogue().workouts.get(sent.workoutId ?? 0);
  return workout ? { ...sent, ...planWorkout(workout) } : sent;
}

/** A device that has not heard yet of the deletion of a plan sends its workouts as parts of it. */
function withoutDeletedPlan(owner: Owner, sent: Unstamped<PlannedActivity>): Unstamped<PlannedActivity> {
  const { customPlanId, plannedActivityGroupId: group } = sent;
  const plans = customPlansOf(owner);
  if (!customPlanId || plans.get(customPlanId) || !plans.wasDeleted(customPlanId)) return sent;
  return { ...sent, customPlanId: null, plannedActivityGroupId: group && markOf(owner, group) ? group : null };
}

/** Nor may a device have heard of the deletion of a ride. The activity would count as done for good. */
function withoutDeletedRide(owner: Owner, sent: Unstamped<PlannedActivity>): Unstamped<PlannedActivity> {
  const { workoutRecordId: ride } = sent;
  return ride && deletedActivitiesOf(owner).get(ride) ? { ...sent, workoutRecordId: null } : sent;
}

/** Saves the activity that the request holds. Gives what a device is told about it. */
export function saveEdit(request: ServiceRequest) {
  const row = readEditedRow(request, readPlannedActivity, plannedActivitiesOf(request));
  const fields = withoutDeletedRide(request, withoutDeletedPlan(request, row));
  const before = plannedActivitiesOf(request).get(fields.id);
  const sent = followWorkout(before, fields);
  const rideBefore = before?.workoutRecordId ?? null;
  const unmatched = unmatchOthers(request, sent);
  if (!before) replaceFirstOccurrence(request, sent);
  const activity = savePlannedActivity(request, sent);
  const rematched = rideBefore === sent.workoutRecordId ? null : (sent.workoutRecordId ?? rideBefore);
  const ride = (rematched && ridesOf(request).get(rematched)) || null;
  return {
    ...calendarAnswer(request, [activity, ...unmatched], followStages(request, activity.plannedActivityGroupId)),
    ...raceOffer(request, [activity]),
    UpdatedWorkoutRecord: ride && capitaliseKeys(toSummary(ride, request)),
    UpdatedRungmarks: ride && toPascalCase(rideLevels(request, ride)),
  };
}

/**
 * Deleting an activity again is no error: the first answer may have been lost. Nor is deleting one that is missing: after
 * a loss of data, another device could still bring it back. And one that has been made to repeat is the first occurrence
 * of its series.
 */
function remove(request: ServiceRequest): Answer {
  const { query, memberId } = request;
  if (or(integerText, memberId)(query.get('memberid'), 'memberid') !== memberId) {
    throw new Refusal(403, 'The row belongs to another member');
  }
  const id = textId(query.get('id'), 'id');
  const activity = plannedActivitiesOf(request).get(id);
  if (!activity) replaceFirstOccurrence(request, { id });
  deletePlannedActivities(request, [{ id }]);
  const { Annotations } = calendarAnswer(request, [], followStages(request, activity?.plannedActivityGroupId ?? null));
  return { body: { Annotations, CustomPlanId: activity?.customPlanId ?? planWithout(request, id) ?? NO_ID } };
}

export const plannedActivityResources: readonly Resource[] = [
  {
    ...synchronised('v3/plannedactivities', plannedActivitiesOf, { toModel }),
    put: (request) => ({ body: saveEdit(request) }),
    delete: remove,
  },
  {
    path: 'v3/plannedactivities/:id/toggle/:type',
    post: (request) => {
      const { id, type } = request.parameters;
      const changed = withRideType(activityWithId(request, id), integer(0, 3)(integerText(type, 'type'), 'type'));
      const isPreview = or(flag, false)(request.body);
      return {
        body: {
          Activity: capitaliseKeys(toModel(isPreview ? changed : savePlannedActivity(request, changed), request)),
        },
      };
    },
  },
  {
    path: 'v3/plannedactivities/update-group-workout',
    put: (request) => {
      const { groupWorkoutRoomId: room, scheduledStartUtc } = readGroupWorkout(request.body);
      const start = localTime(request, scheduledStartUtc);
      const planned = plannedActivitiesOf(request)
        .all()
        .find(({ groupWorkoutRoomId }) => groupWorkoutRoomId === room);
      savePlannedActivity(request, {
        ...found(planned, 'group workout'),
        date: dayOf(start),
        timeOfDay: start.hours() * 3600 + start.minutes() * 60,
      });
      return NO_CONTENT;
    },
  },
  synchronised('v2/externalworkoutsyncrecords', tablePerMember<Row>('ExternalWorkoutSyncRecord')),
];

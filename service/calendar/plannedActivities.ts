/*
 * Serves the planned activities of a member: saving, deleting, switching between inside, outside
 * and open rides, and moving a group workout. Changes made by these handlers go through `save`,
 * which also updates the levels when a recorded ride is involved; deletion does that itself. Rows
 * hold durations and times of day in seconds, and `toModel` turns them into time spans for the
 * answers.
 */
import { OpenType, ProgressionId, StressEstimateType } from '@app/core/enumerations';
import moment from 'moment-timezone';
import { type CatalogueWorkout, workoutCatalogue } from '../catalogue/workouts';
import { updateLevels } from '../levels/updateLevels';
import { calendarTime, flag, integer, integerText, or, readOwnRow, record, text, textId } from '../server/input';
import { capitaliseKeys } from '../server/keyCase';
import { found, NO_CONTENT, Refusal, type Resource, type ServiceRequest } from '../server/Resource';
import { memberTable, type Owner } from '../store/Store';
import { type Row, storeRow, toOptionalTimeSpan, toTimeSpan, type Unstamped } from '../synchronisation/rows';
import { synchronised } from '../synchronisation/synchronised';
import { plannedActivitiesOf, type PlannedActivity, readPlannedActivity } from './PlannedActivity';

/**
 * The numbers are part of the interface: the toggle path carries them as `:type`.
 */
enum RideType {
  Indoor = 0,
  Outdoor = 1,
  SoloRide = 2,
  GroupRide = 3,
}

const NO_ID = '00000000-0000-0000-0000-000000000000';
const NO_ANNOTATION_CHANGES = { AddedOrModified: [], Deleted: [] };

const readGroupWorkout = record({ groupWorkoutRoomId: text(), scheduledStartUtc: calendarTime });

function toModel(activity: PlannedActivity, { memberId }: Owner) {
  return {
    ...activity,
    memberId,
    creatorId: memberId,
    duration: toTimeSpan(activity.duration),
    actualDuration: toOptionalTimeSpan(activity.actualDuration),
    timeOfDay: toOptionalTimeSpan(activity.timeOfDay),
  };
}

function save(owner: Owner, activity: Unstamped<PlannedActivity>): PlannedActivity {
  // Must be read before the row is stored, which replaces it. Levels then follow in both
  // directions, when a ride is paired and when it is released.
  const wasPaired = plannedActivitiesOf(owner).get(activity.id)?.workoutRecordId;
  const stored = storeRow(plannedActivitiesOf(owner), activity);
  // An outside ride counts as the workout with which it is paired.
  if (wasPaired || stored.workoutRecordId) updateLevels(owner);
  return stored;
}

/** The fields of a planned activity that its workout decides. */
export function planWorkout({ id, name, duration, tss }: CatalogueWorkout) {
  return { workoutId: id, name, duration, stressEstimateType: StressEstimateType.Tss, stressEstimateValue: tss };
}

/** An open ride remembers the workout that it replaced. One that had none becomes an endurance workout of its length. */
function withRideType(activity: PlannedActivity, type: RideType): PlannedActivity {
  // An open ride has no `workoutId`, so the remembered one is used. Switching from a solo to a
  // group ride therefore keeps the workout for a later return.
  const workoutId = activity.workoutId ?? activity.originalWorkoutId;
  if (type === RideType.SoloRide || type === RideType.GroupRide) {
    const [openType, name] =
      type === RideType.SoloRide ? [OpenType.SoloRide, 'Solo Ride'] : [OpenType.GroupRide, 'Group Ride'];
    return { ...activity, openType, name, workoutId: null, originalWorkoutId: workoutId };
  }
  const { workouts } = workoutCatalogue();
  // The distance in length from the activity, in seconds. For a ride of 3600, a workout of 3300
  // (gap 300) comes before one of 4500 (gap 900).
  const gap = ({ duration }: CatalogueWorkout) => Math.abs(duration - activity.duration);
  const withOutsideVersion = workouts.all().filter(({ outsideEquivalentId }) => outsideEquivalentId !== null);
  // Finds the inside workout in three steps. The search by outside version comes first because
  // outside versions are in the catalogue too, and a lookup by id would take one for the inside
  // workout. If workout 10 has outside version 20, both 10 and 20 lead to 10. Only when neither
  // search finds anything does the nearest endurance workout that has an outside version stand in.
  const inside =
    withOutsideVersion.find(({ outsideEquivalentId }) => outsideEquivalentId === workoutId) ??
    workouts.get(workoutId ?? 0) ??
    withOutsideVersion
      .filter(({ progressionId }) => progressionId === ProgressionId.Endurance)
      .toSorted((a, b) => gap(a) - gap(b))[0]!;
  const workout = type === RideType.Indoor ? inside : workouts.get(inside.outsideEquivalentId ?? 0);
  // Reached when a workout was found by its own id but has no outside version. Nothing has been
  // saved by then.
  if (!workout) throw new Refusal(409, 'The workout has no outside version');
  return { ...activity, ...planWorkout(workout), openType: OpenType.None };
}

const activityWithId = (request: ServiceRequest, id: unknown) =>
  found(plannedActivitiesOf(request).get(textId(id, 'id')), 'planned activity');

export const plannedActivityResources: readonly Resource[] = [
  {
    ...synchronised('v3/plannedactivities', plannedActivitiesOf, { toModel }),
    // Stands after the spread, so it takes the place of any `put` that `synchronised` brings.
    put: (request) => {
      const activity = save(request, readOwnRow(request, readPlannedActivity));
      const Activities = [capitaliseKeys(toModel(activity, request))];
      return {
        body: { Activities, Annotations: NO_ANNOTATION_CHANGES, CanAddToCustomPlan: false, CustomPlanId: null },
      };
    },
    delete: (request) => {
      const { query, memberId } = request;
      // The parameter may be left out, and then means the member who asks. A different id is
      // refused before any row is looked up.
      if (or(integerText, memberId)(query.get('memberid'), 'memberid') !== memberId) {
        throw new Refusal(403, 'The row belongs to another member');
      }
      // The fields are taken out before the row goes, as the levels and the answer depend on them.
      const { id, workoutRecordId, customPlanId } = activityWithId(request, query.get('id'));
      plannedActivitiesOf(request).delete(id);
      // Comes after the deletion, so that the levels are worked out without this pairing.
      if (workoutRecordId) updateLevels(request);
      return { body: { Annotations: NO_ANNOTATION_CHANGES, CustomPlanId: customPlanId ?? NO_ID } };
    },
  },
  {
    path: 'v3/plannedactivities/:id/toggle/:type',
    post: (request) => {
      const { id, type } = request.parameters;
      const changed = withRideType(activityWithId(request, id), integer(0, 3)(integerText(type, 'type'), 'type'));
      // A preview answers with the changed activity but stores nothing and leaves the levels
      // alone. This works because `withRideType` returns a new object.
      const isPreview = or(flag, false)(request.body);
      return { body: { Activity: capitaliseKeys(toModel(isPreview ? changed : save(request, changed), request)) } };
    },
  },
  {
    path: 'v3/plannedactivities/update-group-workout',
    put: (request) => {
      const { groupWorkoutRoomId: room, scheduledStartUtc } = readGroupWorkout(request.body);
      // The start is an instant, while the calendar needs the member's local day and time. At
      // 23:30 UTC in a zone one hour ahead, the activity moves to the next day with a `timeOfDay`
      // of 0 * 3600 + 30 * 60 = 1800. Members without a zone get UTC.
      const start = moment.tz(
        scheduledStartUtc,
        request.accounts.members.get(request.memberId)!.TzdbIdentifier || 'UTC',
      );
      const planned = plannedActivitiesOf(request)
        .all()
        .find(({ groupWorkoutRoomId }) => groupWorkoutRoomId === room);
      save(request, {
        ...found(planned, 'group workout'),
        date: start.format('YYYY-MM-DD[T00:00:00.000Z]'),
        timeOfDay: start.hours() * 3600 + start.minutes() * 60,
      });
      return NO_CONTENT;
    },
  },
  synchronised('v1/customplanphases', memberTable<Row>('CustomPlanPhase')),
  synchronised('v2/externalworkoutsyncrecords', memberTable<Row>('ExternalWorkoutSyncRecord')),
];

import { ActivityType } from '@app/core/enumerations';
import type { SentWorkoutRecord } from '@app/data/tables/activityTables';
import { matchRide } from '../calendar/matchRide';
import {
  changesOf,
  instant,
  integer,
  integerText,
  list,
  or,
  orNull,
  type Read,
  type ReadersOf,
  readOwnRow,
  record,
  text,
  textId,
} from '../server/input';
import { capitaliseKeys, toCamelCase, toPascalCase } from '../server/keyCase';
import { type Answer, found, NO_CONTENT, Refusal, type Resource, type ServiceRequest } from '../server/Resource';
import type { Owner } from '../store/Store';
import { classifyRide } from '../surveys/classifyRide';
import { type Rows, toTimeSpan } from '../synchronisation/rows';
import { inAskedCase, synchronised } from '../synchronisation/synchronised';
import {
  activitiesOf,
  type Activity,
  ACTIVITY_FIELDS,
  deletedActivitiesOf,
  EDITABLE_FIELDS,
  isRide,
  withEdits,
} from '../tables/Activity';
import { arrivalsOf } from '../tables/arrivals';
import {
  deletedExtentsOf,
  extentOf,
  isOlder,
  isRiddenOn,
  readPrepared,
  readRecording,
  recordingsOf,
  storeRecording,
  toWorkoutRecordData,
} from '../tables/Recording';
import { deleteActivity, saveActivity } from './saveActivity';

enum Status {
  Settled = 0,
  Deleted = 2,
}

/** An hour's ride is half a megabyte of JSON, and a device's screen stands still while it parses a batch. */
export const RIDES_PER_BATCH = 8;

const RIDE_FIELDS = {
  ...ACTIVITY_FIELDS,
  activityType: or(integer(), ActivityType.Cycling),
} satisfies ReadersOf<SentWorkoutRecord>;
const readWhole = record(RIDE_FIELDS);
const readSent = changesOf(RIDE_FIELDS);
const readEdits = changesOf({ ...EDITABLE_FIELDS, outsideWorkoutName: orNull(text()) });
const readKind = record({ id: textId, package: orNull(record({})) });

/** An older version of the application knows fewer columns. Those that it doesn't send stay as they are stored. */
export const rideReader = (owner: Owner) => (body: unknown) => {
  const ride = readWhole(body);
  return { ...ride, ...activitiesOf(owner).get(ride.id), ...readSent(body) };
};

export function ridesOf(owner: Owner): Rows<Activity> {
  const activities = activitiesOf(owner);
  return {
    all: () => activities.all().filter(isRide),
    get: (id) => {
      const activity = activities.get(id);
      return activity && isRide(activity) ? activity : undefined;
    },
  };
}

/** A ride without its seconds. */
export function toSummary({ type, duration, outsideInfo, ...ride }: Activity, request: ServiceRequest) {
  return {
    ...ride,
    memberId: request.memberId,
    activityType: type,
    duration: toTimeSpan(duration),
    outsideInfo: request.wantsCamelCase ? outsideInfo : toPascalCase(outsideInfo),
  };
}

function toCamelCaseModel(ride: Activity, request: ServiceRequest) {
  const recording = recordingsOf(request).get(ride.id)!;
  const data = toCamelCase(toWorkoutRecordData(recording));
  return { ...toSummary(ride, request), data, intervals: recording.intervals };
}

/** What is prepared of each ride joins its summary as text: `{…}` and `{…}` become `{…,…}`. */
function toBody(rides: readonly Activity[], request: ServiceRequest): unknown {
  if (request.wantsCamelCase) return rides.map((ride) => toCamelCaseModel(ride, request));
  const models = rides.flatMap((ride, position) => {
    const summary = JSON.stringify(capitaliseKeys(toSummary(ride, request)));
    return [Buffer.from(`${position ? ',' : ''}${summary.slice(0, -1)},`), readPrepared(request, ride.id).subarray(1)];
  });
  return Buffer.concat([Buffer.from('['), ...models, Buffer.from(']')]);
}

/** The sender has the seconds already. */
const answerWith = (request: ServiceRequest, ride: Activity): Answer => ({
  body: inAskedCase(request, toSummary(ride, request)),
});

/** A device sends the whole ride, at its end and again after every edit. */
function upload(request: ServiceRequest): Answer {
  const sent = readOwnRow(request, rideReader(request));
  const recording = readRecording(request.body);
  const stored = activitiesOf(request).get(sent.id);
  if (stored?.outsideInfo) throw new Refusal(409, 'An activity from another service cannot be replaced');
  const ride = toActivity(request, sent, stored);

  if (deletedActivitiesOf(request).get(ride.id)) {
    const deleted = deletedExtentsOf(request).get(ride.id);
    // The rider has deleted it on another device. The sender learns of that from the next list of rides.
    if (!deleted || !isRiddenOn(extentOf(ride, recording), deleted)) return answerWith(request, ride);
    // Meanwhile it was resumed on this one, and what was ridden since has not been deleted by anybody.
    deletedActivitiesOf(request).delete(ride.id);
  }

  const storedRecording = recordingsOf(request).get(ride.id);
  if (storedRecording?.seconds.length && recording.seconds.length === 0) {
    throw new Refusal(409, 'A ride without seconds cannot replace one that has them');
  }
  if (stored && storedRecording && isOlder(recording, storedRecording)) {
    // With the earlier stamp, the sender will pull the seconds that it lacks.
    return answerWith(request, { ...saveEdits(request, ride.id), updated: stored.updated });
  }
  if (!stored) arrivalsOf(request).set(ride.id, new Date().toISOString());
  storeRecording(request, ride.id, recording);
  classifyRide(request, ride.id, recording, { workoutId: ride.workoutId, ftp: ride.originalFtp });
  matchRide(request, ride, stored);
  // A device sends the stress that its ride file holds, which knows nothing of the rider's edits.
  const isSameEffort = stored?.duration === ride.duration && stored.normalizedPower === ride.normalizedPower;
  const asRidden = { ...ride, ftp: ride.originalFtp, stressEstimateValue: null };
  const saved = saveActivity(request, withEdits(isSameEffort ? stored : asRidden, ride));
  // With an earlier stamp, the sender will pull the time at which the ride is listed.
  return answerWith(request, ride.dateTime === sent.dateTime ? saved : { ...saved, updated: saved.dateTime });
}

function toActivity(
  request: ServiceRequest,
  { activityType, ...sent }: Read<typeof RIDE_FIELDS>,
  stored: Activity | undefined,
): Activity {
  const member = request.accounts.members.get(request.memberId)!;
  const isFromFuture = Date.parse(sent.dateTime) > Date.now();
  return {
    ...sent,
    dateTime: isFromFuture ? (stored?.dateTime ?? startOfRideUntilNow(sent)) : sent.dateTime,
    // Devices divide by it, and store no seconds for a ride without it.
    originalFtp: [sent.originalFtp, sent.ftp, member.Ftp].find((ftp) => ftp > 0) ?? 1,
    // Only the device that recorded the ride knows it, and an edit from another must not erase it.
    motivation: sent.motivation ?? stored?.motivation ?? null,
    type: activityType,
    outsideInfo: null,
    weight: stored?.weight ?? member.WeightKg,
    updated: new Date().toISOString(),
  };
}

/** The clock of the device was ahead, and nobody knows by how much: the ride counts as one that has just ended. */
const startOfRideUntilNow = ({ duration }: Pick<Activity, 'duration'>) =>
  new Date(Date.now() - Math.max(duration, 1) * 1000).toISOString();

function saveEdits(request: ServiceRequest, id: string): Activity {
  const { outsideWorkoutName: workoutName, ...edits } = readOwnRow(request, readEdits);
  const ride = found(ridesOf(request).get(id), 'ride');
  const outsideInfo =
    ride.outsideInfo && workoutName !== undefined ? { ...ride.outsideInfo, workoutName } : ride.outsideInfo;
  return saveActivity(request, withEdits(ride, { ...edits, outsideInfo }));
}

/** A device may have an old copy of a ride that was ridden on elsewhere. It gets the whole ride, which then stays. */
function deleteKnown(request: ServiceRequest): Answer {
  const { query } = request;
  const id = textId(query.get('id'), 'id');
  const known = {
    duration: or(integerText, Infinity)(query.get('seconds'), 'seconds'),
    end: orNull(instant)(query.get('end'), 'end'),
  };
  const stored = ridesOf(request).get(id);
  if (!stored || !isRiddenOn(extentOf(stored, recordingsOf(request).get(id)), known)) deleteActivity(request, id);
  return NO_CONTENT;
}

function findByWorkouts(request: ServiceRequest, ids: string): Answer {
  const wanted = new Set<number | null>(list(integerText, 1000)(ids.split(','), 'workoutIds'));
  const rides = ridesOf(request)
    .all()
    .filter(({ workoutId }) => wanted.has(workoutId));
  return { body: toBody(rides, request) };
}

const records = synchronised('v4/workoutrecords', ridesOf, { toBody, batchSize: RIDES_PER_BATCH });

export const workoutRecordResources: readonly Resource[] = [
  {
    ...records,
    takesFiles: true,
    get: (request) => {
      const workoutIds = request.query.get('workoutIds');
      return workoutIds === null ? records.get(request) : findByWorkouts(request, workoutIds);
    },
    put: upload,
    post: (request) => {
      const sent = readKind(request.body);
      return sent.package ? upload(request) : answerWith(request, saveEdits(request, sent.id));
    },
    delete: deleteKnown,
  },
  {
    // A ride is never still being processed: all is done before its upload is answered.
    path: 'v4/workoutrecords/:id/status',
    get: (request) => {
      const id = request.parameters.id!;
      if (deletedActivitiesOf(request).get(id)) return { body: { status: Status.Deleted } };
      found(ridesOf(request).get(id), 'ride');
      return { body: { status: Status.Settled } };
    },
  },
  {
    path: 'v1/career/has-internal-activity',
    get: (request) => ({
      body: {
        any: ridesOf(request)
          .all()
          .some(({ outsideInfo }) => !outsideInfo),
      },
    }),
  },
];

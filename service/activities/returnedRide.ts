/*
 * Takes one body apart into ride fields, fields of an outside ride and a recording, and stores the
 * recording and the activity row by separate decisions. A copy can therefore win with its seconds
 * and lose with its fields, or the other way round. A deletion beats both.
 */
import { flag, integer, number, or, orNull, type Read, record, stamp, text } from '../server/input';
import type { ServiceRequest } from '../server/Resource';
import { classifyRide } from '../surveys/classifyRide';
import { activitiesOf, deletedActivitiesOf, figure } from '../tables/Activity';
import { isOlder, readRecording, recordingsOf, storeRecording } from '../tables/Recording';
import { rideReader } from './workoutRecords';

const OUTSIDE_FIELDS = {
  isOutside: or(flag, false),
  outsideWorkoutName: orNull(text()),
  outsideSource: or(integer(), 0),
  outsideElevationGain: or(figure, 0),
  outsideSpeedAvg: or(figure, 0),
  outsideSpeedMax: or(figure, 0),
};

const readReturned = record({ updated: stamp, weight: orNull(number(0, 1000)), ...OUTSIDE_FIELDS });

const toOutsideInfo = (ride: Read<typeof OUTSIDE_FIELDS>) =>
  ride.isOutside
    ? {
        workoutName: ride.outsideWorkoutName,
        source: ride.outsideSource,
        elevationGain: ride.outsideElevationGain,
        averageSpeed: ride.outsideSpeedAvg,
        maxSpeed: ride.outsideSpeedMax,
      }
    : null;

/**
 * Keeps a ride that a device brings back, with the stamp that it had. Of several copies the fields come from the one
 * that changed last, and the seconds from the longest. Its match comes with the planned activity.
 */
export function takeRideBack(request: ServiceRequest, body: unknown): void {
  const { activityType, ...fields } = rideReader(request)(body);
  const { updated, weight, ...outside } = readReturned(body);
  const recording = readRecording(body);
  const { id } = fields;
  if (deletedActivitiesOf(request).get(id)) return;

  const storedRecording = recordingsOf(request).get(id);
  // With 3600 stored seconds, a copy without seconds never replaces them, whatever isOlder says of
  // it. Without a stored recording, even an empty one is stored.
  const isFuller = !storedRecording?.seconds.length || !isOlder(recording, storedRecording);
  if (!storedRecording || (isFuller && recording.seconds.length > 0)) {
    storeRecording(request, id, recording);
    if (!outside.isOutside) {
      classifyRide(request, id, recording, { workoutId: fields.workoutId, ftp: fields.originalFtp });
    }
  }
  const stored = activitiesOf(request).get(id);
  // An equal stamp also keeps the stored row, so the same copy sent twice is written once.
  if (stored && stored.updated >= updated) return;
  const member = request.accounts.members.get(request.memberId)!;
  // The row is set directly, because it must keep the device's stamp, whereas saveActivity takes a
  // row without one. With originalFtp 0, ftp 0 and a member's Ftp of 250, originalFtp becomes 250.
  activitiesOf(request).set(id, {
    ...fields,
    originalFtp: [fields.originalFtp, fields.ftp, member.Ftp].find((ftp) => ftp > 0) ?? 1,
    type: activityType,
    outsideInfo: toOutsideInfo(outside),
    weight: weight ?? member.WeightKg,
    updated,
  });
}

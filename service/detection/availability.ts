import { WorkoutRecordMlClassificationType as Outcome } from '@app/core/enumerations';
import { mapify } from '@app/core/tools/collections';
import {
  type CannotUseDetails,
  CannotUseKestrelReason as Reason,
  MINIMUM_AGE,
  WEIGHT_RANGE_KG,
} from '@app/core/training/ftpDetection';
import moment from 'moment';
import { addDays, localTime, type Rider } from '../calendar/days';
import { LONG_BREAK_DAYS, returnFromBreak } from '../calendar/riddenWorkouts';
import { DAY } from '../server/input';
import type { ServiceRequest } from '../server/Resource';
import { settingsOf } from '../settings/settings';
import type { Owner } from '../store/Store';
import { activitiesOf, type Activity, isRide } from '../tables/Activity';
import { ftpHistory } from '../tables/measurements';
import { type Classification, classificationsOf } from '../tables/Survey';

export const REQUIRED_WORKOUTS = 10;
const DAYS_BETWEEN_DETECTIONS = 28;

/** The setting that holds the time of the member's last answer. */
export const LAST_ANSWER = 'FtpDetectionViewed';

export function lastAnswer(request: ServiceRequest): string | undefined {
  const time = settingsOf(request).get(LAST_ANSWER)?.value;
  return typeof time === 'string' && !Number.isNaN(Date.parse(time)) ? time : undefined;
}

export const memberOf = ({ accounts, memberId }: ServiceRequest) => accounts.members.get(memberId)!;

export function recentRides(owner: Owner, weeks: number): Activity[] {
  const since = Date.now() - weeks * 7 * DAY;
  return activitiesOf(owner)
    .all()
    .filter((activity) => isRide(activity) && Date.parse(activity.dateTime) >= since);
}

const isFinished = (verdict: Classification | undefined) =>
  !verdict?.isCutShort && verdict?.type !== Outcome.NotStarted;

/** Counts the indoor workouts since the latest long break that were ridden to their end, however they went. */
export function countCompletedWorkouts(rider: Rider): number {
  const verdicts = classificationsOf(rider).all();
  const verdictOn = mapify(verdicts, ({ id }) => id);
  const back = returnFromBreak(rider, LONG_BREAK_DAYS);
  // East of Greenwich, a day begins before it does there.
  const start = back ? addDays(back, -1) : '';
  const arrived = activitiesOf(rider)
    .all()
    .filter((activity) => isRide(activity) && activity.dateTime >= start)
    .filter(({ id, workoutId, outsideInfo }) => workoutId && !outsideInfo && isFinished(verdictOn.get(id)));
  // A ride is classified in its cool-down, and on a slow line it arrives much later.
  const underWay = verdicts.filter(
    (verdict) => isFinished(verdict) && isOfToday(verdict) && !activitiesOf(rider).get(verdict.id),
  );
  return arrived.length + underWay.length;
}

const isOfToday = ({ updated }: Classification) => Date.now() - Date.parse(updated) < DAY;

export const tooFewWorkouts = (currentCount: number): CannotUseDetails => ({
  reason: Reason.InsufficientData,
  additionalData: { currentCount, requiredCount: REQUIRED_WORKOUTS },
});

/** Why no FTP can be detected now, or null. The first reason that applies is told. */
export function findRefusal(
  request: ServiceRequest,
  currentCount = countCompletedWorkouts(request),
): CannotUseDetails | null {
  const { DateOfBirth, WeightKg } = memberOf(request);
  if (!DateOfBirth || moment.utc().diff(DateOfBirth, 'years') < MINIMUM_AGE)
    return { reason: Reason.InvalidDateOfBirth };
  if (WeightKg < WEIGHT_RANGE_KG.min || WeightKg > WEIGHT_RANGE_KG.max) return { reason: Reason.InvalidWeight };
  if (currentCount < REQUIRED_WORKOUTS) return tooFewWorkouts(currentCount);
  const waits = runningWaits(request, DAYS_BETWEEN_DETECTIONS);
  if (!waits[0]) return null;
  // The countdown must not end while the other wait still runs.
  const nextKestrelAvailability = moment.max(waits.map(({ end }) => end)).toISOString();
  return { reason: waits[0].reason, additionalData: { nextKestrelAvailability } };
}

/** The waits of so many days after the last FTP change and the last answer. Each ends at the start of the member's day. */
export function runningWaits(request: ServiceRequest, days: number) {
  return [
    { reason: Reason.FtpChangedTooRecently, start: ftpHistory(request).at(-1)?.since },
    { reason: Reason.FtpDetectionViewedTooRecently, start: lastAnswer(request) },
  ].flatMap(({ reason, start }) => {
    if (!start) return [];
    const end = localTime(request, start).add(days, 'days').startOf('day');
    return end.isAfter() ? { reason, end } : [];
  });
}

/*
 * Serves the requests around FTP detection: what FTP the rides show now, what a single workout
 * shows, how the rider answered, and whether plans rely on detection or on tests. Request bodies
 * pass through a reader before their values are used. An accepted answer yields only proposals for
 * replacing tests, while the switch goes through the current plans and returns the activities it
 * saved.
 */
import { CannotUseKestrelReason, type DetectionCheck, isBiometricsRefusal } from '@app/core/training/ftpDetection';
import { toModel } from '../calendar/changes';
import { isAway } from '../calendar/riddenWorkouts';
import { flag, integer, list, number, orNull, record, textId } from '../server/input';
import { toPascalCase } from '../server/keyCase';
import type { Resource, ServiceRequest } from '../server/Resource';
import { type Setting, settingsOf } from '../settings/settings';
import { storeRow, type Unstamped } from '../synchronisation/rows';
import { detectAfterWorkout } from './afterWorkout';
import {
  countCompletedWorkouts,
  findRefusal,
  LAST_ANSWER,
  memberOf,
  recentRides,
  REQUIRED_WORKOUTS,
  tooFewWorkouts,
} from './availability';
import { correctGuess } from './correctGuess';
import { estimateFtp, toDetection, WEEKS } from './estimate';
import { proposeReplacements, switchDetection } from './plannedTests';

const readAnswer = record({ accepted: flag, activityId: orNull(textId) });
const readSwitch = record({ enabled: flag });
const readWorkout = record({
  workoutId: orNull(integer()),
  projectedRungmarks: list(record({ id: integer(), value: number(0, 20) }), 20),
  workoutOutcomeModel: record({ classificationType: integer(), isCutShort: flag, surveyResponse: integer() }),
});

function check(request: ServiceRequest): DetectionCheck {
  const currentCount = countCompletedWorkouts(request);
  const hasSufficientRides = currentCount >= REQUIRED_WORKOUTS;
  const details = findRefusal(request, currentCount);
  // A corrected guess overrides any refusal except one about biometrics, for which no correction
  // is tried.
  const corrected = isBiometricsRefusal(details) ? null : correctGuess(request);
  if (details && !corrected) return { hasSufficientRides, details };
  const ftp = corrected ?? estimateFtp(request);
  // The estimate is 0 for a rider with neither an FTP nor rides that show one.
  if (ftp <= 0) return { hasSufficientRides, details: { reason: CannotUseKestrelReason.Error } };
  // What was ridden before a break cannot show that the rider is still as strong, so the next workout is waited for.
  const hasStopped = isAway(request) || recentRides(request, WEEKS).length === 0;
  // Only a lower estimate gets past a break. With an FTP of 250, an estimate of 250 or 260 is held
  // back, but 243 is still offered. The reported count is capped one short of the requirement, so
  // that it asks for one more workout even if enough were done.
  if (hasStopped && ftp >= memberOf(request).Ftp)
    return { hasSufficientRides, details: tooFewWorkouts(Math.min(currentCount, REQUIRED_WORKOUTS - 1)) };
  return { hasSufficientRides, detection: toDetection(request, ftp) };
}

/** The device saves an accepted FTP with the member, like any other. */
export const detectionResources: readonly Resource[] = [
  { path: 'v1/kestrel/detection', get: (request) => ({ body: check(request) }) },
  {
    path: 'v1/kestrel/post-workout-detection',
    post: (request) => {
      const { workoutOutcomeModel, ...workout } = readWorkout(request.body);
      return { body: detectAfterWorkout(request, { ...workout, ...workoutOutcomeModel }) };
    },
  },
  {
    path: 'v1/kestrel/answer',
    post: (request) => {
      const { accepted, activityId } = readAnswer(request.body);
      // The time is stored for a rejection too, and before any proposals are worked out.
      storeRow<Unstamped<Setting>>(settingsOf(request), { id: LAST_ANSWER, value: new Date().toISOString() });
      return { body: accepted ? proposeReplacements(request, activityId) : { further: [] } };
    },
  },
  {
    path: 'v1/kestrel/automatic',
    put: (request) => {
      const { saved } = switchDetection(request, readSwitch(request.body).enabled);
      const body = {
        activities: { addedOrModified: saved.map((activity) => toModel(activity, request)), deleted: [] },
        annotations: { addedOrModified: [], deleted: [] },
      };
      // The keys are built in camel case and converted for every client that did not ask for that.
      return { body: request.wantsCamelCase ? body : toPascalCase(body) };
    },
  },
];

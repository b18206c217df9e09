import { AnnotationTypes, SurveyOptionKind } from '@app/core/enumerations';
import {
  CannotUseKestrelReason,
  isBiometricsRefusal,
  PostWorkoutFtpDetectionAvailableReason as Available,
  PostWorkoutFtpDetectionUnavailableReason as Unavailable,
  type PostWorkoutDetectionCheck,
  type PostWorkoutOutcome,
} from '@app/core/training/ftpDetection';
import { annotationsOf } from '../calendar/annotations';
import { activitiesInGroup } from '../calendar/changes';
import { todayOf } from '../calendar/days';
import { workoutCatalogue } from '../catalogue/workouts';
import { FAILURES } from '../levels/Ledger';
import { levelsOf, progressionsOf } from '../levels/updateLevels';
import type { ServiceRequest } from '../server/Resource';
import { settingsOf } from '../settings/settings';
import { findRefusal, memberOf, recentRides, runningWaits } from './availability';
import { estimateFtp, toDetection } from './estimate';

const MAXED_LEVEL = 9.5;
/** Up to this level there are hardly any easier workouts, so a failure speaks against the FTP. */
const LOW_LEVEL = 2;
const STEP = 0.02;
/** For so long after an FTP change or an answer, nothing brings a detection forward. */
const SETTLING_DAYS = 7;
const PHASE_STARTS = [AnnotationTypes.CustomPlanBlock, AnnotationTypes.PlanStart];

/** Whether the rider is offered a new FTP after a workout. The first rule that matches decides. */
export function detectAfterWorkout(request: ServiceRequest, outcome: PostWorkoutOutcome): PostWorkoutDetectionCheck {
  if (settingsOf(request).get('autoKestrelDetection')?.value === false) return none(Unavailable.Unspecified);
  if (outcome.isCutShort) return none(Unavailable.WorkoutWasCutShort);

  const details = findRefusal(request);
  const refused = { ...none(Unavailable.CannotUseKestrel), details };
  if (isBiometricsRefusal(details) || details?.reason === CannotUseKestrelReason.InsufficientData) return refused;

  const offer = (reason: Available, ftp = estimateFtp(request)) => ({
    detection: { reason, detection: toDetection(request, ftp, outcome.projectedRungmarks) },
  });
  const stepped = (step: number) => Math.round(memberOf(request).Ftp * (1 + step));
  const hasSettled = runningWaits(request, SETTLING_DAYS).length === 0;

  if (FAILURES.includes(outcome.classificationType)) {
    const levels = levelsAround(request, outcome.workoutId);
    if (levels.workout > levels.rider) return none(Unavailable.HardWorkoutFailed);
    if (levels.rider > LOW_LEVEL) return none(Unavailable.AchievableWorkoutFailedButLevelsAbove2);
    const wasTooIntense = outcome.surveyResponse === SurveyOptionKind.Intensity;
    return wasTooIntense && hasSettled
      ? offer(Available.UnexpectedWorkoutFailure, stepped(-STEP))
      : none(Unavailable.Unspecified);
  }

  const isMaxed = hasSettled && outcome.projectedRungmarks.some(({ value }) => value >= MAXED_LEVEL);
  if (isInSpecialtyPhase(request)) {
    if (isMaxed) return offer(Available.SpecialtyPhaseMaxedOutRungmarks, stepped(STEP));
    return details ? none(Unavailable.InSpecialtyPhase) : offer(Available.SpecialtyPhaseItWasTime);
  }
  if (!details) return offer(Available.ItWasTime);
  return isMaxed ? offer(Available.MaxedOutRungmarks) : refused;
}

const none = (detectionUnavailableReason: Unavailable) => ({ detectionUnavailableReason });

/** The workout's level, and the rider's in its zone before the ride: the rider's answer may have lowered it since. */
function levelsAround(request: ServiceRequest, workoutId: number | null) {
  const workout = workoutCatalogue().workouts.get(workoutId ?? 0);
  const ride = recentRides(request, 1).findLast((each) => each.workoutId === workoutId);
  const before = ride && progressionsOf(request).get(ride.id)?.levelBeforeActivity;
  return {
    workout: workout?.rungmark ?? 0,
    rider: before ?? levelsOf(request).get(workout?.progressionId ?? 0)?.rungmark ?? 1,
  };
}

/** The phase that began last has "Specialty" in its name, and its plan has not ended. */
function isInSpecialtyPhase(request: ServiceRequest): boolean {
  const today = todayOf(request);
  const phase = annotationsOf(request)
    .all()
    .filter(({ typeId, date }) => PHASE_STARTS.includes(typeId) && date <= today)
    .toSorted((a, b) => a.date.localeCompare(b.date))
    .at(-1);
  if (!phase?.plannedActivityGroupId || !/specialty/i.test(phase.title)) return false;
  return activitiesInGroup(request, phase.plannedActivityGroupId).some(({ date }) => date >= today);
}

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
import { hasPassed, isAboveRider, LEVEL_FOR_ALL } from '../levels/Ledger';
import { levelsOf, progressionsOf } from '../levels/updateLevels';
import type { ServiceRequest } from '../server/Resource';
import { settingsOf } from '../settings/settings';
import { isFtpGuess } from '../tables/measurements';
import { plannedActivitiesOf } from '../tables/PlannedActivity';
import { findRefusal, memberOf, recentRides, runningWaits } from './availability';
import { correctGuess } from './correctGuess';
import { estimateFtp, isWithinReach, showsLowerFtp, toDetection } from './estimate';

const MAXED_LEVEL = 9.5;
const STEP = 0.02;
/** For this many days after an FTP change or an answer, no ride brings the next detection forward. */
const SETTLING_DAYS = 7;
const PHASE_STARTS = [AnnotationTypes.CustomPlanBlock, AnnotationTypes.PlanStart];

/** Whether the rider is offered a new FTP after a workout. The first rule that matches decides. */
export function detectAfterWorkout(request: ServiceRequest, ridden: PostWorkoutOutcome): PostWorkoutDetectionCheck {
  if (settingsOf(request).get('autoKestrelDetection')?.value === false) return none(Unavailable.Unspecified);
  const workout = workoutCatalogue().workouts.get(ridden.workoutId ?? 0);
  const { progressionId: zone, rungmark: level = 0, type = 0 } = workout ?? {};
  const result = { outcome: ridden.classificationType, answer: ridden.surveyResponse };
  if (ridden.isCutShort && result.answer !== SurveyOptionKind.Intensity) return none(Unavailable.WorkoutWasCutShort);

  const details = findRefusal(request);
  const refused = { ...none(Unavailable.CannotUseKestrel), details };
  if (isBiometricsRefusal(details)) return refused;

  const offer = (reason: Available, ftp: number) => ({
    detection: { reason, detection: toDetection(request, ftp, ridden.projectedRungmarks) },
  });
  const isGuess = isFtpGuess(request);
  const latest = zone && level ? { ...result, workoutId: ridden.workoutId, workout: { zone, level, type } } : null;
  const corrected = latest && correctGuess(request, latest);
  if (corrected) return offer(Available.ItWasTime, corrected);
  const stepped = (step: number) => Math.round(memberOf(request).Ftp * (1 + step));
  const waits = runningWaits(request, SETTLING_DAYS);

  const before = levelBefore(request, ridden.workoutId);
  // The ride itself may not have arrived yet.
  const wasPlanned = plannedActivitiesOf(request)
    .all()
    .some(({ date, workoutId }) => workoutId === ridden.workoutId && date === todayOf(request));
  const showsLess = !isGuess && latest && showsLowerFtp(latest);
  if (showsLess && isWithinReach(latest.workout.level, before, wasPlanned)) {
    const hasChanged = waits.some(({ reason }) => reason === CannotUseKestrelReason.FtpChangedTooRecently);
    return hasChanged ? none(Unavailable.Unspecified) : offer(Available.UnexpectedWorkoutFailure, stepped(-STEP));
  }
  if (!hasPassed(result)) return none(whyNotNow(level ?? 0, before));
  // The refusal asks for more workouts, and a guess can be corrected before that.
  if (details?.reason === CannotUseKestrelReason.InsufficientData)
    return isGuess ? none(Unavailable.Unspecified) : refused;

  const isMaxed = waits.length === 0 && ridden.projectedRungmarks.some(({ value }) => value >= MAXED_LEVEL);
  const isSpecialty = isInSpecialtyPhase(request);
  const notYet = isSpecialty ? none(Unavailable.InSpecialtyPhase) : refused;
  if (details && !isMaxed) return notYet;
  const ftp = estimateFtp(request);
  if (isSpecialty && isMaxed && ftp >= stepped(STEP))
    return offer(Available.SpecialtyPhaseMaxedOutRungmarks, stepped(STEP));
  if (!details) return offer(isSpecialty ? Available.SpecialtyPhaseItWasTime : Available.ItWasTime, ftp);
  return !isSpecialty && ftp > memberOf(request).Ftp ? offer(Available.MaxedOutRungmarks, ftp) : notYet;
}

const none = (detectionUnavailableReason: Unavailable) => ({ detectionUnavailableReason });

function whyNotNow(workoutLevel: number, level: number): Unavailable {
  if (isAboveRider(workoutLevel, level)) return Unavailable.HardWorkoutFailed;
  return level > LEVEL_FOR_ALL ? Unavailable.AchievableWorkoutFailedButLevelsAbove2 : Unavailable.Unspecified;
}

/** The rider's level in the workout's zone before the ride: the rider's answer may have lowered it since. */
function levelBefore(request: ServiceRequest, workoutId: number | null): number {
  const zone = workoutCatalogue().workouts.get(workoutId ?? 0)?.progressionId;
  const ride = recentRides(request, 1).findLast((each) => each.workoutId === workoutId);
  const before = ride && progressionsOf(request).get(ride.id)?.levelBeforeActivity;
  return before ?? levelsOf(request).get(zone ?? 0)?.rungmark ?? 1;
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

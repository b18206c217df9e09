/*
 * Decides after a ride whether the rider is offered a new FTP, and at what value. The rider's
 * setting and a cut-short ride are looked at first, then the correction of a guessed FTP, then a
 * failed workout that points to a lower FTP, and last whether a regular estimate is due. Each rule
 * ends the chain with an offer or a reason against one, or leaves the matter to the next. Only an
 * offer is turned into a full detection.
 */
import { AnnotationTypes, SurveyOptionKind } from '@app/core/enumerations';
import {
  type CannotUseDetails,
  CannotUseKestrelReason,
  isBiometricsRefusal,
  PostWorkoutFtpDetectionAvailableReason as Available,
  PostWorkoutFtpDetectionUnavailableReason as Unavailable,
  type PostWorkoutDetectionCheck,
  type PostWorkoutOutcome,
} from '@app/core/training/ftpDetection';
import { annotationsOf } from '../calendar/annotations';
import { activitiesInGroup } from '../calendar/changes';
import { addDays, todayOf } from '../calendar/days';
import { LONG_BREAK_DAYS, returnFromBreak } from '../calendar/riddenWorkouts';
import { workoutCatalogue } from '../catalogue/workouts';
import { ratedWorkout } from '../levels/doneWorkouts';
import { hasPassed, isAboveRider, LEVEL_FOR_ALL, type RideResult } from '../levels/Ledger';
import { levelsOf, progressionsOf } from '../levels/updateLevels';
import type { ServiceRequest } from '../server/Resource';
import { settingsOf } from '../settings/settings';
import { isFtpGuess } from '../tables/ftpGuess';
import { lastGivenFtp } from '../tables/measurements';
import { plannedActivitiesOf } from '../tables/PlannedActivity';
import { findRefusal, memberOf, recentRides, runningWaits } from './availability';
import { correctGuess } from './correctGuess';
import { estimateFtp, isBackFromBreak, isWithinReach, showsLowerFtp, toDetection } from './estimate';

const MAXED_LEVEL = 9.5;
/**
 * Two percent: an FTP of 250 moves to 255 or 245.
 */
const STEP = 0.02;
/** For this many days after an FTP change or an answer, no ride brings the next detection forward. */
const SETTLING_DAYS = 7;
const PHASE_STARTS = [AnnotationTypes.CustomPlanBlock, AnnotationTypes.PlanStart];

interface Offer {
  readonly reason: Available;
  readonly ftp: number;
}

type NoOffer = Omit<PostWorkoutDetectionCheck, 'detection'>;

/** Whether the rider is offered a new FTP after a workout. */
export function detectAfterWorkout(request: ServiceRequest, ridden: PostWorkoutOutcome): PostWorkoutDetectionCheck {
  const decision = decide(request, ridden);
  if (!('ftp' in decision)) return decision;
  const { reason, ftp } = decision;
  return { detection: { reason, detection: toDetection(request, ftp, ridden.projectedRungmarks) } };
}

/** The first rule that matches decides. */
function decide(request: ServiceRequest, ridden: PostWorkoutOutcome): Offer | NoOffer {
  const { workoutId, classificationType: outcome, surveyResponse: answer } = ridden;
  // Only an explicit false turns detection off; a rider without the setting has it on.
  if (settingsOf(request).get('autoKestrelDetection')?.value === false) return none(Unavailable.Unspecified);
  // A ride ended early because the targets were too high still says something about the FTP, so it
  // goes on.
  if (ridden.isCutShort && answer !== SurveyOptionKind.Intensity) return none(Unavailable.WorkoutWasCutShort);
  const details = findRefusal(request);
  // Other refusals do not end the chain here: a failed workout can still lower the FTP, and maxed
  // levels can bring a detection forward, so the details travel on to both rules.
  if (isBiometricsRefusal(details)) return refused(details);

  const workout = ratedWorkout(workoutId);
  const corrected = workout && correctGuess(request, { workoutId, workout, outcome, answer });
  if (corrected) return { reason: Available.ItWasTime, ftp: corrected };
  return afterHardWorkout(request, ridden, workout, details) ?? whenItIsTime(request, ridden, details);
}

/** Null after a workout that the rider has passed, unless it shows that the FTP is too high. */
function afterHardWorkout(
  request: ServiceRequest,
  { workoutId, classificationType: outcome, surveyResponse: answer }: PostWorkoutOutcome,
  workout: RideResult['workout'] | null,
  details: CannotUseDetails | null,
): Offer | NoOffer | null {
  const level = levelBefore(request, workoutId);
  // The ride itself may not have arrived yet.
  const wasPlanned = plannedActivitiesOf(request)
    .all()
    .some((planned) => planned.workoutId === workoutId && planned.date === todayOf(request));
  const showsLess = workout && !isFtpGuess(request) && showsLowerFtp({ workout, outcome, answer });
  if (showsLess && isWithinReach(workout.level, level, wasPlanned)) {
    const hasChanged = runningWaits(request, SETTLING_DAYS).some(
      ({ reason }) => reason === CannotUseKestrelReason.FtpChangedTooRecently,
    );
    // In the first workouts after a long break, the FTP can still be far too high.
    const back =
      details?.reason === CannotUseKestrelReason.InsufficientData && returnFromBreak(request, LONG_BREAK_DAYS);
    // The limit lies LONG_BREAK_DAYS before the return, so an FTP given earlier than that dates
    // from before the break. It may be lowered even when a recent change would otherwise forbid
    // it.
    const isFromBefore = back && (lastGivenFtp(request)?.updated ?? '') < addDays(back, -LONG_BREAK_DAYS);
    if (hasChanged && !isFromBefore) return none(Unavailable.Unspecified);
    return { reason: Available.UnexpectedWorkoutFailure, ftp: stepped(request, -STEP) };
  }
  // A passed workout leaves the decision to whenItIsTime; a failed one ends it here, so no regular
  // estimate follows it.
  return hasPassed({ outcome, answer }) ? null : none(whyNotNow(workout?.level ?? 0, level));
}

function whenItIsTime(
  request: ServiceRequest,
  { projectedRungmarks }: PostWorkoutOutcome,
  details: CannotUseDetails | null,
): Offer | NoOffer {
  // The refusal asks for more workouts, and a guess can be corrected before that.
  if (details?.reason === CannotUseKestrelReason.InsufficientData)
    return isFtpGuess(request) ? none(Unavailable.Unspecified) : refused(details);

  // Both are needed: no wait still running under SETTLING_DAYS, and at least one projected level
  // of 9.5 or more.
  const isMaxed =
    runningWaits(request, SETTLING_DAYS).length === 0 && projectedRungmarks.some(({ value }) => value >= MAXED_LEVEL);
  const isSpecialty = isInSpecialtyPhase(request);
  const notYet = isSpecialty ? none(Unavailable.InSpecialtyPhase) : refused(details);
  // Without details a detection is due anyway; with them, only maxed levels get past this line.
  if (details && !isMaxed) return notYet;
  const ftp = estimateFtp(request);
  // It would be that of before the break.
  if (!details && ftp >= memberOf(request).Ftp && isBackFromBreak(request)) return none(Unavailable.Unspecified);
  // The rise is one step even if the estimate is higher: at an FTP of 250, an estimate of 270
  // gives 255, and one of 254 fails this test.
  if (isSpecialty && isMaxed && ftp >= stepped(request, STEP))
    return { reason: Available.SpecialtyPhaseMaxedOutRungmarks, ftp: stepped(request, STEP) };
  // A due detection may also offer a lower or an equal FTP, unlike the early one below, which must
  // be a rise.
  if (!details) return { reason: isSpecialty ? Available.SpecialtyPhaseItWasTime : Available.ItWasTime, ftp };
  return !isSpecialty && ftp > memberOf(request).Ftp ? { reason: Available.MaxedOutRungmarks, ftp } : notYet;
}

const stepped = (request: ServiceRequest, step: number) => Math.round(memberOf(request).Ftp * (1 + step));

const none = (detectionUnavailableReason: Unavailable): NoOffer => ({ detectionUnavailableReason });
const refused = (details: CannotUseDetails | null): NoOffer => ({ ...none(Unavailable.CannotUseKestrel), details });

function whyNotNow(workoutLevel: number, level: number): Unavailable {
  if (isAboveRider(workoutLevel, level)) return Unavailable.HardWorkoutFailed;
  return level > LEVEL_FOR_ALL ? Unavailable.AchievableWorkoutFailedButLevelsAbove2 : Unavailable.Unspecified;
}

/** The rider's level in the workout's zone before the ride: the rider's answer may have lowered it since. */
function levelBefore(request: ServiceRequest, workoutId: number | null): number {
  const zone = workoutCatalogue().workouts.get(workoutId ?? 0)?.progressionId;
  const ride = recentRides(request, 1).findLast((each) => each.workoutId === workoutId);
  const before = ride && progressionsOf(request).get(ride.id)?.levelBeforeActivity;
  // The level recorded with the ride comes first, then the present level of the zone, then 1 when
  // neither is known.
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
  // A phase without a group of activities cannot show that its plan goes on, so it does not count.
  if (!phase?.plannedActivityGroupId || !/specialty/i.test(phase.title)) return false;
  // An activity planned for today still counts, so the phase lasts through the day of its last
  // one.
  return activitiesInGroup(request, phase.plannedActivityGroupId).some(({ date }) => date >= today);
}

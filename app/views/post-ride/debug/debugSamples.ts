/*
 * Supplies made-up levels and detection checks in the shapes that the completion screens expect.
 * The levels are drawn at random once, when the module loads, so they stay the same between
 * renders and previews; only the detection check is built anew on each call.
 */
import { utcNow } from '@app/core/dates/DateTime';
import { ProgressionId } from '@app/core/enumerations';
import { CannotUseKestrelReason, type PostWorkoutDetectionCheck } from '@app/core/training/ftpDetection';
import { PROGRESSION_ORDER } from '@app/core/training/levels';
import type { SurveyInfo } from '../SurveyFlow';

/**
 * A whole number from 1 to the given highest, both included: upTo(8) gives 1 for a draw of 0, and
 * for 0.99 it gives 1 + 7 = 8.
 */
const upTo = (highest: number) => 1 + Math.floor(highest * Math.random());

/**
 * Serves both as celebration data and as the source of the starting levels. The celebration
 * figures are fixed and do not have to agree with the random levels in the chart.
 */
export const seedData = {
  progressionId: ProgressionId.Threshold,
  mainProgressionZone: 'Threshold',
  mainProgressionFinal: 5.3,
  mainProgressionIncrease: 2.445,
  celebrate: true,
  secondaryProgressions: [
    { title: 'Sweet Spot', finalNumber: 4.3, increase: 1.1 },
    { title: 'Tempo', finalNumber: 3.8, increase: 1 },
    { title: 'Endurance', finalNumber: 3.8, increase: 1 },
    { title: 'Anaerobic', finalNumber: 3.2, increase: 0.8 },
    { title: 'VO2 Max', finalNumber: 3.2, increase: 0.8 },
  ],
  initialLevels: PROGRESSION_ORDER.map((id) => ({ id, rungmark: upTo(10) })),
};

/**
 * Starting levels reach 10 and most projections only 8, so zones can rise or fall. VO2 Max rises
 * to 9.7 unless it happened to start at 10.
 */
const projectedLevels = PROGRESSION_ORDER.map((id) => ({ id, value: id === ProgressionId.VO2Max ? 9.7 : upTo(8) }));

export interface DebugChoices {
  readonly hasFtpChange: boolean;
  readonly showCountdown: boolean;
  readonly showNotEnoughRides: boolean;
}

function checkOf({ showCountdown, showNotEnoughRides }: DebugChoices): PostWorkoutDetectionCheck {
  // Too few rides wins if both boxes are ticked. With neither, the check is an empty object, which
  // differs from the null of no check at all.
  if (showNotEnoughRides) {
    const additionalData = { currentCount: 3, requiredCount: 10 };
    return { details: { reason: CannotUseKestrelReason.InsufficientData, additionalData } };
  }
  const additionalData = { nextKestrelAvailability: utcNow().add(27, 'days').toISOString() };
  return showCountdown ? { details: { reason: CannotUseKestrelReason.FtpChangedTooRecently, additionalData } } : {};
}

export function sampleInfo(
  choices: DebugChoices,
  known: Pick<SurveyInfo, 'ftp' | 'workoutName' | 'wattsPerKg'>,
  onNext: () => void,
): SurveyInfo {
  // With no record there is no workout to take targets from, so the early access chart shows none.
  return {
    ...known,
    onNext,
    workoutRecord: null,
    progressionId: seedData.progressionId,
    celebrationData: seedData,
    initialRungmarks: seedData.initialLevels,
    postWorkoutProjectedLevels: projectedLevels,
    postWorkoutProjectedKeyLevels: [],
    postWorkoutDetectionCheck: choices.hasFtpChange ? checkOf(choices) : null,
  };
}

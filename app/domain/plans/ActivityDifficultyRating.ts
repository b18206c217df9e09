import { tStr } from '@app/core/translation/tStr';

/** How hard a plan means one of its days to be. */
export enum ActivityDifficultyRating {
  None = 'None',
  Easy = 'Easy',
  Moderate = 'Moderate',
  Difficult = 'Difficult',
  EasyRide = 'EasyRide',
  Endurance = 'Endurance',
  HardIntervals = 'HardIntervals',
  HardRide = 'HardRide',
}

export function translateDifficultyRating(rating: ActivityDifficultyRating, isOpenRide = false): string {
  switch (rating) {
    case ActivityDifficultyRating.Easy:
      return tStr('Easy');
    case ActivityDifficultyRating.Moderate:
      return tStr('Moderate');
    case ActivityDifficultyRating.Difficult:
      return tStr('Difficult');
    case ActivityDifficultyRating.EasyRide:
      return tStr('Easy Ride');
    case ActivityDifficultyRating.Endurance:
      return tStr('Endurance');
    case ActivityDifficultyRating.HardIntervals:
      return isOpenRide ? tStr('Hard Ride') : tStr('Hard Intervals');
    case ActivityDifficultyRating.HardRide:
      return tStr('Hard Ride');
    case ActivityDifficultyRating.None:
      return '';
  }
}

/**
 * How hard a plan means a weekday to be. Monday is 0. A beginner's week has endurance rides on days that are hard for
 * others, so `isHard` tells whether there are hard rides at all.
 */
export function convertDayOfWeekToDifficultyType(
  weekday: number | null,
  isMasters: boolean,
  isPolarized: boolean,
  isOpenRide = false,
  isRecoveryWeek = false,
  isHard = true,
): ActivityDifficultyRating {
  const { None, EasyRide, Endurance, HardRide, HardIntervals } = ActivityDifficultyRating;
  if (isRecoveryWeek) return EasyRide;
  const hard = !isHard ? Endurance : isOpenRide ? HardRide : HardIntervals;
  const week = isPolarized
    ? [None, hard, Endurance, Endurance, hard, Endurance, Endurance]
    : [None, hard, EasyRide, isMasters ? Endurance : hard, EasyRide, hard, Endurance];
  return week[weekday ?? 0] ?? None;
}

/** The intensity factor is in per cent. */
export function convertIntensityFactorToDifficulty(intensityFactor: number): ActivityDifficultyRating {
  if (intensityFactor <= 70) return ActivityDifficultyRating.Easy;
  return intensityFactor <= 86 ? ActivityDifficultyRating.Moderate : ActivityDifficultyRating.Difficult;
}

/** The rating of a run or a swim goes from 1 to 10. */
export function convertIntensityRatingToDifficulty(rating: number): ActivityDifficultyRating {
  if (rating <= 3) return ActivityDifficultyRating.Easy;
  return rating <= 7 ? ActivityDifficultyRating.Moderate : ActivityDifficultyRating.Difficult;
}

/** Only a gentle ride may be longer than two hours. */
export function isExtendedDurationAvailable(rating: ActivityDifficultyRating): boolean {
  const { Easy, EasyRide, Endurance } = ActivityDifficultyRating;
  return [Easy, EasyRide, Endurance].includes(rating);
}

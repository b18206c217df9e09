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
    default:
      return '';
  }
}

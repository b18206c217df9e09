// The calendar never measures a row. Each card is drawn at the height that these rules give it, and the list sums them.

import { MAX_TEXT_SCALING_FACTOR_SMALL } from '@app/components/theme/layoutConstants';
import { dayIdOf, toStoredDay } from '@app/core/dates/StoredDay';
import { WorkoutDifficultyRating } from '@app/core/enumerations';
import { clamp } from '@app/core/tools/numbers';
import { isTestId } from '@app/core/training/workoutIds';
import type { ActivityProgression } from '@app/data/entities/plainEntities';
import type { PlannedActivity } from '@app/domain/calendar/PlannedActivity';
import { Roles } from '@app/domain/member/Roles';
import type { WorkoutRecord } from '@app/domain/rides/WorkoutRecord';
import { isTablet } from '@platform/device/startFlags';
import { textScale } from '@platform/device/textScale';

/** Boxes that hold text grow with the device's text size, up to the limit that the texts of the cards have. */
const growth = clamp(textScale, 1, MAX_TEXT_SCALING_FACTOR_SMALL);
const grown = (height: number) => Math.round(height * growth);

export const WEEK_HEADER_HEIGHT = grown(44);
export const WORKOUT_HEIGHT = grown(89);
export const LARGE_WORKOUT_HEIGHT = grown(234);
/** The space below each card, and above the first one of a day. */
export const ITEM_SPACING = 12;
export const FOOTER_HEIGHT = grown(26);
export const TODAY_FOOTER_HEIGHT = grown(55);
export const TODAY_FOOTER_KESTREL_HEIGHT = grown(isTablet ? 48 : 38);
export const TODAY_TEST_FOOTER_HEIGHT = TODAY_FOOTER_HEIGHT + TODAY_FOOTER_KESTREL_HEIGHT;
export const ANNOTATION_HEIGHT = grown(24);
export const FTP_UPDATE_HEIGHT = grown(60);
export const EMPTY_DAY_HEIGHT = grown(52);
export const EMPTY_TODAY_HEIGHT = grown(isTablet ? 60 : 114);

/** Difficulty is judged by the member's present level, which says little about other weeks than this one. */
export function shouldDisplayFooterPlannedActivity(activity: PlannedActivity, isSyncingLevels = false): boolean {
  const workout = activity.lazyPartialWorkout;
  if (!workout?.progressionId || workout.isTest || isSyncingLevels) return false;
  return activity.isInCurrentWeek && !activity.isSkipped;
}

export function shouldDisplayFooterWorkoutRecord(
  ride: WorkoutRecord,
  roles: readonly string[],
  progression: ActivityProgression | null | undefined,
): boolean {
  if (!progression?.difficultyRating || progression.difficultyRating === WorkoutDifficultyRating.Achievable)
    return false;
  if (ride.service && dayIdOf(toStoredDay(ride.renderDate)) > ride.service.memberService.todayId) return false;
  return roles.includes(Roles.RidegradesV2EarlyAccess) || !!progression.progressionId;
}

/** An FTP test that is still to be ridden may be replaced by a detection. */
export function canShowKestrel(activity: PlannedActivity | null | undefined): boolean {
  return !!activity && isTestId(activity.workoutId) && !activity.isSkipped && !activity.isComplete;
}

/** Today's large card with its "Load Workout" button, and without the button of FTP detection. */
export function largeCardHeight(activity: PlannedActivity): number {
  return LARGE_WORKOUT_HEIGHT + (shouldDisplayFooterPlannedActivity(activity) ? TODAY_FOOTER_HEIGHT : ITEM_SPACING);
}

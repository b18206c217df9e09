/*
 * Starts from the proposed week and replays the rider's saved settings on it, weekday by weekday,
 * through the scheduling reducer.
 */
import type { TrainingDays, TrainingDaySetting } from '@app/domain/plans/custom/BlueprintInput';
import {
  type SchedulingBlock,
  schedulingBlockReducer,
  WEEKDAY_KEYS,
  type WeekdayKey,
} from '@app/domain/plans/custom/SchedulingBlock';

/** Rearranges the week that the web service proposes as the rider once did. An activity that is new stays in place. */
export function withTrainingDays(proposed: SchedulingBlock, days: TrainingDays | null): SchedulingBlock {
  // Taken once from the proposal, so a lookup by original weekday and type does not depend on
  // earlier moves.
  const activities = Object.values(proposed.weekdays).flat();
  const apply = (week: SchedulingBlock, weekday: WeekdayKey, setting: TrainingDaySetting) => {
    const { day, activityType, useOutsideAlternatives: isOutside, preferredDuration, openType } = setting;
    const activity = activities.find(({ originalWeekday, type }) => originalWeekday === day && type === activityType);
    // A setting for an activity that is no longer proposed changes nothing.
    if (!activity) return week;
    const schedulingActivityId = activity.id;
    const moved = schedulingBlockReducer(week, { type: 'move-scheduling-activity', schedulingActivityId, to: weekday });
    const props = { isOutside, preferredDuration, openType };
    // The update names the new weekday, so the move has to come first.
    return schedulingBlockReducer(moved, { type: 'update-scheduling-activity', schedulingActivityId, weekday, props });
  };

  let week = proposed;
  for (const [index, weekday] of WEEKDAY_KEYS.entries()) {
    // Null days or a weekday without settings leave the week as it is.
    for (const setting of days?.[index] ?? []) week = apply(week, weekday, setting);
  }
  return week;
}

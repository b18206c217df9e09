/*
 * Works out the intended difficulty of an open ride from the plan that covers its date. A custom
 * plan is looked for first and a plan phase second, and the one found tells whether the plan is
 * for masters and whether it is polarized. Those facts, the original weekday and the replaced
 * workout then go to `convertDayOfWeekToDifficultyType`. Several of the values load lazily, so
 * early renders can give a provisional answer.
 */
import { useContainer, useOptionalService } from '@app/core/container/useContainer';
import type { StoredDay } from '@app/core/dates/StoredDay';
import { ProgressionId } from '@app/core/enumerations';
import { lazyEntity } from '@app/data/services/lazyEntity';
import { CalendarDomainService } from '@app/domain/calendar/CalendarDomainService';
import type { PlannedActivity } from '@app/domain/calendar/PlannedActivity';
import { ActivityDifficultyRating, convertDayOfWeekToDifficultyType } from '@app/domain/plans/ActivityDifficultyRating';
import { IPlanServiceType } from '@app/domain/plans/catalogue/planServices';
import { CustomPlansService } from '@app/domain/plans/custom/CustomPlansService';
import { isPolarizedPlan } from '@app/domain/plans/polarizedPlans';

/** How hard the plan means an open ride to be. The calling component must be an observer. */
export function useOpenRideDifficulty(activity: PlannedActivity): ActivityDifficultyRating {
  const customPlans = useContainer(CustomPlansService);
  const store = useOptionalService(CalendarDomainService);
  const catalogue = useContainer(IPlanServiceType);
  // This return has to stay below the hooks, which React needs in the same order on every render.
  if (!activity.isOpenRide) return ActivityDifficultyRating.None;

  // '[]' includes both ends, so a ride on the first or last day of a plan is covered.
  const coversRide = ({ start, end }: { readonly start: StoredDay; readonly end: StoredDay }) =>
    activity.date.isBetween(start, end, 'day', '[]');
  const adHocPlanId = customPlans.getCurrent().find(coversRide)?.adHocPlanId;
  // The phase is skipped once a custom plan is found, so the category and the plan id below never
  // come from different plans.
  const phase = adHocPlanId ? null : store?.customPlanPhases?.find(coversRide);
  // The category is undefined until the catalogue entry has loaded, and the plan then counts as
  // not for masters.
  const category = adHocPlanId ? lazyEntity(catalogue, adHocPlanId)?.category : phase?.plan?.planCategory;
  const isPolarized = isPolarizedPlan(adHocPlanId ?? phase?.planId);
  const { originalDayOfWeek, isRecoveryWeek, lazyPartialWorkout: replaced } = activity;
  // Anything but endurance counts as hard, including a workout that is missing or not loaded yet.
  const isHard = replaced?.progressionId !== ProgressionId.Endurance;
  const isMasters = !!category?.isMasters;
  return convertDayOfWeekToDifficultyType(originalDayOfWeek, isMasters, isPolarized, true, isRecoveryWeek, isHard);
}

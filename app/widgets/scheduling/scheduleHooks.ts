/*
 * Finds out what the rider's plans hold for today and gives it to components through two hooks.
 * Both hooks build on loadToday, which reads the stored calendar. The schedule hook adds a look at
 * the custom plans, which may need the network, and does so only if the calendar has not already
 * shown a plan.
 */
import { OnlineService } from '@app/api/OnlineService';
import type { Container } from '@app/core/container/Container';
import { useNearestContainer } from '@app/core/container/useContainer';
import { type StoredDay, dayIdOf, todayOf } from '@app/core/dates/StoredDay';
import { ActivityType } from '@app/core/enumerations';
import { useLoaded } from '@app/core/view-models/useLoaded';
import { IAnnotationServiceType } from '@app/domain/calendar/AnnotationService';
import { IPlannedActivityServiceType } from '@app/domain/calendar/IPlannedActivityService';
import { MemberService } from '@app/domain/member/MemberService';
import { type AdHocPlanInfo, findAdHocPlan } from '@app/domain/plans/adHocPlans';
import { CustomPlansService } from '@app/domain/plans/custom/CustomPlansService';
import { ISyncServiceType } from '@app/domain/sync/ISyncService';
import { when } from 'mobx';

/** The plan of the catalogue that the rider is following, as it was when the component mounted. */
export function useAdHocPlan(): { isLoading: boolean; adHocPlanInfo: AdHocPlanInfo | null } {
  const { value, hasFailed } = useLoaded(useNearestContainer(), loadToday);
  // A failed load counts as finished, with no plan, so the caller is not left loading.
  return { isLoading: !value && !hasFailed, adHocPlanInfo: value?.adHocPlanInfo ?? null };
}

/**
 * Used both as the answer when there is no value and as the type of the loaded result.
 */
const NOTHING_SCHEDULED = { hasPlanWorkoutToday: false, hasRestDayToday: false, hasTrainingPlan: false };

/** What the rider's plan asks today. Only the variant "default" looks it up. */
export function useTodayWorkoutSchedule(variant: string) {
  const container = useNearestContainer();
  const { value, hasFailed } = useLoaded(variant === 'default' ? container : null, loadTodayWorkoutSchedule);
  return { didInit: value !== null || hasFailed, ...(value ?? NOTHING_SCHEDULED) };
}

async function loadToday(container: Container) {
  const annotations = container.get(IAnnotationServiceType);
  const activities = container.get(IPlannedActivityServiceType);
  // Both must be loaded before the lists below are read.
  await Promise.all([annotations.load(), activities.load()]);
  const today = todayOf(container.get(MemberService));
  return {
    today,
    planned: activities.getPlannedActivitiesForDay(dayIdOf(today)),
    adHocPlanInfo: findAdHocPlan(annotations.entityList, activities.entityList, today),
  };
}

async function loadTodayWorkoutSchedule(container: Container): Promise<typeof NOTHING_SCHEDULED> {
  const { today, planned, adHocPlanInfo } = await loadToday(container);
  // A workout of a catalogue plan needs both a group and a workout id. An entry with a group alone
  // does not count.
  const hasPlanWorkoutToday = planned.some(
    ({ customPlanId, plannedActivityGroupId, workoutId }) => customPlanId || (plannedActivityGroupId && workoutId),
  );
  // The custom plans are asked last, because that can wait for a sync and a request. A workout or
  // a catalogue plan found above skips it.
  return {
    hasPlanWorkoutToday,
    hasRestDayToday: planned.some(({ type }) => type === ActivityType.Rest),
    hasTrainingPlan: hasPlanWorkoutToday || adHocPlanInfo !== null || (await hasCustomPlanOn(today, container)),
  };
}

async function hasCustomPlanOn(day: StoredDay, container: Container): Promise<boolean> {
  // Offline the answer is false at once, without waiting for a sync.
  if (!container.get(OnlineService).isOnline) return false;
  const sync = container.get(ISyncServiceType);
  // The plans are refreshed only after the first sync is complete.
  await when(() => sync.isPrimeSyncComplete);
  const plans = container.get(CustomPlansService);
  await plans.refresh();
  // "[]" includes both ends, so a plan that ends today still counts.
  return plans.getCurrent().some(({ start, end }) => day.isBetween(start, end, 'day', '[]'));
}

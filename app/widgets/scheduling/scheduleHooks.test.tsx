/*
 * Checks that both schedule hooks judge "today" by the member's time zone. Each case stores the
 * start of a plan and one activity, then renders the two hooks together and compares their merged
 * result.
 */
import { ContainerProvider } from '@app/core/container/ContainerProvider';
// @vitest-environment document
import { parseDay } from '@app/core/dates/StoredDay';
import { ActivityType, AnnotationTypes } from '@app/core/enumerations';
import { annotationTable, type DbPlannedActivity, plannedActivityTable } from '@app/data/tables/calendarTables';
import { cleanup, renderHook, waitFor } from '@testing-library/react';
import { openDeviceAlone } from '@testing/storedRows';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { useAdHocPlan, useTodayWorkoutSchedule } from './scheduleHooks';

// It is the 11th of June in Auckland already.
beforeEach(() => void vi.useFakeTimers({ toFake: ['Date'], now: Date.parse('2024-06-10T20:00:00Z') }));
// Only Date is faked, so the timers that waitFor relies on keep running.
afterEach(() => {
  cleanup();
  vi.useRealTimers();
});

const day = (id: string) => parseDay(`2024-${id}`);
/**
 * The group id matches that of the plan's start below, which ties the workout to the plan.
 */
const planWorkout = (on: string) => ({ date: day(on), workoutId: 1, plannedActivityGroupId: 'base' });

// The clock reads 20:00 UTC on 10 June, which is 08:00 on the 11th in Auckland. In the third case
// a workout on the 10th is therefore already yesterday's, and a UTC date would wrongly find it
// today.
it.each<[string, Partial<DbPlannedActivity>, object, string | undefined]>([
  ['the last day of a plan', planWorkout('06-11'), { hasPlanWorkoutToday: true, hasTrainingPlan: true }, 'Base'],
  ['a free day within a plan', planWorkout('08-30'), { hasPlanWorkoutToday: false, hasTrainingPlan: true }, 'Base'],
  ['the day after a plan', planWorkout('06-10'), { hasPlanWorkoutToday: false, hasTrainingPlan: false }, undefined],
  ['a rest day', { date: day('06-11'), type: ActivityType.Rest }, { hasRestDayToday: true }, undefined],
])("knows %s by the member's own date", async (_, activity, schedule, phase) => {
  const { container, store } = await openDeviceAlone({ tzdbIdentifier: 'Pacific/Auckland' });
  const start = { typeId: AnnotationTypes.PlanStart, title: 'Base', plannedActivityGroupId: 'base' };
  await store(annotationTable, { id: 'start', memberId: 1, date: day('03-04'), ...start });
  await store(plannedActivityTable, { id: 'planned', memberId: 1, ...activity });
  const { result } = renderHook(() => ({ ...useAdHocPlan(), ...useTodayWorkoutSchedule('default') }), {
    wrapper: ({ children }) => <ContainerProvider container={container}>{() => children}</ContainerProvider>,
  });
  // Each hook has its own flag, and both must have finished before the results mean anything.
  await waitFor(() => expect(result.current).toMatchObject({ isLoading: false, didInit: true }));
  expect(result.current).toMatchObject(schedule);
  expect(result.current.adHocPlanInfo?.phase).toBe(phase);
});

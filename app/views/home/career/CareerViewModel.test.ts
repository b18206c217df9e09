import { createScreenScope } from '@app/core/container/scopedContainer';
import { todayOf } from '@app/core/dates/StoredDay';
import { annotationTable, plannedActivityTable } from '@app/data/tables/calendarTables';
import { workoutTable } from '@app/data/tables/workoutTables';
import { IAnnotationServiceType } from '@app/domain/calendar/AnnotationService';
import { CalendarDomainService } from '@app/domain/calendar/CalendarDomainService';
import { IPartialWorkoutServiceType } from '@app/domain/workouts/PartialWorkoutService';
import { openDeviceAlone } from '@testing/storedRows';
import { expect, it, onTestFinished } from 'vitest';
import { CareerViewModel, registerCareerServices } from './CareerViewModel';

it('opens with the whole next workout and the plan, and reads the weeks around them afterwards', async () => {
  const { container, members, store } = await openDeviceAlone();
  const date = todayOf(members).add(2, 'months');
  await store(workoutTable, { id: 7, name: 'Ridge Walk' });
  await store(plannedActivityTable, { id: 'next', memberId: 1, workoutId: 7, date });
  await store(annotationTable, { id: 'plan', memberId: 1, date });

  const scope = createScreenScope(container, registerCareerServices);
  const viewModel = scope.build(CareerViewModel);
  onTestFinished(() => {
    viewModel.dispose();
    scope.dispose();
  });
  await viewModel.init();

  const { nextWorkout } = viewModel.nextWorkouts;
  expect(container.get(IPartialWorkoutServiceType).entities.get(nextWorkout!.workoutId!)?.name).toBe('Ridge Walk');
  expect(container.get(IAnnotationServiceType).entityList).toHaveLength(1);
  const weeks = scope.get(CalendarDomainService);
  expect(weeks.customPlanPhases).toBeNull();
  await expect.poll(() => weeks.customPlanPhases).toEqual([]);
});

/*
 * Builds a calendar view model in a scope made from the test device's container, initialises it,
 * and returns both together with the calendar and its store.
 */
import { createScreenScope } from '@app/core/container/scopedContainer';
import type { StoredDay } from '@app/core/dates/StoredDay';
import { CalendarViewModel, registerViewModels } from '@app/views/calendar/CalendarViewModel';
import { onTestFinished } from 'vitest';
import type { TestDevice } from './testDevice';

/** The calendar's view model in a scope of its own, as its screen makes it. */
export async function openCalendarScreen({ container }: Pick<TestDevice, 'container'>, initialFocusDate?: StoredDay) {
  const scope = createScreenScope(container, registerViewModels);
  const viewModel = scope.build(CalendarViewModel);
  // Registered before `init` is awaited, so both are disposed of even when `init` rejects.
  onTestFinished(() => {
    viewModel.dispose();
    scope.dispose();
  });
  await viewModel.init(initialFocusDate);
  return { scope, viewModel, calendar: viewModel.calendar, store: viewModel.calendar.store };
}

// @vitest-environment document
import { ContainerProvider } from '@app/core/container/ContainerProvider';
import { dayIdOf, parseDay } from '@app/core/dates/StoredDay';
import { AnnotationTypes, CustomPlanDiscipline } from '@app/core/enumerations';
import { annotationTable } from '@app/data/tables/calendarTables';
import { IAnnotationServiceType } from '@app/domain/calendar/AnnotationService';
import { CustomPlansService } from '@app/domain/plans/custom/CustomPlansService';
import { renderHook } from '@testing-library/react';
import { openDeviceAlone } from '@testing/storedRows';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { useCustomPlan } from './useCustomPlan';

// It is Monday, the 1st of April, in Auckland already.
beforeEach(() => void vi.useFakeTimers({ toFake: ['Date'], now: Date.parse('2024-03-31T20:00:00Z') }));
// Only the date is faked, so promises and timers run as usual; the real clock returns for later
// tests.
afterEach(() => void vi.useRealTimers());

it("knows the current block of the member's own plan and day", async () => {
  // The time zone decides which block is current. The clock stands at 20:00 UTC on 31 March, which
  // is 09:00 on 1 April in Auckland, 13 hours ahead. Counted in UTC it would still be the last day
  // of Base.
  const { container, store } = await openDeviceAlone({ tzdbIdentifier: 'Pacific/Auckland' });
  // The id inside the data is that of the plan, which two blocks share, so the row takes its own
  // id from the title.
  const block = (id: string, title: string, start: string) => ({
    id: title,
    title,
    memberId: 1,
    typeId: AnnotationTypes.CustomPlanBlock,
    date: parseDay(start),
    data: { id, start },
  });
  // Build and Specialty start on the same day, so only the id of the plan can tell the right one.
  await store(
    annotationTable,
    block('spring', 'Base', '2024-03-04'),
    block('spring', 'Build', '2024-04-01'),
    block('former', 'Specialty', '2024-04-01'),
  );
  // Loaded beforehand because the test does not wait for the loading that the hook starts itself.
  await container.get(IAnnotationServiceType).load();
  vi.spyOn(container.get(CustomPlansService), 'getCurrent').mockReturnValue([
    {
      id: 'spring',
      name: 'Spring',
      start: parseDay('2024-03-04'),
      end: parseDay('2024-04-26'),
      discipline: CustomPlanDiscipline.Gravel,
      volume: 1,
      plannedActivityGroupId: 'group',
      adHocPlanId: null,
    },
  ]);
  const { result } = renderHook(useCustomPlan, {
    wrapper: ({ children }) => <ContainerProvider container={container}>{() => children}</ContainerProvider>,
  });
  const { phase, endDate } = result.current.currentBlockInfo!;
  // The plan ends on Friday, 26 April, but the block is counted in whole weeks: four of them from
  // Monday, 1 April, end on Sunday the 28th.
  expect([phase, dayIdOf(endDate)]).toEqual(['Build', '2024-04-28']);
});

/*
 * Checks how overlaps are found, how moved starts are judged, and what a deletion leaves behind.
 * Each test gives `check` some named spans; it stubs the services, runs `init`, and hands back
 * helpers that read the view model afresh at each call. Overlaps go by the original starts, while
 * `isBatchDisabled` goes by the moved ones, so the two may disagree within one test.
 */
import { parseDay } from '@app/core/dates/StoredDay';
import { CustomPlanDiscipline } from '@app/core/enumerations';
import { openDeviceAlone } from '@testing/storedRows';
import { expect, it, vi } from 'vitest';
import { CalendarSchedulingService } from '../../scheduling/CalendarSchedulingService';
import { BlueprintService } from './BlueprintService';
import { OverlappingPlansViewModel } from './OverlappingPlansViewModel';

/** Each plan is given by its first and last day in 2025. */
async function check(spans: Record<string, [start: string, end: string]>, discipline = CustomPlanDiscipline.Gravel) {
  const { container } = await openDeviceAlone();
  const plans = Object.entries(spans).map(([name, [start, end]]) => ({
    id: name,
    name,
    plannedActivityGroupId: name,
    start: parseDay(`2025-${start}`),
    end: parseDay(`2025-${end}`),
    discipline,
    experienceLevel: 1,
    autoUpdateApplied: false,
    volume: 0,
    adHocPlanId: null,
  }));
  // The stubs must be in place before `init`, which awaits `refresh` and then reads
  // `getExistingPlans`. As the name also serves as the group id, `deletePlan('B')` removes plan B.
  const blueprint = container.get(BlueprintService);
  vi.spyOn(blueprint, 'refresh').mockResolvedValue();
  vi.spyOn(blueprint, 'getExistingPlans').mockReturnValue(plans);
  const remove = vi.spyOn(container.get(CalendarSchedulingService), 'deletePlannedGroupActivity');
  remove.mockResolvedValue({});

  const vm = container.build(OverlappingPlansViewModel);
  const overlaps = await vm.init();
  const pairs = () => vm.overlappingPlans.map(({ previous, current }) => previous.name + current.name);
  const plan = (name: string) => vm.customPlansPendingUpdates.find((each) => each.name === name)!;
  const move = (name: string, day: string) => plan(name).updateStart(parseDay(`2025-${day}`));
  return { vm, overlaps, pairs, plan, move, remove };
}

it.each([
  ['03-02', true],
  ['03-03', false],
])('a plan that starts on %s overlaps one that ends on 03-02: %s', async (start, overlaps) => {
  // B is listed first although it starts later, so the result also depends on the sorting.
  expect(await check({ B: [start, '04-27'], A: ['01-06', '03-02'] })).toMatchObject({ overlaps });
});

it('finds the overlap that a deleted plan was hiding', async () => {
  const { vm, pairs } = await check({ A: ['01-01', '03-31'], B: ['02-01', '02-28'], C: ['03-15', '04-30'] });
  // Only neighbours by start are compared. B ends on 02-28, before C starts, so A reaching past
  // C's start on 03-15 shows up only once B is gone.
  expect(pairs()).toEqual(['AB']);
  await vm.deletePlan('B');
  expect(pairs()).toEqual(['AC']);
});

it('keeps an overlap whose move has not been sent, and a plan whose deletion failed', async () => {
  const { vm, pairs, move, remove } = await check({
    A: ['01-06', '03-02'],
    B: ['02-03', '04-27'],
    C: ['06-02', '06-08'],
  });
  move('B', '03-03');
  expect(vm.isBatchDisabled).toBe(false);
  // The deletion filters the list and keeps the same models, so B's unsent move survives it.
  await vm.deletePlan('C');
  remove.mockRejectedValue(new Error('Refused'));
  expect(await vm.deletePlan('A')).toBe(false);
  expect([pairs(), vm.isLoading]).toEqual([['AB'], false]);
});

it('moves a plan of the catalogue as a whole, so that it may reach into the next plan', async () => {
  const spans: Parameters<typeof check>[0] = { A: ['01-06', '03-02'], B: ['02-03', '03-16'], C: ['04-28', '06-08'] };
  const { vm, plan, move, pairs } = await check(spans, CustomPlanDiscipline.AdHocPlan);
  const dayOf = (name: string) => plan(name).end.format('YYYY-MM-DD');
  move('B', '03-24');
  // From 02-03 to 03-24 is seven weeks, which takes the end from 03-16 to 05-04, past C's start on
  // 04-28.
  expect([dayOf('B'), vm.isBatchDisabled]).toEqual(['2025-05-04', true]);
  move('B', '03-05');
  // 03-05 is a Wednesday, but whole weeks are counted between week starts. That makes four, and
  // the end falls on 04-13.
  expect([dayOf('B'), vm.isBatchDisabled, pairs()]).toEqual(['2025-04-13', false, ['AB']]);
});

// B ends on 04-27. A start on 04-19 leaves eight days and passes; 04-20 leaves seven and is an
// error. On 03-02 the start is valid, but shares A's last day.
it.each([
  { day: '02-03', isMoved: false, hasError: false, isDisabled: true },
  { day: '03-02', isMoved: true, hasError: false, isDisabled: true },
  { day: '04-19', isMoved: true, hasError: false, isDisabled: false },
  { day: '04-20', isMoved: true, hasError: true, isDisabled: true },
])('checks a start that is picked in Auckland for $day', async ({ day, isMoved, hasError, isDisabled }) => {
  const { vm, plan, move } = await check({ A: ['01-06', '03-02'], B: ['02-03', '04-27'] });
  move('B', day);
  // The exact instant is compared, so a day shifted by a local time zone would fail here.
  expect(plan('B').start.toISOString()).toBe(`2025-${day}T00:00:00.000Z`);
  expect([plan('B').hasChangedStartDate, !!plan('B').error, vm.isBatchDisabled]).toEqual([
    isMoved,
    hasError,
    isDisabled,
  ]);
});

/*
 * Drives TrainingPlansService over stored rows. openBrowser stores an ordinary and a masters tree
 * with one plan in each, then builds the service with a mocked web request and an online flag that
 * a test can flip. The tests that use it each open their own, so nothing carries over between
 * them. The last test needs no service and checks the figures of plans built by hand.
 */
import { durationOf, utcNow } from '@app/core/dates/DateTime';
import { ActivityType, ClientSupportLevel } from '@app/core/enumerations';
import { planCategoryTable, planTable } from '@app/data/tables/planTables';
import { workoutTable } from '@app/data/tables/workoutTables';
import { openDeviceAlone } from '@testing/storedRows';
import { expect, it, vi } from 'vitest';
import { type DbPlan, Plan } from './Plan';
import { IPlanCategoryServiceType, IPlanServiceType } from './planServices';
import { TrainingPlansService } from './TrainingPlansService';

/**
 * The id equals the sortOrder, and rides refer to the same number: ride(8, 2) falls in week(2).
 */
const week = (sortOrder: number) => ({ id: sortOrder, name: '', description: null, tips: null, sortOrder });
const ride = (id: number, inWeek = 1) => ({
  id,
  week: inWeek,
  dayOfWeek: 1,
  updated: utcNow(),
  clientSupportLevel: ClientSupportLevel.Default,
});

async function openBrowser() {
  const { store, container } = await openDeviceAlone();
  const [categories, plans] = [container.get(IPlanCategoryServiceType), container.get(IPlanServiceType)];
  // Ids from 11 up are the masters tree, each ten above its ordinary counterpart. Offroad, 3, has
  // no counterpart.
  await store(
    planCategoryTable,
    { id: 1, name: 'Specialty' },
    { id: 2, name: 'Triathlete', parentId: 1 },
    { id: 3, name: 'Offroad', parentId: 1 },
    { id: 4, name: 'Sprint', parentId: 2 },
    { id: 11, name: 'Specialty', isMasters: true },
    { id: 12, name: 'Triathlete', parentId: 11, isMasters: true },
    { id: 14, name: 'Sprint', parentId: 12, isMasters: true },
  );
  // Only plan 1 stores the link between the two. Plan 2 finds its original by searching for the
  // plan that points to it.
  await store(
    planTable,
    { id: 1, categoryId: 4, mastersEquivalentId: 2, weeks: [week(1), week(2)], workouts: [ride(7), ride(8, 2)] },
    { id: 2, categoryId: 14 },
  );
  // The two values differ, so that a week's total shows which ride it holds.
  await store(workoutTable, { id: 7, tss: 50 }, { id: 8, tss: 80 });
  // Has to follow the stores, so that the tests begin with services that must load these rows.
  categories.unloadService();
  plans.unloadService();
  plans.partialWorkoutService.unloadService();
  // The service gets this very object, so a test can take it offline after the service is built.
  const online = { isOnline: true };
  const getAdaptedAdHocPlan = vi.fn<() => Promise<Partial<DbPlan>>>();
  const browser = new TrainingPlansService(categories, plans, online, { getAdaptedAdHocPlan });
  return { browser, plans, online, getAdaptedAdHocPlan, store };
}

it('moves to the same discipline in the masters tree', async () => {
  const { browser } = await openBrowser();
  await browser.loadAndSetupPlans({ categoryType: 'specialty', subCategoryType: 'offroad' });
  // Offroad exists in the ordinary tree alone, so there is nothing to switch to.
  expect(browser.shouldShowMastersToggle).toBe(false);
  await browser.loadAndSetupPlans({ categoryType: 'specialty', subCategoryType: 'triathlete' });
  expect([browser.shouldShowMastersToggle, browser.isTriathlon]).toEqual([true, true]);

  await browser.updateMastersPlanCategory();
  expect(browser.category?.displayPhaseName).toBe('Masters Specialty Phase');
  // No "Phase" at the end, because this category has a parent.
  expect(browser.subCategory?.displayPhaseName).toBe('Masters Triathlete');
  // Plan 2 lies in category 14, below Masters Triathlete. Its originalEquivalentId comes from plan
  // 1, whose mastersEquivalentId is 2.
  expect(browser.phaseCategories.flatMap(({ id }) => browser.plans(id))).toMatchObject([
    { id: 2, isMasters: true, originalEquivalentId: 1 },
  ]);
});

it('forgets the phase alone, or all that was chosen', async () => {
  const { browser } = await openBrowser();
  const chosen = { subCategoryType: 'triathlete', isMasters: true };
  await browser.loadAndSetupPlans({ categoryType: 'specialty', ...chosen });
  browser.setSelectedPlan(await browser.getPlanById(2));
  browser.cleanUpCategory();
  // The discipline, the masters choice and the selected plan outlast cleanUpCategory. It takes
  // dispose to clear them.
  expect(browser).toMatchObject({ ...chosen, category: null, selectedPlan: { id: 2 } });
  browser.dispose();
  expect(browser).toMatchObject({ subCategoryType: null, isMasters: false, selectedPlan: null });
});

it('shows a phase that a synchronisation brings after it was asked for', async () => {
  const { browser, store } = await openBrowser();
  await browser.loadAndSetupPlans({ categoryType: 'base' });
  // No stored row is named Base yet. The service has to remember the request, since the test does
  // not ask again after the store.
  expect(browser.category).toBeNull();
  await store(planCategoryTable, { id: 20, name: 'Base' }, { id: 21, parentId: 20 });
  expect(browser.phaseCategories).toMatchObject([{ id: 21 }]);
  // A sub-category without plans is not enough.
  expect(browser.hasPlansInPhase).toBe(false);
  await store(planTable, { id: 30, categoryId: 21 });
  expect(browser.hasPlansInPhase).toBe(true);
});

it('is not left busy by a read that fails', async () => {
  const { browser, plans } = await openBrowser();
  browser.setSelectedPlan(await browser.getPlanById(1));
  // The spies come after getPlanById, so that the plan is read and selected before anything fails.
  // Each fails one call.
  vi.spyOn(plans, 'fetch').mockRejectedValueOnce(new Error('Disk'));
  vi.spyOn(plans.partialWorkoutService, 'batchGetByIds').mockRejectedValueOnce(new Error('Disk'));
  await expect(browser.loadAndSetupPlans({ categoryType: 'specialty' })).rejects.toThrow('Disk');
  await expect(browser.getWorkoutsForPlan()).rejects.toThrow('Disk');
  expect(browser.isLoadingWorkoutsForPlan).toBe(false);
});

it('shows the adapted plan, and the stock plan when the web service gives none', async () => {
  const { browser, online, getAdaptedAdHocPlan } = await openBrowser();
  // The totals tell the plans apart: the adapted one has a single week with ride 8, so [80], and
  // the stock one has rides 7 and 8 in two weeks, so [50, 80].
  const loads = async () => (await browser.getAdaptedPlan(1, true))?.weeks.map(({ tss }) => tss);
  getAdaptedAdHocPlan.mockResolvedValue({ id: 1, weeks: [week(1)], workouts: [ride(8)] });
  expect(await loads()).toEqual([80]);
  getAdaptedAdHocPlan.mockRejectedValueOnce(new Error('Refused'));
  expect(await loads()).toEqual([50, 80]);
  // The rejection held for one call, so the mock would answer with the adapted plan again. Getting
  // [50, 80] shows that its answer is not used offline.
  online.isOnline = false;
  expect(await loads()).toEqual([50, 80]);
  // Array elements are evaluated in order, so selectedPlan is read after the call for the unknown
  // plan has ended.
  expect([await browser.getAdaptedPlan(99), browser.selectedPlan]).toEqual([null, null]);
});

it('regroups the weeks of a plan that a synchronisation has changed', async () => {
  const { browser, plans } = await openBrowser();
  const plan = (await browser.getPlanById(1))!;
  // The rides swap weeks. They arrive as plain records, which the plan's setters turn into
  // PlanWorkout and PlanWeek objects.
  plans.updateFromSync(plan, { weeks: [week(1), week(2)], workouts: [ride(8), ride(7, 2)] });
  expect(plan.weeks.map(({ planWorkouts }) => planWorkouts.map(({ id }) => id))).toEqual([[8], [7]]);
});

it('works out the figures of a plan', () => {
  const swim = {
    id: 1,
    type: ActivityType.Swimming,
    name: '',
    description: null,
    week: 1,
    dayOfWeek: 0,
    distance: 900,
  };
  // Without a service the 45 rides have no summary: they count in ridesPerWeek but add nothing to
  // a week's duration or tss.
  const plan = new Plan({
    shortName: 'Low Volume II',
    totalTss: 3290,
    totalDuration: durationOf(50 * 3_600_000),
    weeks: [1, 2, 3, 4, 5, 6, 7, 8].map(week),
    workouts: Array.from({ length: 45 }, () => ride(7)),
    planActivities: [{ ...swim, _duration: 3600, intensityRating: 7 }],
  });
  // Over 8 weeks, 50 hours give 6.25, 3290 gives 411.25 and 45 rides with one swim give 5.75, each
  // rounded up to one decimal. The two capital I's make part 2.
  expect(plan).toMatchObject({ volume: 'Low', part: 2, hoursPerWeek: 6.3, tssPerWeek: 411.3, ridesPerWeek: 5.8 });
  // The swim alone counts here: 3600 seconds at rating 7.
  expect(plan.weeks[0]).toMatchObject({ durationInHours: 1, tss: 72 });
  expect(plan.planActivities[0]?.intensity).toBeCloseTo(86.35, 1);
  // Without weeks the average is 0 instead of a division by zero, and the missing short name is
  // read as an empty text.
  expect(new Plan({ totalTss: 100 })).toMatchObject({ volume: '', part: 0, tssPerWeek: 0 });
});

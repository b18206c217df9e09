/*
 * Checks the catalogue services from storage upwards: a test opens its own device, stores rows in
 * the tables, and reads the resulting entities through the services of that device's container.
 * The tests cover the tree of phases, the flags of a category, and the translated tips of a week.
 */
import { Locale } from '@app/core/enumerations';
import { planCategoryTable, planTable, planWeekTranslationTable } from '@app/data/tables/planTables';
import { onScreen } from '@testing/onScreen';
import { openDeviceAlone } from '@testing/storedRows';
import { when } from 'mobx';
import { expect, it } from 'vitest';
import { IPlanCategoryServiceType, IPlanServiceType } from './planServices';

it('arranges the catalogue as a tree below its phases', async () => {
  const { store, container } = await openDeviceAlone();
  const [categories, plans] = [container.get(IPlanCategoryServiceType), container.get(IPlanServiceType)];
  // Rows 1 and 2 share a name, but only row 2 is found as the phase, because the search wants a
  // parent of null and row 1 has 0. Build exists only for masters here, so the plain getter gives
  // null.
  await store(
    planCategoryTable,
    { id: 1, name: 'Base', parentId: 0 },
    { id: 2, name: 'Base' },
    { id: 3, name: 'Build', isMasters: true },
    { id: 4, parentId: 2, sortOrder: 2 },
    { id: 5, parentId: 2, sortOrder: 1 },
  );
  await store(
    planTable,
    { id: 1, name: 'Polarized Base', categoryId: 5, sortOrder: 2 },
    { id: 2, categoryId: 5, sortOrder: 1 },
  );

  expect([
    categories.basePhaseCategory?.id,
    categories.buildPhaseCategory,
    categories.mastersBuildPhaseCategory?.id,
  ]).toEqual([2, null, 3]);
  const children = categories.basePhaseCategory!.subCategories;
  // Both levels follow `sortOrder` and not the order of storing: category 5 stands before 4, and
  // plan 2 before 1.
  expect(children.map(({ id, plans: own }) => [id, own.map((plan) => plan.id)])).toEqual([
    [5, [2, 1]],
    [4, []],
  ]);
  const plan = plans.entities.get(1)!;
  expect([plan.category, plan.planPhase, plan.isPolarizedCategory]).toEqual([children[0], 'Base', true]);
});

// A category counts as triathlon by its own name or its parent's, but as a specialty phase only
// directly below Specialty.
it.each([
  ['Specialty', 'Triathlete', { isTriCategory: true, isSpecialtyPhase: true }],
  ['Triathlete', 'Long', { isTriCategory: true, isSpecialtyPhase: false }],
  ['Build', 'Half Triathlon', { isTriCategory: true, isSpecialtyPhase: false }],
  ['Specialty', 'Road', { isTriCategory: false, isSpecialtyPhase: true }],
])('knows of %s > %s: %o', async (parent, name, expected) => {
  const { store, container } = await openDeviceAlone();
  const categories = container.get(IPlanCategoryServiceType);
  await store(planCategoryTable, { id: 1, name: parent }, { id: 2, name, parentId: 1 });
  expect(categories.entities.get(2)).toMatchObject(expected);
});

it("shows a week's tips in the member's language once they have loaded", async () => {
  const { store, container } = await openDeviceAlone({ locale: Locale.German });
  const plans = container.get(IPlanServiceType);
  const week = { id: 9, name: '', description: '', tips: 'Rest well', sortOrder: 1 };
  await store(planTable, { id: 1, weeks: [week] });
  await store(planWeekTranslationTable, { id: 9, locale: Locale.German, tips: 'Gut erholen' });
  const shown = plans.entities.get(1)!.weeks[0]!;
  expect(onScreen(() => shown.displayTips)).toBe('Rest well');
  // The translation arrives after the first read, so the test waits for the observable text to
  // change.
  await when(() => shown.displayTips === 'Gut erholen');
});

/*
 * Takes an activity through its edit form and back: stored fields become form values, a typed TSS
 * is folded in, and the values become the edits of a save. The value of source decides whether the
 * form's estimate or the stored one goes into those edits. Most cases spread their changes over
 * what getInitialFormValues returns, and the fixtures are copies of run, so run itself stays
 * unchanged.
 */
import { durationOf } from '@app/core/dates/DateTime';
import { ActivityType, StressEstimateType } from '@app/core/enumerations';
import { changedFields } from '@app/domain/entities/changedFields';
import { expect, test } from 'vitest';
import {
  estimateFromTss,
  getInitialFormValues,
  toActivityEdits,
  tssOf,
  validateActivityForm,
} from './activityFormValues';

const { None, Tss, Uir } = StressEstimateType;
const HOUR = durationOf(3_600_000);
const run = {
  externalName: 'Run',
  notes: null,
  type: ActivityType.Running,
  ftp: null,
  isOtherActivity: false,
  useInTssScore: true,
  includeInPersonalRecords: true,
  stressEstimateType: None,
  stressEstimateValue: null,
};

test("a plan's estimate is shown, but not saved as the activity's own", () => {
  // The run has no estimate, so the plan's level 5 fills in and source becomes 'plan'. Over one
  // hour that level gives 56 TSS.
  const values = getInitialFormValues(run, { stressEstimateType: Uir, stressEstimateValue: 5 });
  expect(tssOf(values, HOUR)).toBe(56);
  expect(toActivityEdits(values, run)).toMatchObject({ stressEstimateType: None, stressEstimateValue: null });
});

test('renaming a swim leaves its estimate with the web service alone', () => {
  const swim = { ...run, isOtherActivity: true };
  // Strict equality also fails on a key that is present but undefined, so the estimate must be
  // absent altogether.
  expect(toActivityEdits({ ...getInitialFormValues(swim), name: 'Lake' }, swim)).toStrictEqual({
    name: 'Lake',
    notes: '',
  });
});

test.each([
  [56, Uir, 5, undefined],
  [105, Tss, 105, undefined],
  [null, None, null, undefined],
  [0, None, 0, 'TSS must be greater than zero'],
  [10_000, Tss, 10_000, 'TSS must be less than 10000'],
])('a typed TSS of %s reads back as it was typed', (typed, stressEstimateType, stressEstimateValue, error) => {
  // Without source 'rider', a typed 0 would be shown as null, validation would skip the TSS, and
  // the edits would carry the run's own estimate.
  const values = { ...getInitialFormValues(run), ...estimateFromTss(typed, HOUR), source: 'rider' as const };
  expect(tssOf(values, HOUR)).toBe(typed);
  expect(validateActivityForm(values, run).tss).toBe(error);
  expect(toActivityEdits(values, run)).toMatchObject({ stressEstimateType, stressEstimateValue });
});

test('a save sends only what the rider has changed, and an estimate always with its type', () => {
  const ride = { ...run, stressEstimateType: Uir, stressEstimateValue: 5 };
  const opened = getInitialFormValues(ride);
  const sent = (changes: object) =>
    changedFields(toActivityEdits({ ...opened, ...changes }, ride), toActivityEdits(opened, ride));
  expect(sent({ notes: 'Hot' })).toEqual({ notes: 'Hot' });
  // The type is Uir before and after; only the level moves from 5 to 8, yet both fields are
  // expected.
  const harder = { stressEstimateType: Uir, stressEstimateValue: 8 };
  expect(sent({ ...harder, source: 'rider' })).toEqual(harder);
});

test.each([
  ['', 'FTP must be greater than zero'],
  ['999', undefined],
  ['1000', 'FTP must be less than 1000'],
])('only a ride asks for an FTP, and "%s" gives the error %s', (ftp, error) => {
  const ride = { ...run, type: ActivityType.Cycling, ftp: 250 };
  const values = { ...getInitialFormValues(ride), ftp };
  // An empty text becomes the number 0, which is why it gets the "greater than zero" error.
  expect([validateActivityForm(values, ride).ftp, validateActivityForm(values, run).ftp]).toEqual([error, undefined]);
  expect(toActivityEdits(values, ride)).toMatchObject({ ftp: Number(ftp) });
});

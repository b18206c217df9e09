/*
 * Checks which plan phase, FTP and weight the header shows for given weeks, using one plan with
 * two blocks and a few dated readings. It also covers the two helpers beneath it: the one that
 * finds the block of a day and the ones that clean plan and phase names.
 */
import { dayIdOf, parseDay } from '@app/core/dates/StoredDay';
import { CustomPlanDiscipline } from '@app/core/enumerations';
import {
  adHocPlanVolumeFromPlanName,
  type CustomPlan,
  removeArchivedFromPhaseName,
  removeVolumeFromAdHocPlanName,
  transformBlockInfo,
} from '@app/domain/plans/custom/CustomPlan';
import { expect, test } from 'vitest';
import { headerContextAt, type TrainingRecords } from './headerContext';

const plan: CustomPlan = {
  id: 'plan',
  name: 'Spring',
  start: parseDay('2024-03-04'),
  end: parseDay('2024-04-28'),
  discipline: CustomPlanDiscipline.Gravel,
  volume: 1,
  plannedActivityGroupId: 'group',
  adHocPlanId: null,
};
const block = (title: string, day: string) => {
  const date = parseDay(day);
  return { title, date, customPlanBlockData: { id: plan.id, start: date } };
};
/**
 * The later block stands first, so the tests pass only if the code orders the blocks by date
 * itself.
 */
const blocks = [block('Build', '2024-04-01'), block('Base', '2024-03-04')];
/**
 * The newer FTP day also stands first, and two days hold two readings of which the last must win:
 * 250 rather than 240, and 70 rather than 700. The empty customPlanPhases makes the phase come
 * from the annotations.
 */
const records: TrainingRecords = {
  customPlans: [plan],
  customPlanPhases: [],
  annotations: blocks,
  fitnessThresholds: new Map([
    ['2024-04-04', [{ value: 240 }, { value: 250 }]],
    ['2024-02-01', [{ value: 200 }]],
  ]),
  memberWeights: new Map([['2024-03-01', [{ value: 700 }, { value: 70 }]]]),
  isMetric: false,
};

// In the week of 2 April the FTP is already 250, though it was set on the 4th, because readings up
// to the week's last day count. 250 / 70 kg gives 3.57, and 70 kg shows as 154.3 lbs. In June the
// plan is over, so the phase is gone while FTP and weight carry on.
test.each([
  ['2024-01-10', undefined, undefined, null, null],
  ['2024-02-07', undefined, 200, null, null],
  ['2024-03-06', 'Base', 200, 154.3, 2.86],
  ['2024-03-31', 'Base', 200, 154.3, 2.86],
  ['2024-04-02', 'Build', 250, 154.3, 3.57],
  ['2024-06-01', undefined, 250, 154.3, 3.57],
])('the header on %s shows what held in that week', (day, ...expected) => {
  const { phase, ftp, weight, wattsKg } = headerContextAt(parseDay(day), records);
  expect([phase?.name, ftp?.value, weight, wattsKg]).toEqual(expected);
});

// A block lasts until the day before the next one starts, so Base ends on 31 March. The last block
// ends with the plan, and a day before the first block has none.
test.each([
  ['2024-03-03', null],
  ['2024-03-31', ['Base', '2024-03-04', '2024-03-31']],
  ['2024-04-01', ['Build', '2024-04-01', '2024-04-28']],
])('the block of %s is %j', (day, expected) => {
  const block = transformBlockInfo(blocks, { endDate: plan.end }, parseDay(day));
  expect(block && [block.phase, dayIdOf(block.startDate), dayIdOf(block.endDate)]).toEqual(expected);
});

test('the names of plans and phases are cleaned for the header', () => {
  // The volume is split off only when the name has a single separator; the name with two stays
  // whole and yields null.
  const names = ['Base - Low', 'Base', 'Base - I - Low'];
  expect(names.map(removeVolumeFromAdHocPlanName)).toEqual(['Base', 'Base', 'Base - I - Low']);
  expect(names.map(adHocPlanVolumeFromPlanName)).toEqual(['Low', null, null]);
  expect(removeArchivedFromPhaseName('Old (Archived)  Build')).toBe('Build');
});

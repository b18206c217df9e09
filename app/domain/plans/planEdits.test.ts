/*
 * Checks what the plan editor reads from a plan, which requests it sends and in what order.
 * `planOf` builds a plan over the three blocks of `BLOCKS`, and `openEditor` makes an editor whose
 * services write their step names into one list. That list, banner title included, is what the
 * saving tests compare.
 */
import { utcNow } from '@app/core/dates/DateTime';
import { CustomPlanDiscipline, FtpEvaluationMode } from '@app/core/enumerations';
import { expect, it, vi } from 'vitest';
import { isTriathlon } from '../scheduling/PlanEvent';
import type { FetchedCustomPlan } from './IBlueprintService';
import { CustomPlanEditor, type PlanEdits } from './planEdits';

const { Gravel, OlympicTriathlon } = CustomPlanDiscipline;
const { Automatic, Testing } = FtpEvaluationMode;
const inWeeks = (weeks: number) => utcNow().add(weeks, 'weeks');
/** A block that has ended, one that is under way, and one to come. */
const BLOCKS = [-6, -2, 2].map((week) => ({ dates: { from: inWeeks(week), to: inWeeks(week + 4) } }));

/** Each letter is the first week of a block: masters, recovery or plain. */
function planOf(discipline: CustomPlanDiscipline, weeks = '---'): FetchedCustomPlan {
  return {
    StageEvents: [],
    Input: { name: 'Spring', ftpEvaluationMode: Testing, discipline, defaultVolume: 1, startDate: inWeeks(-6) },
    Weeks: BLOCKS.map(({ dates }, index) => ({
      WeekOf: dates.from.toISOString(),
      IsMasters: weeks[index] === 'm',
      IsRecoveryWeek: weeks[index] === 'r',
    })),
  };
}

function openEditor(failing?: string) {
  const steps: string[] = [];
  // A step is recorded before it settles, so one that fails still shows in the list.
  const step = (name: string) => () => {
    steps.push(name);
    return name === failing ? Promise.reject(new Error('Refused')) : Promise.resolve(true);
  };
  const edits: PlanEdits = {
    isTriPlan: ({ Input }) => isTriathlon(Input.discipline),
    convertPlanFieldsToSchedulingBlocks: () => BLOCKS,
    updateCustomPlanName: step('name'),
    updateCustomPlanFtpEvaluationMode: step('mode'),
    updateMastersPlan: step('masters'),
    updateMastersTriPlan: step('triathlon masters'),
  };
  // `value` gives undefined, so the announcement counts as not dismissed and a triathlon save adds
  // 'dismiss'.
  const settings = { value: vi.fn(), addOrUpdate: () => step('dismiss')().then(() => undefined) };
  const banner = { show: (title: string) => void steps.push(title) };
  return {
    steps,
    editor: new CustomPlanEditor(() => edits, { syncCustomPlanPhases: step('phases') }, settings, banner),
  };
}

// The first block has ended and does not count. For Gravel, '-mr' is on because recovery counts
// like masters, and 'm-m' is off because of its plain middle block. The triathlon looks at the
// third block alone, and there 'r' is not enough.
it.each([
  [Gravel, '-mr', true],
  [Gravel, 'm-m', false],
  [OlympicTriathlon, '--m', true],
  [OlympicTriathlon, 'mmr', false],
])('the masters switch of discipline %i with the blocks %s starts at %s', (discipline, weeks, expected) => {
  expect(openEditor().editor.valuesOf(planOf(discipline, weeks)).isMastersPlan).toBe(expected);
});

// The plan starts as 'Spring' with mode Testing. A new name alone sends 'name'; with another mode
// as well, 'mode' carries both. The triathlon row changes neither, yet 'mode' is still sent.
it.each([
  [Gravel, 'Summer', Testing, ['name', 'masters', 'phases', 'Your plan has been updated!']],
  [Gravel, 'Summer', Automatic, ['mode', 'masters', 'phases', 'Your plan has been updated!']],
  [
    OlympicTriathlon,
    'Spring',
    Testing,
    ['mode', 'triathlon masters', 'phases', 'dismiss', 'Plan updated beginning after next recovery week.'],
  ],
])('saving discipline %i as %s with mode %i', async (discipline, name, ftpEvaluationMode, expected) => {
  const { editor, steps } = openEditor();
  await editor.save('plan', planOf(discipline), { name, ftpEvaluationMode, isMastersPlan: true });
  expect(steps).toEqual(expected);
});

it('nothing follows a request that failed', async () => {
  const { editor, steps } = openEditor('name');
  const saving = editor.save('plan', planOf(Gravel), {
    name: 'Summer',
    ftpEvaluationMode: Testing,
    isMastersPlan: true,
  });
  await expect(saving).rejects.toThrow('Refused');
  expect(steps).toEqual(['name']);
});

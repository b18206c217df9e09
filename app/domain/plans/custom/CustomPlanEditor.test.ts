import { utcNow } from '@app/core/dates/DateTime';
import { parseDay } from '@app/core/dates/StoredDay';
import { CustomPlanDiscipline, FtpEvaluationMode } from '@app/core/enumerations';
import { planInput, previewWeek } from '@testing/planPreviews';
import moment from 'moment-timezone';
import { afterEach, expect, it, vi } from 'vitest';
import { CustomPlanEditor, type PlanEdits } from './CustomPlanEditor';
import type { BlueprintFetchResult, PreviewedPlan } from './PlanPreview';

// Restores the clock and zone even after a failed expectation, so that no later test inherits
// them.
afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllEnvs();
});

const { Gravel, OlympicTriathlon } = CustomPlanDiscipline;
const { Automatic, Testing } = FtpEvaluationMode;
const inWeeks = (weeks: number) => utcNow().startOf('isoWeek').add(weeks, 'weeks').format('YYYY-MM-DD');
/** A block that has ended, one that is under way, and one to come. */
const PHASES = [-8, -2, 4].map((week) => ({ Start: inWeeks(week), End: inWeeks(week + 5), PlanName: '' }));

/** Each letter is the first week of a block: masters, recovery or plain. */
function planOf(discipline: CustomPlanDiscipline, weeks = '---'): PreviewedPlan {
  // With `-mr` the ended block is plain, the present one masters and the coming one recovery. A
  // block is given a single week, so `r` makes it recovery throughout.
  return {
    Input: planInput({ discipline }),
    Phases: PHASES,
    PlanOptions: {},
    Weeks: PHASES.map(({ Start }, index) =>
      previewWeek(Start, {}, { IsMasters: weeks[index] === 'm', IsRecoveryWeek: weeks[index] === 'r' }),
    ),
  };
}

interface Circumstances {
  readonly failing?: string;
  readonly timezoneId?: string;
  /** The plan as the web service has it. */
  readonly stored?: PreviewedPlan;
}

function openEditor({ failing, timezoneId = 'UTC', stored = planOf(Gravel) }: Circumstances = {}) {
  const steps: string[] = [];
  // The name is noted before the refusal, so a failed request still shows up in `steps`.
  const step = (name: string) => () => {
    steps.push(name);
    return name === failing ? Promise.reject(new Error('Refused')) : Promise.resolve();
  };
  const edits = {
    fetchLatestPlan: () => Promise.resolve(stored as BlueprintFetchResult),
    updateCustomPlanName: step('name'),
    updateCustomPlanFtpEvaluationMode: step('mode'),
    updateMastersPlan: step('masters'),
    updateMastersTriPlan: step('triathlon masters'),
  } satisfies PlanEdits;
  // `value` gives undefined, so the announcement counts as not yet dismissed and a triathlon save
  // records `dismiss`.
  const settings = { value: vi.fn(), addOrUpdate: step('dismiss') };
  const banner = { show: (title: string) => void steps.push(title) };
  return {
    steps,
    edits,
    editor: new CustomPlanEditor(edits, settings, banner, { timezoneId }),
  };
}

// For Gravel the ended block is ignored: in `m-m` the plain present block decides, and `-rr`
// leaves only recovery, so the input's own value stands. For a triathlon only the third block
// counts, and recovery does not pass for masters there.
it.each([
  [Gravel, '-mr', true],
  [Gravel, 'm-m', false],
  [Gravel, '-rr', false],
  [OlympicTriathlon, '--m', true],
  [OlympicTriathlon, 'mmr', false],
])('the masters switch of discipline %i with the blocks %s starts at %s', (discipline, weeks, expected) => {
  expect(openEditor().editor.valuesOf(planOf(discipline, weeks)).isMastersPlan).toBe(expected);
});

it('a block that begins tomorrow by UTC is still the next one on a device where it is Monday already', () => {
  vi.stubEnv('TZ', 'Asia/Tokyo');
  // Sunday 20:00 by UTC is Monday 05:00 in Tokyo. The member's zone is UTC, so the block still
  // lies ahead; by the device's date it would have begun and no longer decide.
  vi.setSystemTime(moment.utc(inWeeks(4)).subtract(4, 'hours').valueOf());
  expect(openEditor().editor.valuesOf(planOf(OlympicTriathlon, '--m')).isMastersPlan).toBe(true);
});

// The first and last rows tell the zones apart. Monday 00:30 in Auckland is Sunday 05:30 in Los
// Angeles, and Sunday 23:30 in Los Angeles is Monday 18:30 in Auckland.
it.each([
  ['Pacific/Auckland', 'America/Los_Angeles', '2024-06-10T00:30', true],
  ['Pacific/Auckland', 'America/Los_Angeles', '2024-06-09T23:30', false],
  ['America/Los_Angeles', 'Pacific/Auckland', '2024-06-10T00:30', true],
  ['America/Los_Angeles', 'Pacific/Auckland', '2024-06-09T23:30', false],
])(
  'a plan from Monday, 10 June is under way in %s, on a device in %s, at %s: %s',
  (timezoneId, device, now, expected) => {
    vi.stubEnv('TZ', device);
    vi.setSystemTime(moment.tz(now, timezoneId).valueOf());
    const plan = { ...planOf(Gravel), Input: planInput({ startDate: parseDay('2024-06-10') }) };
    expect(openEditor({ timezoneId }).editor.isUnderWay(plan)).toBe(expected);
  },
);

// A new name alone goes out as a rename, while a new mode takes the name along in its input. With
// neither changed the mode request is still sent, and only then does a triathlon plan get the
// message about the recovery week.
it.each([
  [Gravel, 'Summer', Testing, ['name', 'masters', 'Your plan has been updated!']],
  [Gravel, 'Summer', Automatic, ['mode', 'masters', 'Your plan has been updated!']],
  [
    OlympicTriathlon,
    'Spring',
    Testing,
    ['mode', 'triathlon masters', 'dismiss', 'Plan updated beginning after next recovery week.'],
  ],
])('saving discipline %i as %s with mode %i', async (discipline, name, ftpEvaluationMode, expected) => {
  const { editor, steps } = openEditor({ stored: planOf(discipline) });
  const opened = editor.valuesOf(planOf(discipline));
  await editor.save('plan', { name, ftpEvaluationMode, isMastersPlan: true }, [opened]);
  expect(steps).toEqual(expected);
});

it('nothing follows a request that failed', async () => {
  const { editor, steps } = openEditor({ failing: 'name' });
  const values = { name: 'Summer', ftpEvaluationMode: Testing, isMastersPlan: true };
  const saving = editor.save('plan', values, [editor.valuesOf(planOf(Gravel))]);
  await expect(saving).rejects.toThrow('Refused');
  expect(steps).toEqual(['name']);
});

// The form opened without masters and the rider did not touch the switch, so its value comes from
// the freshly fetched plan, where it is on.
it('renaming a plan leaves the masters version that was chosen on another device meanwhile', async () => {
  const { editor, edits } = openEditor({ stored: planOf(Gravel, 'mmm') });
  const masters = vi.spyOn(edits, 'updateMastersPlan');
  const opened = editor.valuesOf(planOf(Gravel));
  await editor.save('plan', { ...opened, name: 'Summer' }, [opened]);
  expect(masters).toHaveBeenCalledWith(
    expect.objectContaining({ plan: { Input: expect.objectContaining({ name: 'Summer', useMastersPlan: true }) } }),
  );
});

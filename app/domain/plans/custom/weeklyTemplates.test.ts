/*
 * Follows preview weeks on their way into weekly templates: they are sorted, cut into blocks,
 * condensed into a few activities a weekday, edited through the reducer and read back with the
 * rider's settings. The preview helpers fill in what a case leaves out, so a case states just the
 * fields that matter to it. Rides in fixed past weeks still give a length, because past rides
 * count when none lies ahead.
 */
import { dayIdOf, getStartOfWeek, parseDay, todayOf } from '@app/core/dates/StoredDay';
import {
  ActivityType,
  CustomPlanDiscipline,
  CustomPlanPhase,
  OpenType,
  PlanItemType,
  WeekDay,
} from '@app/core/enumerations';
import { RAMP_TEST_ID, TWENTY_MINUTE_FTP_TEST_ID } from '@app/core/training/workoutIds';
import { planInput, previewItem, previewWeek } from '@testing/planPreviews';
import { expect, it } from 'vitest';
import { withBlockChange } from './blockChanges';
import { getBlockDates, getPlanBlocks } from './planBlocks';
import type { PreviewWeek } from './PlanPreview';
import {
  createSchedulingActivity,
  createSchedulingBlock,
  getSchedulingActivitiesCount,
  getSchedulingActivityById,
  type SchedulingActivity,
  schedulingBlockReducer,
  toTrainingDays,
} from './SchedulingBlock';
import { convertFetchedPlanToSchedulingBlocks, convertPlanPreviewToDefaultSchedulingBlock } from './weeklyTemplates';

const { Base1, Base2, Build } = CustomPlanPhase;
const swim = previewItem({ ActivityType: ActivityType.Swimming, Distance: 1500, IntensityRating: 4 });
const run = previewItem({ ActivityType: ActivityType.Running, Duration: 1800, IntensityRating: 8 });
/**
 * A swim is measured by distance and has no duration, hence the null.
 */
const minutesOf = ({ duration }: SchedulingActivity) =>
  duration ? [duration.min.asMinutes(), duration.max.asMinutes()] : null;
const cyclist = { isTriPlan: false, isMasters: false };

it('cuts weeks that arrive out of order into numbered runs of one phase', () => {
  const phases = { '01-27': Base2, '01-06': Base1, '01-20': Build, '01-13': Base1 };
  // The keys keep their written order, so the weeks arrive as 27, 6, 20 and 13 January. Base1 and
  // Base2 make separate runs but share one count, which is why the last block is the second base
  // phase.
  const Weeks = Object.entries(phases).map(([day, Phase]) => previewWeek(`2025-${day}`, {}, { Template: { Phase } }));
  expect(getPlanBlocks({ Weeks }).map(({ title, dates }) => [title, dayIdOf(dates.from), dates.length])).toEqual([
    ['Base Phase 1', '2025-01-06', 2],
    ['Build Phase 1', '2025-01-20', 1],
    ['Base Phase 2', '2025-01-27', 1],
  ]);
});

it.each(['', 'Z', '+13:00', '-08:00'])(
  'reads the days of a phase as they are written, with the offset "%s"',
  (zone) => {
    // The phase covers the middle week only. If an offset shifted its start to Sunday the 12th or
    // its end to Monday the 20th, snapping to whole weeks would pull in a neighbouring week.
    const Weeks = ['2025-01-06', '2025-01-13', '2025-01-20'].map((monday) => previewWeek(monday));
    const Phases = [{ Start: `2025-01-13T00:00:00${zone}`, End: `2025-01-19T23:00:00${zone}`, PlanName: '' }];
    expect(getPlanBlocks({ Weeks, Phases }).map(({ weeks }) => weeks)).toEqual([[Weeks[1]]]);
  },
);

it('condenses a weekday into a swim, a ride and a run, without openers and long tests', () => {
  const Weeks = [
    previewWeek('2025-01-06', {
      Tuesday: [run, previewItem({ Id: RAMP_TEST_ID, Duration: 25, IntensityFactor: 86 }), swim],
      Friday: [previewItem({}, { Type: PlanItemType.Opener }), previewItem({ Id: TWENTY_MINUTE_FTP_TEST_ID })],
    }),
    previewWeek('2025-01-13', { Tuesday: [previewItem({ Duration: 90, IntensityFactor: 87, IsOutside: true })] }),
  ];
  const { tuesday, friday } = convertPlanPreviewToDefaultSchedulingBlock(
    { Weeks },
    { ...cyclist, isTriPlan: true },
  ).weekdays;
  expect(friday).toEqual([]);
  // The ramp test stands in for a ride but gives no length beside a real one, so 90 minutes remain
  // of 25 and 90. The template for the whole plan is rated by its first ride, here the test with
  // 86. The run's 1800 seconds make 30 minutes.
  expect(tuesday.map((each) => [each.difficulty, minutesOf(each)])).toEqual([
    ['Moderate', null],
    ['Moderate', [90, 90]],
    ['Difficult', [30, 30]],
  ]);
  // Taken from the second ride, since the first is a test.
  expect(tuesday[1]!.isOutside).toBe(true);

  const Input = planInput({ discipline: CustomPlanDiscipline.SprintTriathlon });
  const [block] = convertFetchedPlanToSchedulingBlocks({ Input, Weeks, PlanOptions: {} });
  // The template of a block is rated by its hardest ride, so 87 counts here instead of 86.
  expect(block!.weekdays.tuesday[1]!.difficulty).toBe('Difficult');
});

it('shows how long the rides still to come are', () => {
  // The weeks are laid around today, because only rides from today on count. With the rides on
  // Sunday, that of the current week is never past, whichever day the test runs.
  const monday = getStartOfWeek(todayOf());
  const week = (position: number, minutes: number, fields: Partial<PreviewWeek> = {}, id = 1) => {
    const ride = previewItem({ Id: id, Duration: minutes });
    return previewWeek(dayIdOf(monday.clone().add(position, 'weeks')), { Sunday: [ride] }, fields);
  };
  const Weeks = [
    week(-1, 65),
    week(0, 25, {}, RAMP_TEST_ID),
    week(1, 105),
    week(2, 150),
    week(3, 60, { IsRecoveryWeek: true }),
  ];
  const blockOf = (weeks: PreviewWeek[]) =>
    convertFetchedPlanToSchedulingBlocks({ Input: planInput(), Weeks: weeks, PlanOptions: {} })[0]!.weekdays;
  // Of 65, 25, 105, 150 and 60 minutes, the first is past, the second is a test and the last falls
  // in a recovery week.
  expect(blockOf(Weeks).sunday.map(minutesOf)).toEqual([[105, 150]]);
  // With nothing still to come, the filter for coming rides would leave an empty list, so it is
  // passed over and the past ride counts.
  expect(blockOf(Weeks.slice(0, 1)).sunday.map(minutesOf)).toEqual([[65, 65]]);
});

it.each([
  ['Endurance', "a beginner's base", false],
  ['HardIntervals', 'a plan that begins with a race week', true],
])('calls Thursday %s in %s', (difficulty, _, isSecondHard) => {
  const week = (monday: string, IsHard = true, PlanId = 1) =>
    previewWeek(monday, { Thursday: [previewItem({}, { IsHard })] }, { PlanId });
  // The third week is hard but belongs to another plan, so it must not make Thursday hard. Only a
  // hard ride in a week with the first ride's plan id does.
  const Weeks = [week('2025-01-06', false), week('2025-01-13', isSecondHard), week('2025-01-20', true, 2)];
  const { thursday } = convertPlanPreviewToDefaultSchedulingBlock({ Weeks }, cyclist).weekdays;
  expect(thursday[0]!.difficulty).toBe(difficulty);
});

it('a day takes three activities, and refuses a fourth', () => {
  const weekday = 'monday';
  const [first, ...more] = [1, 2, 3, 4].map(() => createSchedulingActivity());
  const start = schedulingBlockReducer(createSchedulingBlock(), {
    type: 'set-scheduling-activities',
    weekday,
    schedulingActivities: [first!],
  });
  // The first activity is set and the other three are added one by one. The last of them must
  // leave the day as it was.
  const full = more.reduce(
    (block, schedulingActivity) =>
      schedulingBlockReducer(block, { type: 'add-scheduling-activity', weekday, schedulingActivity }),
    start,
  );
  expect(full.weekdays.monday).toEqual([first, more[0], more[1]]);
});

it('reads back the week that a rider has arranged, each sport with its own settings', () => {
  const stock = previewWeek('2025-01-06', { Tuesday: [previewItem()], Wednesday: [run] });
  const block = convertPlanPreviewToDefaultSchedulingBlock({ Weeks: [stock] }, cyclist);
  const schedulingActivityId = block.weekdays.tuesday[0]!.id;
  // A move to the same day must return the very same object, not an equal copy.
  expect(schedulingBlockReducer(block, { type: 'move-scheduling-activity', schedulingActivityId, to: 'tuesday' })).toBe(
    block,
  );
  const moved = schedulingBlockReducer(block, {
    type: 'move-scheduling-activity',
    schedulingActivityId,
    to: 'wednesday',
  });
  const props = { preferredDuration: 90, openType: OpenType.GroupRide };
  const arranged = schedulingBlockReducer(moved, {
    type: 'update-scheduling-activity',
    weekday: 'wednesday',
    schedulingActivityId,
    props,
  });
  expect(getSchedulingActivityById(arranged, schedulingActivityId)).toMatchObject(props);
  expect(getSchedulingActivityById(arranged, 'another')).toBeUndefined();
  expect(getSchedulingActivitiesCount(arranged)).toBe(2);

  const Input = planInput({ defaultTrainingDays: toTrainingDays(arranged) });
  // The plan now comes back with the ride on Wednesday, while its setting day still names Tuesday.
  // The difficulty follows that day, and the rider's settings are matched to the ride and the run
  // by sport.
  const Weeks = [
    previewWeek('2025-01-06', {
      Wednesday: [run, previewItem({}, { PlanSettingDay: { DayOfWeek: WeekDay.Tuesday } })],
    }),
  ];
  expect(convertFetchedPlanToSchedulingBlocks({ Input, Weeks, PlanOptions: {} })[0]!.weekdays.wednesday).toMatchObject([
    { type: ActivityType.Cycling, originalWeekday: WeekDay.Tuesday, difficulty: 'HardIntervals', ...props },
    { type: ActivityType.Running, originalWeekday: WeekDay.Wednesday, preferredDuration: null },
  ]);
});

it.each([
  [CustomPlanDiscipline.Gravel, []],
  [CustomPlanDiscipline.SprintTriathlon, [7]],
])('a masters block of discipline %i that changes its volume twice keeps the plan choices %j', (discipline, kept) => {
  const dates = getBlockDates(parseDay('2025-01-06'), parseDay('2025-01-27'));
  // Each change is applied to the result of the one before, on the same block. The first volume
  // change drops plan 7, except for a triathlon on a masters plan.
  const input = [{ planId: 7 }, { volume: 0 }, { volume: 2 }].reduce(
    (edited, change) => withBlockChange(edited, change, dates),
    planInput({ discipline, useMastersPlan: true }),
  );
  const lists = [input.planChanges, input.volumeChanges, input.trainingDayChanges];
  // The second volume replaces the first instead of joining it. The training days stay a single
  // null entry, since every one of these changes resets them for the same dates.
  expect(lists.map((changes) => changes.map(({ change }) => change))).toEqual([kept, [2], [null]]);
});

/*
 * Drafts plans from a few input fields and checks them against the training rules: how weeks of
 * load, recovery, taper and race follow each other, what a day may hold, what the weekly tips say
 * and how load grows. Fields pass through readPlanInput; blocksOf then gives the outline of weeks
 * and draftPlan the dated sessions. Nothing is mocked, so a change to the catalogue of plans or
 * workouts can fail a test here too. Many tests gather offenders in a list and expect it to be
 * empty, so that a failure shows the bad cases together.
 */
import {
  ActivityType,
  AnnotationTypes,
  CustomPlanDiscipline as Discipline,
  CustomPlanPhase,
  CustomPlanVolume,
  OpenType,
  ProgressionId,
} from '@app/core/enumerations';
import { sumBy } from '@app/core/tools/numbers';
import { PROGRESSION_ORDER } from '@app/core/training/levels';
import { isOpenerTypeId, OUTSIDE_WORKOUT_TYPE_ID, RAMP_TEST_ID } from '@app/core/training/workoutIds';
import { isDeepStrictEqual } from 'node:util';
import { describe, expect, it } from 'vitest';
import { planCatalogue } from '../../assets/plans/catalogue';
import { zoneStart } from '../../assets/workouts/rateCourse';
import { addDays, daysBetween } from '../calendar/days';
import type { ChosenRide } from '../catalogue/planWorkouts';
import { targetsOfWorkout } from '../catalogue/workouts';
import { type Block, blocksOf } from './blocks';
import { type CustomPlan, endOf } from './CustomPlan';
import { type Draft, draftPlan, isRide } from './draftPlan';
import { afterRiddenWeeks, withStart, withTriathlonMasters } from './editPlan';
import { readPlanInput } from './planInput';
import { annotationsOfPlan } from './planRows';
import { easyRide } from './rides';

/**
 * A Monday. Weeks and weekdays count from zero, so day(1, 2) is the Wednesday of the second week,
 * and a race in week 27 makes a plan of 28 weeks.
 */
const START = '2027-01-04T00:00:00.000Z';
const day = (week: number, weekday = 0) => addDays(START, 7 * week + weekday);
const race = (week: number, weekday = 6, discipline = Discipline.RollingRoadRace) => ({
  id: `race-${week}-${weekday}`,
  date: day(week, weekday),
  discipline,
});
/**
 * The given fields come last and win, so a test can move the start or set another experience.
 */
const inputOf = (fields: object) => readPlanInput({ startDate: START, experienceLevel: 2, ...fields });

/**
 * Gives the rider the same level in each zone. The basis has no raceBefore, so no race from before
 * the plan keeps its first days free or easy.
 */
function draft(fields: object, level = 4): Draft {
  const levels = Object.fromEntries(PROGRESSION_ORDER.map((zone) => [zone, level]));
  return draftPlan({ input: inputOf(fields), basis: { day: START, levels } });
}

/**
 * Goes by the week that a ride belongs to, not by its date. Dropped rides are not among the
 * sessions, and runs and swims are filtered out.
 */
const ridesIn = ({ sessions }: Draft, week: number) =>
  sessions.filter(isRide).filter((ride) => ride.week.monday === day(week));

/** A letter a day: hard, easy, opener, test or nothing. */
const shapeOf = (plan: Draft, week: number) =>
  Array.from({ length: 7 }, (_, weekday) => {
    const ride = ridesIn(plan, week).find(({ date }) => date === day(week, weekday));
    if (!ride) return '-';
    // Has to come before the look at isHard: a test takes over the place of a hard ride and keeps
    // its isHard, so it would otherwise show as H. An opener is not hard and would show as e.
    if (ride.workout.id === RAMP_TEST_ID) return 'T';
    return isOpenerTypeId(ride.workout.type) ? 'o' : ride.isHard ? 'H' : 'e';
  }).join('');

describe('phases', () => {
  const LETTERS = { load: 'L', recovery: 'r', taper: 't', race: 'X' };
  // Writes a block as its phase and a letter a week: "Specialty LLtX" has two weeks of load, a
  // taper and the race week.
  const outline = (fields: object) =>
    blocksOf(inputOf(fields))
      .map(({ plan, weeks }) => `${CustomPlanPhase[plan.phase]} ${weeks.map(({ kind }) => LETTERS[kind]).join('')}`)
      .join(', ');
  const triathlonIn = (week: number) => ({
    discipline: Discipline.OlympicTriathlon,
    aEvents: [race(week, 6, Discipline.OlympicTriathlon)],
    useMastersPlan: true,
  });
  /** Earlier versions marked so until when a plan was no masters plan, but only with the usual plan for the goal. */
  const ordinaryUntil = (week: number, name: string) => {
    const { id } = planCatalogue.plans.find((plan) => plan.name.startsWith(name))!;
    return { planChanges: [{ start: day(0), end: day(week), change: id }] };
  };

  // The letters of a row add up to the length of the plan: a race in week 15 gives 16. A race on a
  // Tuesday, as in week 4, makes the week before it a race week too. The last two rows differ in
  // the plan they name: the long build leaves the outline as it is without a change, the short one
  // turns the first block into Base2.
  it.each([
    [{ aEvents: [race(27)] }, 'Base1 LLLr, Base2 LLLr, Base3 LLLr, Build LLLrLLLr, Specialty LLLrLLtX'],
    [{ aEvents: [race(15)], experienceLevel: 1 }, 'Base1 LLLr, Base2 LLLr, Build LLLr, Specialty LLtX'],
    [{ aEvents: [race(15)], experienceLevel: 3 }, 'Base3 LLLr, Build LLLrLLLr, Specialty LLtX'],
    [{ aEvents: [race(0)] }, 'Specialty X'],
    [{ aEvents: [race(4, 1)] }, 'Specialty LLtXX'],
    [{ aEvents: [race(3), race(12)] }, 'Specialty LLtXr, Build LLLr, Specialty LLtX'],
    [{ noGoalEvents: { end: day(7) } }, 'Build LLLr, Specialty LLLr'],
    [{ aEvents: [race(12)] }, 'Base2 LLLr, Build LLLr, Specialty LLLtX'],
    [{ aEvents: [race(5)] }, 'Specialty LLrLtX'],
    [{ noGoalEvents: { end: day(4) } }, 'Specialty LLrLL'],
    [triathlonIn(23), 'Base2 LLLr, Base3 LLLr, Build LLrLLrLLr, Specialty LLrLLtX'],
    [triathlonIn(15), 'Base2 LLr, Build LLrLLr, Specialty LLrLLtX'],
    [triathlonIn(10), 'Build LLLrLLr, Specialty LLtX'],
    [{ ...triathlonIn(10), ...ordinaryUntil(6, 'Long Triathlon Build') }, 'Build LLLrLLr, Specialty LLtX'],
    [{ ...triathlonIn(10), ...ordinaryUntil(3, 'Short Triathlon Build') }, 'Base2 LLLr, Build LLr, Specialty LLtX'],
  ])('%j', (fields, expected) => expect(outline(fields)).toBe(expected));

  it('cover every week once and begin with work, at any length', () => {
    for (const kind of [{}, { experienceLevel: 1 }, { useMastersPlan: true }, triathlonIn(23)]) {
      for (let last = 0; last < 110; last++) {
        // Adds a second A race about halfway, on a changing weekday: for last = 9 it lies on the
        // Wednesday of week 4, before the goal on the Sunday of week 9.
        const blocks = blocksOf(inputOf({ ...kind, aEvents: [race(last >> 1, last % 7), race(last)] }));
        const weeks = blocks.flatMap((block) => block.weeks);
        expect(weeks.map(({ monday }) => monday)).toEqual(Array.from({ length: last + 1 }, (_, week) => day(week)));
        expect(blocks.map((block) => block.weeks[0]!.kind)).not.toContain('recovery');
        // Forbids four weeks of load in a row, two recovery weeks in a row, and a single week of
        // load before a recovery week at the start or right after another recovery.
        expect(weeks.map((week) => LETTERS[week.kind]).join('')).not.toMatch(/L{4}|rr|(^|r)Lr/);
      }
    }
  });

  it('goes on from the weeks that were ridden when the race moves', () => {
    const inputFor = (week: number) => inputOf({ aEvents: [race(week)] });
    const kindsOf = (input: ReturnType<typeof inputOf>) =>
      blocksOf(input).flatMap(({ weeks }) => weeks.map(({ kind }) => LETTERS[kind]));
    const spoilt: string[] = [];
    for (let week = 8; week <= 30; week++) {
      const before = { input: inputFor(week) } as CustomPlan;
      // At least one week has been ridden, and the edit comes on a Wednesday no later than two
      // weeks before the race week.
      for (let today = 1; today < week - 1; today++) {
        for (const moved of [-3, -2, -1, 0, 1, 2, 3].map((weeks) => week + weeks).filter((goal) => goal > today)) {
          const after = afterRiddenWeeks(before, inputFor(moved), day(today, 2));
          // What the rider really goes through: the weeks before the edit from the old plan, the
          // week of the edit and later ones from the new. A race that has not moved must leave
          // this the same as the old plan.
          const lived = [...kindsOf(before.input).slice(0, today), ...kindsOf(after).slice(today)].join('');
          if (/LLLL|rr/.test(lived) || (moved === week && lived !== kindsOf(before.input).join(''))) spoilt.push(lived);
        }
      }
    }
    expect(spoilt).toEqual([]);
  });

  it.each([
    ['was edited', {}, (plan: CustomPlan) => ({ ...plan, input: afterRiddenWeeks(plan, plan.input, day(3, 2)) })],
    ['was turned', triathlonIn(19), (plan: CustomPlan) => withTriathlonMasters(plan, false, day(0, 1))],
  ])('follow each other as in a new plan when the start of one that %s moves', (_, fields, change) => {
    const goal = { aEvents: [race(19)], ...fields };
    // The plan is changed first and its start moved two weeks on afterwards. Traces of the first
    // change must not survive this, so the blocks have to equal those of a new input with the same
    // start and masters setting.
    const { input } = withStart(change({ input: inputOf(goal), end: day(19, 6) } as CustomPlan), day(2));
    const { startDate, useMastersPlan } = input;
    expect(blocksOf(input)).toEqual(blocksOf(inputOf({ ...goal, startDate, useMastersPlan })));
  });

  it('stay as they are when a triathlon plan that was turned to masters, and back, is saved without a change', () => {
    const spoilt: string[] = [];
    for (let goal = 10; goal <= 28; goal++) {
      const { useMastersPlan: _, ...fields } = triathlonIn(goal);
      let plan = { input: inputOf(fields) } as CustomPlan;
      // Turns masters on, off and on in weeks 1, 5 and 9, and saves in the three weeks after each
      // turn. The plan is carried from save to save, so small shifts would add up and show.
      for (const [week, isMasters] of [true, false, true].entries()) {
        plan = withTriathlonMasters(plan, isMasters, day(1 + 4 * week, 2));
        for (const today of [2, 3, 4].map((later) => day(later + 4 * week, 2))) {
          const input = afterRiddenWeeks(plan, { ...plan.input, recoveryWeeks: null }, today);
          if (!isDeepStrictEqual(blocksOf(input), blocksOf(plan.input))) spoilt.push(`${goal} ${today}`);
          plan = { ...plan, input };
        }
      }
    }
    expect(spoilt).toEqual([]);
  });

  it('keep the plan that a triathlete has chosen for the present block when masters is turned on and off again', () => {
    const { id, name } = planCatalogue.plans.find((plan) => plan.name.startsWith('Long Triathlon Build'))!;
    const planChanges = [{ start: day(8), end: day(14), change: id }];
    const plan = { input: inputOf({ ...triathlonIn(18), useMastersPlan: false, planChanges }) } as CustomPlan;
    // Both turns happen on the Tuesday of week 8, within the block whose plan was chosen.
    const turned = [true, false].reduce(
      (before, isMasters) => withTriathlonMasters(before, isMasters, day(8, 1)),
      plan,
    );
    expect(blocksOf(turned.input)[2]!.plan.name).toBe(name);
  });
});

describe('days', () => {
  const season = { defaultVolume: CustomPlanVolume.Mid, useOpeners: true, aEvents: [race(19)] };
  // Four days, Friday to Monday. As time off this is below the five of a long break, so no easy
  // days follow. As an illness it brings as many easy days as it lasted, Tuesday to Friday, which
  // turns "-HeH-He" into "-eee-He".
  const off = (typeId: AnnotationTypes) => ({
    vacations: [{ id: 'off', startDate: day(0, 4), endDate: day(1), typeId }],
  });

  // With the B race on Saturday, Friday to Sunday are free and Thursday is easy: Thursday's H
  // becomes e, and the opener may still lie on Friday. A start on Wednesday frees Monday and
  // Tuesday, so the test falls on Thursday, the first hard ride left. In week 16 the test is left
  // out, because Tuesday is only 26 days before the race and 28 are needed.
  it.each([
    ['an ordinary week', {}, 1, '-HeH-He'],
    ['a masters week', { useMastersPlan: true }, 1, '-Hee-He'],
    ['a recovery week', {}, 3, '-eee-ee'],
    ['the week of the A race', {}, 19, '-Hee-o-'],
    ['the same without openers', { useOpeners: false }, 19, '-Hee---'],
    ['a B race on Saturday', { bEvents: [race(1, 5)] }, 1, '-Heeo--'],
    ['a C race on Wednesday', { cEvents: [race(1, 2)] }, 1, '-e-e-He'],
    ['a long weekend off', off(AnnotationTypes.TimeOff), 0, '-HeH---'],
    ['the week after it', off(AnnotationTypes.TimeOff), 1, '-HeH-He'],
    ['the week after an illness', off(AnnotationTypes.Sickness), 1, '-eee-He'],
    ['a start on Wednesday, with tests', { startDate: day(0, 2), ftpEvaluationMode: 1 }, 0, '--eT-He'],
    ['the week after a recovery week, with tests', { ftpEvaluationMode: 1 }, 4, '-TeH-He'],
    ['the same shortly before the race', { ftpEvaluationMode: 1 }, 16, '-HeH-He'],
  ])('%s', (_, fields, week, shape) => expect(shapeOf(draft({ ...season, ...fields }), week)).toBe(shape));

  it.each([1, 2, 3])('after an illness bring no ride twice within a week, to a rider of experience %i', (level) => {
    // The illness includes both ends, so the shortest lasts six days and each length brings the
    // full five easy days.
    for (let length = 5; length < 33; length++) {
      const end = day(0, length);
      const vacations = [{ id: 'ill', startDate: day(0), endDate: end, typeId: AnnotationTypes.Sickness }];
      const plan = draft({ aEvents: [race(19)], defaultVolume: 0, experienceLevel: level, vacations }, level + 1);
      // Rides of the first eight days after the illness. One offends if the same workout lies
      // fewer than seven days before it.
      const back = plan.sessions.filter(isRide).filter(({ date }) => date > end && daysBetween(end, date) < 9);
      const again = back.filter(({ workout, date }) =>
        back.some((each) => each.workout.id === workout.id && each.date < date && daysBetween(each.date, date) < 7),
      );
      expect(
        again.map(({ workout }) => workout.name),
        `ill until ${end}`,
      ).toEqual([]);
    }
  });

  it('that must stay easy hold nothing above endurance pace', () => {
    const restless = Array.from({ length: 10 }, (_, position) => position + 1).flatMap((level) => {
      const basis = { day: START, levels: { [ProgressionId.Endurance]: level } };
      const week: ChosenRide[] = [];
      // The list is handed over while it fills, so each choice can see the rides of the days
      // before it.
      for (let weekday = 0; weekday < 7; weekday++) week.push(easyRide({ day: weekday, minutes: 60 }, basis, week));
      const peakOf = ({ workout }: ChosenRide) => Math.max(...targetsOfWorkout(workout));
      return week.filter((ride) => peakOf(ride) > zoneStart(ProgressionId.Tempo)).map(({ workout }) => workout.name);
    });
    expect(restless).toEqual([]);
  });

  it("follow the rider's week: day, length, outside and open rides", () => {
    const ride = (weekday: number, fields = {}) => [{ day: weekday, activityType: ActivityType.Cycling, ...fields }];
    // The place in the list is the weekday the rider wants, and day is the weekday in the
    // catalogue. The first three rides thus move a day forward, from Tuesday to Monday and so on,
    // and "-HeH-He" becomes "HeH--He".
    const defaultTrainingDays = [
      ride(1),
      ride(2, { useOutsideAlternatives: true }),
      ride(3),
      [],
      [],
      ride(5, { openType: OpenType.GroupRide }),
      ride(6, { preferredDuration: 180 }),
    ];
    const plan = draft({ ...season, defaultTrainingDays });
    expect(shapeOf(plan, 1)).toBe('HeH--He');
    const [, outside, , group, long] = ridesIn(plan, 1);
    expect([outside!.workout.type, group!.openType]).toEqual([OUTSIDE_WORKOUT_TYPE_ID, OpenType.GroupRide]);
    expect(long!.workout.duration / 60).toBeGreaterThanOrEqual(165);
    // Week 3 is a recovery week, which shortens the long ride whatever length the rider prefers.
    expect(ridesIn(plan, 3).at(-1)!.workout.duration / 60).toBeLessThan(90);
  });

  it.each([90, 120, 150, 180])('give every Sunday the %i minutes that the rider has chosen for it', (minutes) => {
    const sunday = { day: 6, activityType: ActivityType.Cycling, preferredDuration: minutes };
    const plan = draft({ ...season, defaultTrainingDays: [[], [], [], [], [], [], [sunday]] });
    const loading = plan.weeks.filter(({ kind }) => kind === 'load');
    // Compares weeks by identity, which works because sessions carry the same week objects as
    // plan.weeks.
    const sundays = plan.sessions.filter(isRide).filter((ride) => ride.day === 6 && loading.includes(ride.week));
    const lengths = sundays.map(({ workout }) => workout.duration / 60);
    expect(lengths.filter((length) => Math.abs(length - minutes) > 10)).toEqual([]);
    // Without this the test would also pass if no Sunday ride were found.
    expect(lengths.length).toBeGreaterThan(5);
  });
});

describe('the tips of the weeks', () => {
  const tipsOf = (fields: object) => {
    const input = inputOf(fields);
    const basis = { day: START, levels: {} };
    const plan = { id: 'plan', plannedActivityGroupId: 'group', created: START, end: endOf(input), input, basis };
    // A week without a text stays in the list as null, so that positions still match weeks.
    return annotationsOfPlan(plan).flatMap(({ typeId, text }) =>
      typeId === AnnotationTypes.CustomPlanWeek ? text : [],
    );
  };

  it('speak of an event only where one lies ahead', () => {
    const isAboutEvent = (tips: string | null) => /event|race|the day\b/.test(tips ?? '');
    const noGoalEvents = { end: day(27) };
    expect(tipsOf({ noGoalEvents }).filter(isAboutEvent)).toEqual([]);
    // The plan goes on after the race in week 11, and the week after it may still speak of the
    // event. In the next line, week 20 is where the last Specialty block begins.
    expect(tipsOf({ noGoalEvents, aEvents: [race(11)] }).findLastIndex(isAboutEvent)).toBe(12);
    expect(tipsOf({ aEvents: [race(27)] }).findIndex(isAboutEvent)).toBe(20);
  });

  it('leave out what a week of time off does not hold', () => {
    // Week 1 is off entirely, but week 2 keeps its Sunday, so only the tips of week 1 may change.
    const vacations = [{ id: 'off', startDate: day(1), endDate: day(2, 5), typeId: AnnotationTypes.TimeOff }];
    const usual = tipsOf({ aEvents: [race(11)] });
    const weeks = tipsOf({ aEvents: [race(11)], vacations }).flatMap((tips, week) =>
      tips === usual[week] ? [] : week,
    );
    expect(weeks).toEqual([1]);
  });
});

describe('load', () => {
  const tssIn = (plan: Draft, week: number) => ridesIn(plan, week).reduce((sum, { workout }) => sum + workout.tss, 0);

  it.each([0, 1, 2])('at volume %i rises over a block, and falls for recovery and for the race', (defaultVolume) => {
    const plan = draft({ defaultVolume, aEvents: [race(27)] });
    // First weeks of the six groups of three load weeks and a recovery week. Weeks 24 to 27 are
    // load, load, taper and race.
    for (const first of [0, 4, 8, 12, 16, 20]) {
      expect(tssIn(plan, first + 2)).toBeGreaterThan(tssIn(plan, first));
      expect(tssIn(plan, first + 3)).toBeLessThan(0.7 * tssIn(plan, first));
    }
    expect(tssIn(plan, 26)).toBeLessThan(0.85 * tssIn(plan, 25));
    expect(tssIn(plan, 27)).toBeLessThan(0.7 * tssIn(plan, 26));
    const hard = plan.sessions.filter((session) => isRide(session) && session.isHard);
    expect(hard.filter(({ date }, index) => index > 0 && daysBetween(hard[index - 1]!.date, date) < 2)).toEqual([]);
  });

  it.each([
    [1, 2, 1.3],
    [2, 1, 1.3],
    [0, 2, 1.6],
    [2, 0, 1.6],
  ])('does not jump where a block of a plan at volume %i is changed to %i, nor after it', (usual, change, most) => {
    const volumeChanges = [{ start: day(4), end: day(7), change }];
    const plan = draft({ defaultVolume: usual, experienceLevel: 1, volumeChanges, aEvents: [race(27)] }, 2);
    const load = plan.weeks.map((_, week) => tssIn(plan, week));
    // Measures against the highest of the four weeks before, since the week just before may be a
    // light one.
    const isJump = (week: number) => load[week]! > most * Math.max(...load.slice(week - 4, week));
    expect([4, 5, 6, 8, 9, 10].filter(isJump), load.join()).toEqual([]);
  });

  it.each([10, 18])('falls in no block of a triathlon plan of %i weeks whose volume is raised', (weeks) => {
    const fields = {
      defaultVolume: CustomPlanVolume.Mid,
      experienceLevel: 1,
      discipline: Discipline.OlympicTriathlon,
      aEvents: [race(weeks - 1, 6, Discipline.OlympicTriathlon)],
    };
    // Adds up by date, because the draft with the raised volume builds blocks of its own.
    const minutesIn = ({ sessions }: Draft, { start, end }: Block) =>
      sumBy(
        sessions.filter(({ week, date }) => week.kind === 'load' && date >= start && date <= end),
        (session) => (isRide(session) ? session.workout : session.session).duration / 60,
      );
    const plan = draft(fields, 2);
    const shares = plan.blocks.map((block) => {
      const volumeChanges = [{ start: block.start, end: block.end, change: CustomPlanVolume.High }];
      return minutesIn(draft({ ...fields, volumeChanges }, 2), block) / minutesIn(plan, block);
    });
    expect(shares.filter((share) => share < 0.98)).toEqual([]);
  });

  it.each([Discipline.RollingRoadRace, Discipline.OlympicTriathlon])(
    'shortens no ride, run or swim of a plan for goal %i whose volume is raised in its second week',
    (discipline) => {
      const fields = { discipline, experienceLevel: 3, aEvents: [race(15, 6, discipline)] };
      // The key names week, catalogue day and activity, so the same session can be found in both
      // drafts. For a ride the time of its day counts, not the length of the workout.
      const timesIn = ({ sessions }: Draft) =>
        new Map(sessions.map((each) => [each.key, isRide(each) ? each.minutes : each.session.duration / 60]));
      const before = timesIn(draft({ ...fields, defaultVolume: CustomPlanVolume.Mid }));
      const riddenVolumes = [CustomPlanVolume.Mid];
      const raised = timesIn(draft({ ...fields, defaultVolume: CustomPlanVolume.High, riddenVolumes }));
      // Written as a negation so that a session missing from the raised plan is reported too:
      // undefined >= time is false.
      expect([...before].filter(([key, time]) => !(raised.get(key)! >= time))).toEqual([]);
    },
  );

  it.each([1, 2])('gives a beginner at level %i no hard workout more than three times in a block', (level) => {
    const { blocks, sessions } = draft({ defaultVolume: 0, experienceLevel: 1, aEvents: [race(19)] }, level);
    const hard = sessions.filter(isRide).filter(({ isHard }) => isHard);
    const worn = blocks.flatMap(({ weeks }) => {
      const names = hard.filter(({ week }) => weeks.includes(week)).map(({ workout }) => workout.name);
      // A workout used four times in a block is listed four times; three uses are allowed.
      return names.filter((name) => names.filter((each) => each === name).length > 3);
    });
    expect(worn).toEqual([]);
  });

  it.each([2, 4, 6])('begins near level %i for a rider of that level', (level) => {
    const hard = ridesIn(draft({ aEvents: [race(27)] }, level), 0).filter(({ isHard }) => isHard);
    // Asks for exactly three hard rides, each with a rungmark from 0.6 below the level to 1.4
    // above it: for level 4, from 3.4 to 5.4.
    expect(hard.map(({ workout }) => Math.abs(workout.rungmark! - level - 0.4) <= 1)).toEqual([true, true, true]);
  });
});

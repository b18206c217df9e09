/*
 * Checks the packaged plan catalogue as training and as data, then the service that adapts a plan
 * to its rider. One helper lets workouts be chosen for every week of a plan and returns the faults
 * it finds as sentences, so an empty list means success. Further tests cover the choice of a plan
 * by goal and the ids, names and weekdays of the rows. The last ones send requests to a test
 * service and compare its answers with the catalogue.
 */
import {
  CustomPlanDiscipline,
  CustomPlanPhase,
  CustomPlanVolume,
  ProgressionId,
  WeekDay,
} from '@app/core/enumerations';
import { mean } from '@app/core/tools/numbers';
import { robin, serviceForEachTest } from '@testing/service';
import { describe, expect, it } from 'vitest';
import { planById, planCatalogue, planFor, planOptionsOf } from '../../assets/plans/catalogue';
import { type CataloguePlan, type CatalogueWeek, RideRole } from '../../assets/plans/CataloguePlan';
import { zoneStart } from '../../assets/workouts/rateCourse';
import { levelsOf } from '../levels/updateLevels';
import { stockPlans } from './Plan';
import { type ChosenRide, tssOf, workoutsOfPlan } from './planWorkouts';
import { targetsOfWorkout, workoutCatalogue } from './workouts';

const { plans, categories } = planCatalogue;
/**
 * A numeric enumeration also holds its names as values, because TypeScript maps both ways; only
 * the numbers are members to loop over.
 */
const numbersOf = <Value>(enumeration: Record<string, Value | string>) =>
  Object.values(enumeration).filter((value): value is Value => typeof value === 'number');

/**
 * A session counts as hard from an intensity rating of 7, and then takes up a hard day just as a
 * ride with the hard role does.
 */
const hardDaysOf = ({ rides, sessions }: Pick<CatalogueWeek, 'rides' | 'sessions'>) =>
  [...rides.filter(({ role }) => role === RideRole.Hard), ...sessions.filter((each) => each.intensityRating >= 7)].map(
    ({ day }) => day,
  );

/** Of the intervals in a week. */
const levelOf = (rides: readonly ChosenRide[]) =>
  mean(rides.filter(({ role }) => role === RideRole.Hard).map(({ workout }) => workout.rungmark!));

function faultsOf(plan: CataloguePlan, level?: number): string[] {
  const chosen = workoutsOfPlan(plan, level ? () => level : undefined);
  const loads = chosen.map(tssOf);
  // Days are counted through the whole plan, so the last day of one week and the first of the next
  // are neighbours too: day 2 of the third week is 7 * 2 + 2 = 16.
  const hardDays = plan.weeks.flatMap((week, position) => hardDaysOf(week).map((day) => 7 * position + day));
  // One letter a week lets a pattern test the blocks: LLLrLLr passes, while LLLLr and a plan
  // ending on L do not. Because a sound plan ends on r, its last loading week is the one before
  // last.
  const rhythm = plan.weeks.map(({ isRecovery }) => (isRecovery ? 'r' : 'L')).join('');
  // The first week has no predecessor, so both load comparisons are false for it. After a load of
  // 300, the next loading week needs at least 240 and a recovery week may have at most 240. A
  // rider of level 4 with a step of 1 may get intervals up to 6.5; a negative step counts as 0.
  const faults = {
    'a block without its recovery week': !/^(L{2,3}r)+$/.test(rhythm),
    'hard days in a row': hardDays.some((day) => hardDays.includes(day + 1)),
    'a load that drops within a block': loads.some(
      (load, week) => rhythm.slice(week - 1, week + 1) === 'LL' && load < 0.8 * loads[week - 1]!,
    ),
    'a recovery week that is none': loads.some((load, week) => rhythm[week] === 'r' && load > 0.8 * loads[week - 1]!),
    'an end that is easier than its beginning': !level && levelOf(chosen.at(-2)!) < levelOf(chosen[0]!) - 0.5,
    'more than calm riding on a calm day': chosen.some(
      (rides, week) =>
        (plan.isPolarized || rhythm[week] === 'r') &&
        rides.some(
          ({ role, workout }) =>
            role !== RideRole.Hard && Math.max(...targetsOfWorkout(workout)) > zoneStart(ProgressionId.Tempo),
        ),
    ),
    'a tip about easy sessions that the week lacks': plan.weeks.some(
      ({ tips, rides, sessions }) =>
        /easy (one|session|day|ride)/.test(tips) &&
        hardDaysOf({ rides, sessions }).length === rides.length + sessions.length,
    ),
    'a workout that overruns its day': chosen
      .flat()
      .some(({ workout, minutes }) => workout.duration / 60 > minutes + 5),
    'intervals far above the rider': chosen
      .flat()
      .some(
        ({ role, step, workout }) =>
          level && role === RideRole.Hard && workout.rungmark! > level + Math.max(step, 0) + 1.5,
      ),
  };
  return Object.entries(faults).flatMap(([fault, isFound]) =>
    isFound ? `${plan.name}: ${fault} (${loads.join()})` : [],
  );
}

it.each([undefined, 1, 4, 8])('every plan is sound training at level %s', (level) => {
  expect(plans.flatMap((plan) => faultsOf(plan, level))).toEqual([]);
});

it('every goal finds a plan of its sport in each phase and volume, and may swap it for others', () => {
  const goals = numbersOf(CustomPlanDiscipline).filter((goal) => goal !== CustomPlanDiscipline.AdHocPlan);
  for (const discipline of goals)
    for (const phase of numbersOf(CustomPlanPhase))
      for (const volume of [CustomPlanVolume.Low, CustomPlanVolume.Mid, CustomPlanVolume.High])
        for (const isMasters of [false, true]) {
          const plan = planFor({ discipline, phase, volume, isMasters });
          expect(plan.isTriathlon).toBe(CustomPlanDiscipline[discipline].endsWith('Triathlon'));
          expect(planOptionsOf(plan)).toContain(plan);
        }
});

it('has the ids, names and weekdays that the application relies on', () => {
  for (const rows of [plans, categories]) expect(new Set(rows.map(({ id }) => id)).size).toBe(rows.length);
  const polarized = plans.filter(({ isPolarized }) => isPolarized);
  // The order counts as well: the four-week plans come before the eight-week ones although their
  // ids are higher.
  expect(polarized.map(({ id, weeks }) => [id, weeks.length])).toEqual([
    ...[255, 256, 257].map((id) => [id, 4]),
    ...[252, 253, 254].map((id) => [id, 8]),
  ]);
  const { Tuesday, Thursday, Friday, Saturday } = WeekDay;
  for (const { name, mastersEquivalentId, isMasters, isPolarized, isTriathlon, weeks } of plans) {
    expect(name).toMatch(/^[^-]+ - (Low|Mid|High) Volume( I{1,3})?$/);
    if (mastersEquivalentId) expect(planById(mastersEquivalentId)?.name).toBe(`Masters ${name}`);
    const allowed = isPolarized ? [Tuesday, Friday] : isMasters ? [Tuesday, Saturday] : [Tuesday, Thursday, Saturday];
    // The matcher stands on the expected side: allowed must contain each hard day found, while an
    // allowed day may stay unused.
    if (!isTriathlon) expect(allowed).toEqual(expect.arrayContaining(weeks.flatMap(hardDaysOf)));
  }
});

describe('the service', () => {
  const { call, read, current } = serviceForEachTest();

  it('gives a plan with workouts at the level of the rider who asks', async () => {
    const firstLevelAt = async (rungmark: number) => {
      const levels = levelsOf({ data: current.service.data, memberId: robin.member.Id });
      levels.set(ProgressionId.SweetSpot, { ...levels.get(ProgressionId.SweetSpot)!, rungmark });
      const { workouts } = await read('v2/plans/adapted-ad-hoc-plan/1002');
      return workoutCatalogue().workouts.get(workouts[0].id)!.rungmark!;
    };
    // The first workout must lie between 0.2 below and 1.0 above the rider's level, so between 1.8
    // and 3.0 at level 2.
    for (const level of [2, 6]) expect(Math.abs((await firstLevelAt(level)) - level - 0.4)).toBeLessThan(0.6);
    expect((await call('GET', 'v2/plans/adapted-ad-hoc-plan/7')).status).toBe(404);
  });

  it('gives a plan the same hours and stress in its details as on its card', async () => {
    const { totalTss, totalDuration, workouts } = await read('v2/plans/adapted-ad-hoc-plan/1022');
    const onCard = stockPlans().get(1022)!;
    expect({ totalTss, totalDuration }).toEqual({ totalTss: onCard.totalTss, totalDuration: onCard.totalDuration });
    expect(workouts).not.toEqual(onCard.workouts);
  });
});

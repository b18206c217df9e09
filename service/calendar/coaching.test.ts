/*
 * Checks what the service derives from a rider's calendar: which planned activity an uploaded ride
 * belongs to, how days are coloured, which alternates are offered and where a plan puts its rides.
 * The tests plan and upload through requests, then compare what is read back. The expected colours
 * follow from the averages and thresholds of the day colours, so a change to those constants
 * changes them too.
 */
import { AnnotationTypes, ColorThresholdSetting, DayColor, ProgressionId } from '@app/core/enumerations';
import { OUTSIDE_WORKOUT_TYPE_ID } from '@app/core/training/workoutIds';
import { sentRide, serviceForEachTest } from '@testing/service';
import { describe, expect, it } from 'vitest';
import { workoutCatalogue } from '../catalogue/workouts';
import { addDays } from './days';

const { call, read } = serviceForEachTest();

const DAY = '2025-06-02T00:00:00.000Z';
const plan = (id: string, fields: object = {}) =>
  call('PUT', 'v3/plannedactivities', { id, created: DAY, date: DAY, duration: '00:10:00', ...fields });
const { workouts } = workoutCatalogue();
/**
 * The first sweet spot workout with an outside version. The matching tests need both of its ids,
 * and the alternates are looked for in its zone.
 */
const workout = workouts
  .all()
  .find(({ outsideEquivalentId, progressionId }) => outsideEquivalentId && progressionId === ProgressionId.SweetSpot)!;

describe('an uploaded ride', () => {
  // The ride starts late on June 1 in UTC, but the member's clock is ahead and already shows June
  // 2, the day on which activities are planned by default.
  const upload = (fields: object = {}) =>
    call('PUT', 'v4/workoutrecords', sentRide({ DateTime: '2025-06-01T22:30:00Z', WorkoutId: workout.id, ...fields }));
  const matched = async (): Promise<string[]> =>
    (await read('v3/plannedactivities?ids=a,b')).flatMap((each: { id: string; workoutRecordId: string | null }) =>
      each.workoutRecordId ? each.id : [],
    );

  // Each row holds the fields of a, those of b and the ids that should end up with the ride. In
  // the first, b wins with its full hour, although a has no workout and only ten minutes: the same
  // workout goes before the nearest length.
  it.each([
    ['its own workout first', {}, { workoutId: workout.id, duration: '01:00:00' }, ['b']],
    ['its outside version', {}, { workoutId: workout.outsideEquivalentId, duration: '01:00:00' }, ['b']],
    ['else the ride that is nearest in length', { duration: '00:19:00' }, {}, ['b']],
    ['nothing more than twice as long', { duration: '00:21:00' }, { type: 2 }, []],
    ['no race and nothing done', { racePriority: 3 }, { isManualComplete: true }, []],
    ["only on the member's day", { date: addDays(DAY, -1) }, { date: addDays(DAY, 1) }, []],
  ])('is matched with %s', async (_, a, b, expected) => {
    // Both must be stored before the upload, which does the matching.
    await Promise.all([plan('a', a), plan('b', b)]);
    await upload();
    expect(await matched()).toEqual(expected);
  });

  it('belongs to one activity, and stays unmatched when it is sent again', async () => {
    await plan('a');
    await upload();
    // Giving the ride to b takes it from a, so the answer holds both changed activities.
    const { body } = await plan('b', { workoutRecordId: 'ride-1' });
    expect(body.UpdatedRungmarks.Prescribed.Primary.Zone).toBe(ProgressionId.SweetSpot);
    expect([body.Activities.length, await matched()]).toEqual([2, ['b']]);
    // Sent without a ride, b gives it up. The repeated upload finds a and b free on its day, and
    // must still take neither.
    await plan('b');
    await upload({ Notes: 'Edited' });
    expect(await matched()).toEqual([]);
  });

  it('is accepted whatever the templates of the series hold', async () => {
    const series = { id: 'r', created: DAY, startDate: DAY, recurType: 1, recurEvery: 1, templateType: 0 };
    // Neither value fits its field: the duration is no time and the name is a number. The upload
    // must succeed all the same.
    await call('POST', 'v2/calendarrecurrences', { ...series, dataTemplate: { Duration: 'long', Name: 5 } });
    expect((await upload()).status).toBe(200);
  });
});

it('colours the days after a hard block, sooner for a rider who wants more recovery', async () => {
  for (let day = 0; day < 4; day++) {
    await call(
      'PUT',
      'v4/workoutrecords',
      sentRide({ Id: `r${day}`, DateTime: addDays(DAY, day), Tss: 130 }, { seconds: 1 }),
    );
  }
  const colors = async () => {
    // Both ends are included, so days 0 to 8 give nine letters, each the initial of a colour.
    const days = await read(`v1/daylampcolors?startDate=${DAY}&endDate=${addDays(DAY, 8)}`);
    expect(days[0].date).toBe('2025-06-02T00:00:00');
    return days.map(({ color }: { color: DayColor }) => DayColor[color][0]).join('');
  };
  // Fitness is still below its floor of 35, so fatigue is divided by that. After three rides
  // fatigue is 48.1, and 48.1 / 35 = 1.37 is yellow. After the fourth it is 59.8, and 1.71 is red.
  expect(await colors()).toBe('GGGYRYGGG');
  await call('POST', 'v1/daylampcolors/member-config', { setting: ColorThresholdSetting.VeryLow });
  expect(await read('v1/daylampcolors/member-config')).toEqual({ setting: ColorThresholdSetting.VeryLow });
  // The lowest setting adds 0.2 to the strain: the fourth morning rises from 1.37 to 1.57 and
  // turns red, the seventh from 1.26 to 1.46 and turns yellow.
  expect(await colors()).toBe('GGGRRRYGG');
});

it('warns a new rider whose training doubles, and not one who trains steadily', async () => {
  for (let day = 0; day < 56; day += 2) {
    const DateTime = `${addDays(DAY, day).slice(0, 10)}T10:00:00Z`;
    // With a ride every other day, this is 55 a day on average for six weeks, then 110.
    const Tss = day < 42 ? 110 : 220;
    await call('PUT', 'v4/workoutrecords', sentRide({ Id: `r${day}`, DateTime, Tss }, { seconds: 1 }));
  }
  const days = await read(`v1/daylampcolors?startDate=${addDays(DAY, 14)}&endDate=${addDays(DAY, 55)}`);
  // The answer starts at day 14, so its first 28 entries are the steady days up to 41, and the
  // rest are the doubled ones.
  const warnings = days.map(({ color }: { color: DayColor }) => color !== DayColor.Green);
  expect([warnings.slice(0, 28).includes(true), warnings.slice(28).includes(true)]).toEqual([false, true]);
});

it('counts a result only for what is done', async () => {
  const [tomorrow, after] = [1, 2].map((days) =>
    addDays(`${new Date().toISOString().slice(0, 10)}T00:00:00.000Z`, days),
  );
  // Marked as done, the 500 leave a fatigue of 500 / 7 = 71.4 on the next morning, which is 2.04
  // times the floor of 35 and thus red. Unmarked, the estimate counts in place of the result.
  const colorAfter = async (isManualComplete: boolean) => {
    await plan('a', { date: tomorrow, actualStressEstimateValue: 500, isManualComplete });
    return (await read(`v1/daylampcolors?startDate=${after}&endDate=${after}`))[0].color;
  };
  expect([await colorAfter(true), await colorAfter(false)]).toEqual([DayColor.Red, DayColor.Green]);
});

it("offers indoor alternates of the same zone around the rider's level", async () => {
  const { body } = await call('GET', `v1/workoutrecommender/alternates/${workout.id}/3.4/`);
  expect(body.length).toBeGreaterThanOrEqual(10);
  // The body holds ids alone, which the catalogue turns into workouts. For the level of 3.4, they
  // may lie from 2 below to 4.5 above.
  for (const { id, type, progressionId, rungmark } of body.map(workouts.get)) {
    expect(id !== workout.id && type !== OUTSIDE_WORKOUT_TYPE_ID && rungmark >= 1.4 && rungmark <= 7.9).toBe(true);
    expect(progressionId).toBe(ProgressionId.SweetSpot);
  }
});

it('puts a plan on the chosen weekdays around time off, and takes it away again', async () => {
  const timeOff = { id: 'off', created: DAY, date: DAY, duration: '4.00:00:00', typeId: AnnotationTypes.TimeOff };
  await call('PUT', 'v4/annotations', timeOff);
  const trainingDays = [[], [], [], [{ day: 1, activityType: 1, useOutsideAlternatives: true }]];
  const scheduling = { planId: 1000, startingWeek: DAY, trainingDays, adaptForHiatus: true };
  const { Activities, Annotations } = (await call('POST', 'v2/plannedactivitygroups', scheduling)).body;
  // The plan rides on Tuesday, Thursday and Saturday, and its first four days are off.
  // Thursday's ride, which the rider's week does not name, takes the day that was given up.
  expect(Activities.slice(0, 4)).toMatchObject([5, 8, 10, 12].map((day) => ({ Date: addDays(DAY, day) })));
  const plannedActivityGroupId = Activities[0].PlannedActivityGroupId;
  // The time off is among the changed annotations because it joins the plan's group. Next to it
  // stand one start and four weeks.
  expect(
    await read(`v4/annotations?ids=${Annotations.AddedOrModified.map(({ Id }: { Id: string }) => Id).join()}`),
  ).toMatchObject([
    { id: 'off', plannedActivityGroupId },
    { typeId: AnnotationTypes.PlanStart, data: 1000, plannedActivityGroupId },
    ...[0, 7, 14, 21].map((day) => ({ typeId: AnnotationTypes.PlanWeek, date: addDays(DAY, day) })),
  ]);

  // Removes the rides, the start and the weeks. The rider's own time off survives and only loses
  // its group.
  await call('DELETE', `v2/plannedactivitygroups?groupId=${plannedActivityGroupId}`);
  expect([await read('v3/plannedactivities'), (await read('v4/annotations')).length]).toEqual([[], 1]);
  expect(await read('v4/annotations?ids=off')).toMatchObject([{ plannedActivityGroupId: null }]);
});

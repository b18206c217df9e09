/*
 * Checks which category the service recommends for today and which workouts it suggests, at a
 * fixed time on 11 June 2027 in Berlin. The tests first store rides, planned activities, illnesses
 * or a series through the service, then read the suggestions and look the ids up in the catalogue.
 * Many ask for suggestions twice, because the first answer supplies the workout that is then
 * ridden.
 */
import {
  ActivityType,
  AnnotationTypes,
  OndeckCategory,
  OpenType,
  ProgressionId,
  RacePriority,
  RecurType,
  StressEstimateType,
} from '@app/core/enumerations';
import { robin, sentRide, serviceForEachTest } from '@testing/service';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { WorkoutType } from '../../assets/workouts/readCatalogue';
import { workoutCatalogue } from '../catalogue/workouts';
import { activitiesOf } from '../tables/Activity';

const { call, current, read } = serviceForEachTest();
const { workouts } = workoutCatalogue();
/**
 * The categories also serve as positions in a set: `suggestionIds[0][Climbing]` is the Climbing
 * workout of the best set.
 */
const { Endurance, Climbing, Attacking } = OndeckCategory;

// In Berlin, where the rider lives, it is already the 11th.
beforeEach(() => void vi.useFakeTimers({ toFake: ['Date'], now: Date.parse('2027-06-10T22:30:00Z') }));
// Only Date is faked, so real timers keep running under the service. The clock goes back after
// each test, also where a test has moved it.
afterEach(() => void vi.useRealTimers());

/**
 * The fields come last and can replace the defaults. A test that records several rides gives them
 * Ids of their own, since a ride with an Id already in use would take the place of the earlier
 * one.
 */
const ride = (WorkoutId: number | null, DateTime: string, fields = {}) =>
  call('PUT', 'v4/workoutrecords', sentRide({ WorkoutId, DateTime, ...fields }));

it('suggests five sets of one workout a category, and none that was just ridden', async () => {
  const { suggestionIds } = await read('v1/ondeck?duration=60');
  const [easy, sustained, hard] = suggestionIds[0].map((id: number) => workouts.get(id));
  // Five sets of three categories make 15, so no workout may appear twice and at most one place
  // may be empty.
  expect(new Set(suggestionIds.flat()).size).toBe(15);
  expect([ProgressionId.Endurance, ProgressionId.Tempo]).toContain(easy.progressionId);
  expect([ProgressionId.SweetSpot, ProgressionId.Threshold]).toContain(sustained.progressionId);
  // 450 seconds are half a step of length: anything nearer to the hour than that rounds to zero
  // steps and costs nothing in the ranking.
  expect(Math.abs(hard.duration - 3600)).toBeLessThan(450);

  await ride(easy.id, '2027-06-05T10:00:00Z');
  const date = '2027-06-06T00:00:00Z';
  // The outside workout has an id of its own, but riding it must also hold back the inside one
  // that names it as its equivalent.
  const outside = { id: 'outside', created: date, date, workoutId: sustained.outsideEquivalentId };
  await call('PUT', 'v3/plannedactivities', { ...outside, isManualComplete: true });
  const later = (await read('v1/ondeck?duration=60')).suggestionIds.flat();
  // Both were ridden within the last 14 days, which sorts them behind all others that pass the
  // filters.
  expect([easy.id, sustained.id].filter((id) => later.includes(id))).toEqual([]);
});

it('still suggests a workout in whose place the rider has ridden another, or an open ride', async () => {
  const [easy, sustained, hard] = (await read('v1/ondeck?duration=60')).suggestionIds[0];
  const date = '2027-06-06T00:00:00Z';
  const plan = (id: string, workoutId: number, fields: object) =>
    call('PUT', 'v3/plannedactivities', { id, created: date, date, workoutId, ...fields });
  // Marked as done, but as an open ride, so the workout that was planned there does not count as
  // ridden.
  await plan('open', hard, { openType: OpenType.GroupRide, isManualComplete: true });
  // This plan is not marked as done. The ride on the same day counts with its own workout, so the
  // planned one stays free.
  await plan('replaced', sustained, {});
  await ride(easy, '2027-06-06T10:00:00Z');
  const later = (await read('v1/ondeck?duration=60')).suggestionIds.flat();
  expect([easy, sustained, hard].map((id) => later.includes(id))).toEqual([false, true, true]);
});

// Until some workout counts as ridden, only installed ones are suggested. The two rows cover the
// two ways to get past that: a recorded ride, and a planned activity that is marked as done.
it.each([
  ['was recorded', (WorkoutId: number) => ride(WorkoutId, '2027-06-05T10:00:00Z')],
  [
    'is only marked as done',
    (workoutId: number) => {
      const date = '2027-06-05T00:00:00Z';
      const done = { id: 'done', created: date, date, workoutId, isManualComplete: true };
      return call('PUT', 'v3/plannedactivities', done);
    },
  ],
])('suggests about two hours to who asks for them, once a workout %s', async (_, complete) => {
  await complete((await read('v1/ondeck?duration=60')).suggestionIds[0][Climbing]);
  const { suggestionIds } = await read('v1/ondeck?duration=120');
  const minutes = suggestionIds[0].map((id: number) => workouts.get(id)!.duration / 60);
  // The bounds leave room for one quarter of an hour either way, 105 or 135 minutes, but not for
  // two.
  expect(Math.min(...minutes)).toBeGreaterThan(100);
  expect(Math.max(...minutes)).toBeLessThan(140);
});

it('goes on to others that fit nearly as well before a workout comes back', async () => {
  const ridden: number[] = [];
  for (let week = 0; week < 4; week++) {
    // The clock moves to 0, 7, 14 and 21 days after the start. In the last round the first ride is
    // no longer among the recent ones, and only its familiarity, about 1 - 21 / 84 = 0.75, is
    // added to its distance. Others that fit nearly as well must still come first.
    vi.setSystemTime(Date.parse('2027-06-10T22:30:00Z') + week * 7 * 86_400_000);
    ridden.push((await read('v1/ondeck?duration=60')).suggestionIds[0][Climbing]);
    // It fails, so the level stays.
    const sent = sentRide({ Id: `ride-${week}`, WorkoutId: ridden[week], DateTime: new Date() }, { watts: 100 });
    await call('PUT', 'v4/workoutrecords', sent);
  }
  expect(new Set(ridden).size).toBe(4);
});

it('suggests no openers: those are for the eve of a race', async () => {
  const { suggestionIds } = await read('v1/ondeck?duration=30');
  const types = suggestionIds.flat().map((id: number) => workouts.get(id)!.type);
  expect(types).not.toContain(WorkoutType.Openers);
});

it('suggests a new rider shorter intervals rather than such as are out of reach', async () => {
  const { suggestionIds } = await read('v1/ondeck?duration=180');
  // Endurance rides are left out because the limit on difficulty does not apply to them.
  const intervals = suggestionIds
    .flat()
    .map((id: number) => workouts.get(id)!)
    .filter(({ progressionId }: { progressionId: number }) => progressionId !== ProgressionId.Endurance);
  // A zone without a stored level counts as level 1, and intervals may lie up to 2.5 above it,
  // which gives 3.5.
  expect(Math.max(...intervals.map(({ rungmark }: { rungmark: number }) => rungmark))).toBeLessThanOrEqual(3.5);
});

// Each illness lasts two days. From the 10th it includes today, from the 9th it ends yesterday,
// and from the 6th it ends on the 7th. The three days checked before today are the 10th, 9th and
// 8th, so the last one no longer matters.
it.each([
  ['who is ill what it does on a red day', '2027-06-10', OndeckCategory.RedRestDay],
  ['who was ill until yesterday Endurance', '2027-06-09', Endurance],
  ['who has been well for days hard rides again', '2027-06-06', Climbing],
])('recommends to a rider %s', async (_, day, expected) => {
  const date = `${day}T00:00:00.000Z`;
  const illness = { id: 'ill', created: date, date, duration: '2.00:00:00', typeId: AnnotationTypes.Sickness };
  await call('PUT', 'v4/annotations', illness);
  expect((await read('v1/ondeck?duration=60')).recommendedCategory).toBe(expected);
});

// The times are in UTC, but the rider's day in Berlin counts: 22:30 on the 9th is already the 10th
// there, so yesterday, while 20:00 on the 9th is still the 9th, two days ago. A single hard ride
// two days ago hands the turn to the other hard category.
it.each([
  ["Endurance after yesterday's hard ride", Attacking, '2027-06-09T22:30:00Z', Endurance],
  ['Attacking two days after Climbing', Climbing, '2027-06-09T20:00:00Z', Attacking],
  ['Climbing two days after Attacking', Attacking, '2027-06-09T20:00:00Z', Climbing],
  ['Endurance after a break', Climbing, '2026-06-09T20:00:00Z', Endurance],
])('recommends %s', async (_, ridden, time, expected) => {
  await ride((await read('v1/ondeck?duration=60')).suggestionIds[0][ridden], time);
  expect((await read('v1/ondeck?duration=60')).recommendedCategory).toBe(expected);
});

/**
 * Takes the first regular workout of the zone, which keeps openers and outside workouts out. The
 * catalogue must have one, or the tests fail on reading its id.
 */
const workoutIn = (zone: ProgressionId) =>
  workouts.all().find(({ progressionId, type }) => progressionId === zone && type === Number(WorkoutType.Regular))!;
const planned = (zone: ProgressionId, fields = {}) => ({ workoutId: workoutIn(zone).id, ...fields });
const opener = workouts.all().find(({ type }) => type === Number(WorkoutType.Openers))!;

// Climbing is the answer where the calendar asks for nothing, as this rider has no earlier hard
// ride. That is why yesterday's open plan and a run lead to it. Of the three rides, the one with
// the most stress stands in the middle, so neither the first nor the last of the list would give
// Attacking.
it.each([
  ['an endurance ride', [planned(ProgressionId.Endurance)], Endurance],
  ['short intervals', [planned(ProgressionId.VO2Max)], Attacking],
  ['short intervals of yesterday', [planned(ProgressionId.VO2Max, { date: '2027-06-10T00:00:00Z' })], Climbing],
  ['short intervals that are done', [planned(ProgressionId.VO2Max, { isManualComplete: true })], Endurance],
  ['an easy ride that is done', [planned(ProgressionId.Endurance, { isManualComplete: true })], Endurance],
  [
    'two rides, the harder one',
    [ProgressionId.Endurance, ProgressionId.VO2Max, ProgressionId.SweetSpot].map((zone, position) =>
      planned(zone, { stressEstimateValue: [40, 80, 60][position] }),
    ),
    Attacking,
  ],
  ['a race', [{ racePriority: RacePriority.C }], Endurance],
  ['openers for a race', [{ workoutId: opener.id }], Endurance],
  ['a rest day', [{ type: ActivityType.Rest }], Endurance],
  ['a run', [{ type: ActivityType.Running }], Climbing],
])('follows the calendar of today: %s', async (_, activities, expected) => {
  // An activity is spread last, so the row with a date of its own moves from today to yesterday.
  const date = '2027-06-11T00:00:00Z';
  for (const [position, activity] of activities.entries())
    await call('PUT', 'v3/plannedactivities', { id: `${position}`, created: date, date, ...activity });
  expect((await read('v1/ondeck?duration=60')).recommendedCategory).toBe(expected);
});

it('offers Tempo too where a series has it for today, but not after an illness', async () => {
  const day = '2027-06-11T00:00:00.000Z';
  const dataTemplate = { workoutId: workoutIn(ProgressionId.Tempo).id };
  // Weekly from 4 June, the series falls on the 11th, which is today. No planned activity is
  // stored for it, so the suggestion must work out the occurrence itself.
  const rhythm = { startDate: '2027-06-04T00:00:00.000Z', recurType: RecurType.Weekly, recurEvery: 1, templateType: 0 };
  await call('POST', 'v2/calendarrecurrences', { id: 'weekly', created: day, ...rhythm, dataTemplate });
  const easyChoice = async () => {
    const { recommendedCategory, suggestionIds } = await read('v1/ondeck?duration=45');
    // Only the first workout of each set matters here, the one of the easy category.
    const zones = suggestionIds.map(([id]: number[]) => workouts.get(id!)!.progressionId);
    return [recommendedCategory, zones.includes(ProgressionId.Tempo)];
  };
  // Tempo belongs to the Endurance category, but a plan for it does not make the day an easy one,
  // so both zones stay on offer.
  expect(await easyChoice()).toEqual([Endurance, true]);
  // The illness covers the 9th and 10th. Days after an illness are checked before the calendar,
  // and they narrow the easy choice to pure endurance although the series still has Tempo for
  // today.
  const illness = { id: 'ill', created: day, date: '2027-06-09T00:00:00.000Z', duration: '2.00:00:00' };
  await call('PUT', 'v4/annotations', { ...illness, typeId: AnnotationTypes.Sickness });
  expect(await easyChoice()).toEqual([Endurance, false]);
});

it('begins with Climbing after a break, once the rider has ridden again', async () => {
  const [, sustained] = (await read('v1/ondeck?duration=60')).suggestionIds[0];
  // Without an Id of its own, this ride would be replaced by the next one.
  await ride(sustained, '2026-06-09T20:00:00Z', { Id: 'last-year' });
  // A ride without a workout ends the break but has no category. The Climbing ride of last year is
  // too old to count for taking turns, or Attacking would be next.
  await ride(null, '2027-06-09T20:00:00Z');
  expect((await read('v1/ondeck?duration=60')).recommendedCategory).toBe(Climbing);
});

it('offers pure endurance on the day after a long club ride, and Tempo too on other days', async () => {
  const easyChoice = async () => {
    const { recommendedCategory, suggestionIds } = await read('v1/ondeck?duration=45');
    const ids: number[] = suggestionIds.map(([id]: number[]) => id);
    return [recommendedCategory, ids.some((id) => workouts.get(id)!.progressionId === ProgressionId.Tempo)];
  };
  expect(await easyChoice()).toEqual([Climbing, true]);
  // With no workout, only the stress can make this day hard. Spread over 21 days, 140 is about 7 a
  // day, so the limit stays at the least value of 90, and 140 is above it.
  await ride(null, '2027-06-10T07:00:00Z', { Tss: 140 });
  expect(await easyChoice()).toEqual([Endurance, false]);
});

it('offers no longer rides than the rider asks for, also once those of that length were ridden', async () => {
  await ride(null, '2027-06-10T07:00:00Z', { Tss: 140 });
  const lengths: number[] = [];
  for (let count = 0; count < 5; count++) {
    // Riding the first choice puts it among the recent ones, so each round brings up the next
    // best. A quarter of an hour too long costs 3 and one too short costs 1, which favours the
    // shorter rides.
    const [id] = (await read('v1/ondeck?duration=120')).suggestionIds[0];
    lengths.push(workouts.get(id)!.duration / 60);
    await ride(id, '2027-06-10T09:00:00Z', { Id: `ride-${count}` });
  }
  expect(Math.max(...lengths)).toBeLessThanOrEqual(120);
});

it('recommends Endurance after a hard workout and the other hard category later, also if it is only marked as done', async () => {
  const { recommendedCategory, suggestionIds } = await read('v1/ondeck?duration=60');
  const date = '2027-06-10T00:00:00Z';
  // The workout comes from the Climbing place of the best set, so its zone makes the day hard
  // whatever its stress.
  const done = { id: 'outside', created: date, date, workoutId: suggestionIds[0][Climbing], isManualComplete: true };
  await call('PUT', 'v3/plannedactivities', done);
  const onNextDay = await read('v1/ondeck?duration=60');
  // The same id moves the activity to two days ago instead of adding another. Yesterday is then
  // free, and Climbing as the last hard category gives Attacking.
  await call('PUT', 'v3/plannedactivities', { ...done, date: '2027-06-09T00:00:00Z' });
  const later = await read('v1/ondeck?duration=60');
  const categories = [recommendedCategory, onNextDay.recommendedCategory, later.recommendedCategory];
  expect(categories).toEqual([Climbing, Endurance, Attacking]);
});

it("recommends Endurance after yesterday's outside ride that is matched with a hard workout", async () => {
  const workoutId = (await read('v1/ondeck?duration=60')).suggestionIds[0][Attacking];
  const date = '2027-06-10T00:00:00Z';
  // The plan and the ride lie on the same day, and the test relies on the service matching them.
  // The ride itself names no workout.
  await call('PUT', 'v3/plannedactivities', { id: 'outside', created: date, date, workoutId });
  await ride(null, '2027-06-10T07:00:00Z');
  const rides = activitiesOf({ data: current.service.data, memberId: robin.member.Id });
  const outsideInfo = { workoutName: null, source: 0, elevationGain: 0, averageSpeed: 0, maxSpeed: 0 };
  // Written straight into the table of the service. With outsideInfo set, the ride counts as the
  // workout of its matched plan, and without that it would have no category.
  rides.set('ride-1', { ...rides.get('ride-1')!, outsideInfo });
  expect((await read('v1/ondeck?duration=60')).recommendedCategory).toBe(Endurance);
});

it('takes what is only marked as done for training, and what a rider does every day for no hard day', async () => {
  // A single ride 22 days ago counts as a break, hence Endurance first.
  await ride(null, '2027-05-20T07:00:00Z');
  expect((await read('v1/ondeck?duration=60')).recommendedCategory).toBe(Endurance);
  // The days run from 10 June back to 21 May and fill the 21 days that make up the usual stress.
  // At 95 a day the average is 95 and the limit 1.5 times that, 142.5, so yesterday's 95 is not
  // hard although it is above 90.
  for (let day = 1; day <= 21; day++) {
    const date = new Date(Date.parse('2027-06-11') - day * 86_400_000).toISOString();
    const stress = { stressEstimateType: StressEstimateType.Tss, stressEstimateValue: 95 };
    await call('PUT', 'v3/plannedactivities', { id: `${day}`, created: date, date, isManualComplete: true, ...stress });
  }
  expect((await read('v1/ondeck?duration=60')).recommendedCategory).toBe(Climbing);
});

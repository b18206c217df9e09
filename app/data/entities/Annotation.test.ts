/*
 * Checks what an annotation derives from its stored row: the last day it covers, the start of its
 * day in the rider's zone, and the records and flags that depend on its type. A helper builds each
 * annotation from a partial row and a stub of the set, through which the time zones are found.
 * Cases about types also try wrong types, which must give null or false.
 */
import { durationOf } from '@app/core/dates/DateTime';
import { toStoredDay } from '@app/core/dates/StoredDay';
import { AnnotationTypes } from '@app/core/enumerations';
import moment from 'moment';
import { expect, test } from 'vitest';
import type { DbSet } from '../context/DbSet';
import type { DbAnnotation } from '../tables/calendarTables';
import { Annotation } from './Annotation';

const days = (count: number) => durationOf(count * 86_400_000);
/**
 * Months count from 0 in moment, so 2 is March.
 */
const march = (day: number) => toStoredDay(moment.utc([2024, 2, day]));

/**
 * Without a zone `current` is null, and the annotation falls back to the system's zone,
 * Asia/Tokyo.
 */
function annotation(row: Partial<DbAnnotation>, tzdbIdentifier: string | null = null): Annotation {
  const context = {
    _memberService: { current: tzdbIdentifier && { tzdbIdentifier } },
    _systemInfoProvider: { timezone: 'Asia/Tokyo' },
  };
  return new Annotation(row, { navigationConfig: {}, context: context as unknown } as DbSet);
}

// The first day counts as covered: one day from 10 March ends on the 10th, three days end on the
// 12th.
test.each([
  [1, '2024-03-10T00:00:00Z'],
  [3, '2024-03-12T00:00:00Z'],
])('an annotation of %d days ends on its last day', (length, endDate) => {
  expect(annotation({ date: march(10), duration: days(length) }).endDate.format()).toBe(endDate);
});

// The local date has to stay 10 March in each zone. Converting the UTC midnight would show 9 March
// in Los Angeles, which at that hour is still at -08:00 because its clocks change later that
// morning.
test.each([
  ['America/Los_Angeles', '2024-03-10T00:00:00-08:00'],
  ['Pacific/Auckland', '2024-03-10T00:00:00+13:00'],
  [null, '2024-03-10T00:00:00+09:00'],
])('it shows on its calendar day in %s', (zone, renderDate) => {
  expect(annotation({ date: march(10) }, zone).renderDate.format()).toBe(renderDate);
});

test('data are read by type only', () => {
  const { Note, PlanStart, CustomPlanStart, CustomPlanBlock } = AnnotationTypes;
  const block = { id: 'plan', start: '2024-03-10T00:00:00.000Z' };
  expect(annotation({ typeId: PlanStart, data: 1234 }).planId).toBe(1234);
  // The same data under another type must not pass for a plan id.
  expect(annotation({ typeId: Note, data: 1234 }).planId).toBeNull();
  expect(annotation({ typeId: CustomPlanStart, data: block }).customPlanId).toBe('plan');
  // An empty id counts as no plan.
  expect(annotation({ typeId: CustomPlanStart, data: { id: '' } }).customPlanId).toBeNull();
  expect(annotation({ typeId: CustomPlanBlock, data: null }).customPlanBlockData).toBeNull();
  // A block needs its start as well as its id.
  expect(annotation({ typeId: CustomPlanBlock, data: { id: 'plan' } }).customPlanBlockData).toBeNull();
  const { id, start } = annotation({ typeId: CustomPlanBlock, data: block }).customPlanBlockData!;
  expect([id, start.valueOf()]).toEqual(['plan', march(10).valueOf()]);
});

// The target discipline of 7 lands in one of two fields, and -1 or null fills the other. The
// stored duration of 0 becomes null in both cases.
test.each([
  [true, { discipline: 7, targetDiscipline: null }],
  [false, { discipline: -1, targetDiscipline: 7 }],
])('a stage event with IsTri %s', (IsTri, disciplines) => {
  const data = {
    IsTri,
    TargetDiscipline: 7,
    Duration: 0,
    StartDate: '2024-03-10T00:00:00Z',
    EndDate: '2024-03-11T00:00:00Z',
  };
  const event = annotation({ typeId: AnnotationTypes.StageRace, data: data as DbAnnotation['data'] });
  expect(event.stageEventData).toMatchObject({ ...disciplines, duration: null });
  expect([event.isTriathlon, event.isNormalStageRace]).toEqual([IsTri, !IsTri]);
  // Without data the event is neither kind, so the two flags are not simply opposites.
  event.data = null;
  expect([event.isTriathlon, event.isNormalStageRace]).toEqual([false, false]);
});

test.each([
  ['isIllness', AnnotationTypes.Sickness],
  ['isInjury', AnnotationTypes.Injury],
  ['isCustomPlanBlock', AnnotationTypes.CustomPlanBlock],
] as const)('%s holds for the type %i alone', (flag, type) => {
  // Trying the type ids 0 to 19 catches a flag that also answers for another of these types.
  const types = Array.from({ length: 20 }, (_, typeId) => typeId);
  expect(types.filter((typeId) => annotation({ typeId })[flag])).toEqual([type]);
});

test('only days off within a group belong to a custom plan', () => {
  const { TimeOff, Note } = AnnotationTypes;
  const isHiatus = (typeId: number, group: string | null) =>
    annotation({ typeId, plannedActivityGroupId: group }).isCustomPlanHiatus;
  // An empty group id counts as no group, just like null.
  expect([isHiatus(TimeOff, 'g'), isHiatus(TimeOff, ''), isHiatus(TimeOff, null), isHiatus(Note, 'g')]).toEqual([
    true,
    false,
    false,
    false,
  ]);
});

test('a clone has dates of its own', () => {
  const original = annotation({ id: 'a', date: march(10), duration: days(1), timeOfDay: null, title: 'Off' });
  const clone = original.clone();
  // Giving the clone another date must leave the original on 10 March.
  clone.date = march(20);
  expect([clone.id, clone.title, clone.timeOfDay, clone.duration.asDays()]).toEqual(['a', 'Off', null, 1]);
  expect(original.date.date()).toBe(10);
});

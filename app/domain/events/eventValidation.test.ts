/*
 * Checks the date rules for events, stages and plans, where undefined means that a date is allowed
 * and a text says why it is not. The table of cases runs on fixed days of 2030, picked in two time
 * zones, against stored days in UTC. The later tests check which day counts as today, and how a
 * stage race keeps its distance from other races.
 */
import { setDisplayTimeZone } from '@app/core/dates/displayTimeZone';
import { dayIdOf, todayOf } from '@app/core/dates/StoredDay';
import { CustomPlanDiscipline, RacePriority } from '@app/core/enumerations';
import moment from 'moment-timezone';
import { afterEach, describe, expect, it, vi } from 'vitest';
import {
  earliestDay,
  type EventDateRules,
  validateDateRange,
  validateEndDate,
  validateEventDate,
  validateEventDay,
  validateStageDay,
} from './eventValidation';

const { A, B } = RacePriority;

// The clock, the TZ variable and the display zone outlive a test, also one that fails halfway, so
// they are reset here.
afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllEnvs();
  setDisplayTimeZone(null);
});

const stored = (day: string) => moment.utc(`2030-${day}`);
const plans = [{ name: 'Summer', start: stored('06-05'), end: stored('08-31') }];
/**
 * Overrides replace whole properties: passing existingPlans leaves the A race of 20 March in
 * place.
 */
const rules = (more?: Partial<EventDateRules>): EventDateRules => ({
  today: stored('01-10'),
  minDate: moment.utc('2028-01-10'),
  existingEvents: [{ id: 'main', race: A, date: stored('03-20') }],
  existingPlans: [],
  ...more,
});

// The zones lie on either side of UTC. Midnight of 10 January is 11:00 UTC on the 9th in Auckland
// and 08:00 UTC on the 10th in Los Angeles, so comparing instants instead of calendar days would
// show up here.
describe.each(['Pacific/Auckland', 'America/Los_Angeles'])('with days picked in %s', (zone) => {
  // A text longer than five characters brings its own year, as "2032-01-10" does.
  const picked = (day: string) => moment.tz(day.length > 5 ? day : `2030-${day}`, zone);

  // The pairs of neighbouring days pin the limits. 23 January and 15 May are each 56 days from the
  // A race on 20 March and pass; 24 January and 14 May are 55 days away and fail. With editedId
  // the race is not compared with itself. 27 May 2030 is the Monday of the week before the one in
  // which the Summer plan starts, and only an A race is refused there.
  it.each<[string, RacePriority, Partial<EventDateRules>, string | undefined]>([
    ['01-10', B, {}, 'Events must be after the plan start.'],
    ['01-11', B, {}, undefined],
    ['01-23', A, {}, undefined],
    ['01-24', A, {}, '8 weeks apart'],
    ['05-14', A, {}, '8 weeks apart'],
    ['05-15', A, {}, undefined],
    ['03-21', B, {}, undefined],
    ['03-21', A, { editedId: 'main' }, undefined],
    ['2032-01-10', B, {}, undefined],
    ['2032-01-11', B, {}, 'after two years'],
    ['08-31', B, { existingPlans: plans }, 'occurs during or after Summer'],
    ['09-15', B, { existingPlans: plans }, 'occurs during or after Summer'],
    ['09-15', B, { existingPlans: plans, minDate: stored('09-01') }, undefined],
    ['05-26', A, { existingPlans: plans }, undefined],
    ['05-27', A, { existingPlans: plans }, 'rest week'],
    ['05-27', B, { existingPlans: plans }, undefined],
    ['09-28', A, { minDate: stored('10-01') }, 'A Priority Events'],
    ['09-28', B, { minDate: stored('10-01') }, undefined],
  ])('an event on %s of priority %i, case %#', (day, race, more, message) => {
    // An undefined message stays undefined, so the allowed cases demand that no text comes back at
    // all.
    expect(validateEventDay(picked(day), race, rules(more))).toEqual(message && expect.stringContaining(message));
  });

  it('a stage may not lie in the week before the plan', () => {
    // As an event, the same day with the same priority and minDate passes in the table above.
    const message = validateStageDay(picked('09-28'), B, rules({ minDate: stored('10-01') }));
    expect(message).toBe('Events must be after the week of the plan start.');
  });

  it('a plan lasts a week at least, and holds no other plan', () => {
    expect(validateEndDate(picked('02-08'), stored('02-01'))).toBeUndefined();
    expect(validateEndDate(picked('02-07'), stored('02-01'))).toContain('at least one week');
    expect(validateDateRange(picked('06-05'), picked('08-31'), plans)).toContain('Summer');
    // Starting one day later, the range overlaps Summer but no longer holds all of it.
    expect(validateDateRange(picked('06-06'), picked('08-31'), plans)).toBeUndefined();
  });
});

it.each([
  ['Asia/Tokyo', 'America/Denver', '2030-03-10'],
  ['America/Denver', 'Asia/Tokyo', '2030-03-11'],
])('on a device in %s, the day of a rider in %s counts', (deviceZone, zone, today) => {
  vi.stubEnv('TZ', deviceZone);
  // At this instant it is 17:30 on 10 March in Denver and 08:30 on 11 March in Tokyo, so the
  // device and the rider disagree about today.
  vi.setSystemTime('2030-03-10T23:30:00Z');
  setDisplayTimeZone(zone);
  const day = moment.utc(today);
  const check = (date: moment.Moment) => validateEventDate(day, date, [], { id: 'new', race: B });
  expect([check(day), check(day.clone().add(1, 'day'))]).toEqual(['Events must be after the plan start.', undefined]);
  expect(dayIdOf(earliestDay())).toBe(today.replace('2030', '2028'));
});

it('a stage race keeps other A races 8 weeks from its first and its last stage', () => {
  // Counts from the current day, since this test does not set the clock.
  const inDays = (days: number) => todayOf().add(days, 'days');
  const stages = [100, 120].map((days) => ({ id: '', type: 1, name: '', tss: 0, description: '', date: inDays(days) }));
  const tour = { id: 'tour', race: A, type: CustomPlanDiscipline.StageRace, stages };
  const passes = (days: number) => !validateEventDate(inDays(1), inDays(days), [tour], { id: 'new', race: A });
  // With stages on days 100 and 120, 56 days before the first is day 44 and 56 days after the last
  // is day 176. One day closer on either side fails.
  expect([44, 45, 175, 176].map(passes)).toEqual([true, false, false, true]);
});

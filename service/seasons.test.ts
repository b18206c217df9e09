/*
 * Plays whole training seasons against the service with a simulated rider, whose true FTP is a
 * function of the day, and checks how the FTP that the service keeps follows it. `train` moves the
 * rider on by a number of days and gives back what was ridden, so successive calls continue one
 * season. The expectations are ranges rather than exact figures. The last test adds an illness and
 * looks at the calendar and the recommendation as well.
 */
import {
  CustomPlanDiscipline as Discipline,
  CustomPlanExperienceLevel as Experience,
  OndeckCategory,
  ProgressionId,
  SurveyOptionKind as Answer,
} from '@app/core/enumerations';
import { serviceForEachTest } from '@testing/service';
import { simulatedRider } from '@testing/simulatedRider';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { addDays } from './calendar/days';
import { workoutCatalogue } from './catalogue/workouts';

// Whole seasons of made-up riders, who follow the plan and accept every offer. The figures are those that a coach would
// accept, and leave room for changes of the catalogue.

const { current, read } = serviceForEachTest();
// Only `Date` is faked. Real timers keep running, so requests to the service can finish while the
// calendar date is under the test's control.
beforeEach(() => void vi.useFakeTimers({ toFake: ['Date'] }));
afterEach(() => void vi.useRealTimers());

const WEEK = 7;

it('the FTP of a rider who stays as fit as before stays where it is', async () => {
  const rider = await simulatedRider(current.service, { weeks: 24, ftp: 250, trueFtpOn: () => 250 });
  const ridden = await rider.train(24 * WEEK);
  // No single ride may see an FTP of 267.5 or more, and the season must end between 237.5 and
  // 262.5.
  expect(Math.max(...ridden.map(({ ftp }) => ftp))).toBeLessThan(1.07 * 250);
  expect(Math.abs(rider.ftp() / 250 - 1)).toBeLessThan(0.05);
});

it.each([Discipline.RollingRoadRace, Discipline.Criterium])(
  'the FTP of a rider who gets fitter follows',
  async (discipline) => {
    // Grows evenly from 250 to 275 over the 168 days; halfway, on day 84, it is 262.5. The final
    // FTP must have made more than half of that gain, without passing 288.75.
    const trueFtpOn = (day: number) => 250 + (25 * day) / (24 * WEEK);
    const rider = await simulatedRider(current.service, { weeks: 24, ftp: 250, trueFtpOn, plan: { discipline } });
    await rider.train(24 * WEEK);
    expect(rider.ftp()).toBeGreaterThan(250 + 25 / 2);
    expect(rider.ftp()).toBeLessThan(1.05 * 275);
  },
);

it('an FTP that is a tenth too high for a beginner comes down', async () => {
  const plan = { experienceLevel: Experience.Low };
  const rider = await simulatedRider(current.service, { weeks: 24, ftp: 220, trueFtpOn: () => 200, plan });
  await rider.train(6 * WEEK);
  expect(rider.ftp()).toBeLessThan(220);
  await rider.train(7 * WEEK);
  // After 13 of the 24 weeks the FTP must lie between 194 and 206.
  expect(Math.abs(rider.ftp() / 200 - 1)).toBeLessThan(0.03);
});

it('workouts that take everything slow a beginner down, and do not end the progress', async () => {
  const plan = { experienceLevel: Experience.Low, discipline: Discipline.HalfDistanceTriathlon };
  const rider = await simulatedRider(current.service, { weeks: 24, ftp: 220, trueFtpOn: () => 200, plan });
  await rider.train(6 * WEEK);
  expect(rider.ftp()).toBeLessThan(220);
  // Keeps the levels of the Threshold workouts in the order ridden; the empty list drops all other
  // rides.
  const levels = (await rider.train(10 * WEEK)).flatMap(({ workoutId }) => {
    const { progressionId, rungmark } = workoutCatalogue().workouts.get(workoutId)!;
    return progressionId === ProgressionId.Threshold ? rungmark! : [];
  });
  // Some later level must be more than one above the first. Without a Threshold ride the sum is
  // NaN, and the test fails as well.
  expect(Math.max(...levels)).toBeGreaterThan(levels[0]! + 1);
});

it('a rider who falls ill is spared, and comes back gently', async () => {
  const illFrom = 5 * WEEK + 1;
  const rider = await simulatedRider(current.service, { weeks: 12, ftp: 250, trueFtpOn: () => 250 });
  const recommended = async () => (await read('v1/ondeck?duration=60')).recommendedCategory;
  const isEasy = ({ workoutId }: { workoutId: number | null }) => {
    // An id that the catalogue lacks gives an empty object, which has no progression and so does
    // not count as easy.
    const { progressionId, duration = 0 } = workoutCatalogue().workouts.get(workoutId ?? 0) ?? {};
    return progressionId === ProgressionId.Endurance && duration <= 3900;
  };

  await rider.train(illFrom);
  // This day must hold a ride, as the date and FTP of `spoilt` are the reference for the checks
  // below.
  const [spoilt] = await rider.train(1, Answer.Sick);
  const ahead = rider.calendar().filter(({ date }) => date > spoilt!.date && date <= addDays(spoilt!.date, 3));
  // Without this, an empty calendar would pass the next check.
  expect(ahead.length).toBeGreaterThan(0);
  expect(ahead.filter((planned) => !isEasy(planned))).toEqual([]);
  expect(await recommended()).toBe(OndeckCategory.RedRestDay);

  await rider.fallIll(10);
  // Nothing is ridden on the first six of the ten days. The next call covers the other four and
  // two weeks of recovery, whose first two rides must be easy.
  expect(await rider.train(6)).toEqual([]);
  expect(await recommended()).toBe(OndeckCategory.RedRestDay);
  const ridden = await rider.train(4 + 14);
  expect(ridden.slice(0, 2).filter((each) => !isEasy(each))).toEqual([]);
  expect(rider.ftp()).toBeLessThanOrEqual(spoilt!.ftp);
});

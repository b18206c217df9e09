/*
 * Checks how the view model condenses a plan into one week and what it hands on after the rider's
 * changes. Stored workouts, a real Plan and TrainingPlansService stand behind it, so the path from
 * table rows to cards is covered as a whole. Both tests start from openDays and its one plan.
 */
import { durationOf, utcNow } from '@app/core/dates/DateTime';
import { ActivityType, ClientSupportLevel, OpenType, WeekDay } from '@app/core/enumerations';
import { RAMP_TEST_ID } from '@app/core/training/workoutIds';
import { workoutTable } from '@app/data/tables/workoutTables';
import { Plan } from '@app/domain/plans/catalogue/Plan';
import { PlanService } from '@app/domain/plans/catalogue/planServices';
import { TrainingPlansService } from '@app/domain/plans/catalogue/TrainingPlansService';
import { openDeviceAlone } from '@testing/storedRows';
import { expect, it, onTestFinished } from 'vitest';
import { CustomizeDaysViewModel } from './CustomizeDaysViewModel';

const { Monday, Tuesday, Thursday, Friday } = WeekDay;
const { Cycling, Running, Swimming } = ActivityType;

const ride = (id: number, dayOfWeek: WeekDay) => ({
  id,
  dayOfWeek,
  week: 1,
  updated: utcNow(),
  clientSupportLevel: ClientSupportLevel.Default,
});
/**
 * The sessions differ only in the four arguments. _duration is in seconds: 1800 comes back as 30
 * minutes below.
 */
const session = (type: ActivityType, distance: number, _duration: number, intensityRating: number) => ({
  id: 1,
  name: '',
  description: '',
  week: 1,
  dayOfWeek: Tuesday,
  type,
  distance,
  _duration,
  intensityRating,
});

/** The plan is selected while the panel is open, as on a tablet, so its workouts arrive after it. */
async function openDays() {
  const { container, store } = await openDeviceAlone();
  const workout = (id: number, minutes: number, intensityFactor: number) => ({
    id,
    duration: durationOf(minutes * 60_000),
    intensityFactor,
  });
  // Only the two ordinary rides may shape Tuesday's card: 90 minutes at 0.7 and 45 minutes at
  // 0.86. If the fitness test counted, it would set the intensity with 0.95 and the minimum with
  // 25 minutes.
  await store(workoutTable, workout(1, 90, 0.7), workout(2, 45, 0.86), workout(RAMP_TEST_ID, 25, 0.95));
  const plan = new Plan(
    {
      id: 1,
      workouts: [
        ride(RAMP_TEST_ID, Tuesday),
        ride(1, Tuesday),
        ride(2, Tuesday),
        ride(1, Thursday),
        ride(RAMP_TEST_ID, Friday),
      ],
      planActivities: [
        session(Running, 0, 0, 8),
        session(Running, 0, 1800, 2),
        session(Swimming, 1500, 0, 3),
        session(Swimming, 800, 0, 2),
      ],
    },
    container.get(PlanService),
  );
  const days = container.build(CustomizeDaysViewModel);
  onTestFinished(days.dispose);
  const catalogue = container.get(TrainingPlansService);
  catalogue.setSelectedPlan(plan);
  // Awaited because the week lacks the rides until the workouts have been read.
  await catalogue.getWorkoutsForPlan();
  return days;
}

it('sums each sport of a weekday up in one card, and leaves fitness tests out', async () => {
  const { tuesday, thursday, friday } = (await openDays()).week.weekdays;
  // The order is fixed: ride, swim, run. The ride takes its difficulty from the harder workout,
  // 0.86, and the run from the rating of 8 and not of 2.
  expect(tuesday).toMatchObject([
    { type: Cycling, difficulty: 'Moderate' },
    { type: Swimming, difficulty: 'Easy', distance: { min: 800, max: 1500 } },
    { type: Running, difficulty: 'Difficult' },
  ]);
  // The run without a length is ignored, so 0 and 30 minutes give 30 to 30 and not 0 to 30.
  const lengths = [tuesday[0], tuesday[2]].flatMap((each) => [each?.duration?.min, each?.duration?.max]);
  expect(lengths.map((length) => length?.asMinutes())).toEqual([45, 90, 30, 30]);
  expect(thursday).toMatchObject([{ difficulty: 'Easy' }]);
  // Friday has nothing but a fitness test, so it ends up without a card.
  expect(friday).toEqual([]);
});

it('passes a moved ride on with its new day, the day that the plan gives it, and its type', async () => {
  const days = await openDays();
  const schedulingActivityId = days.week.weekdays.tuesday[0]!.id;
  days.change({
    type: 'update-scheduling-activity',
    weekday: 'tuesday',
    schedulingActivityId,
    props: { isOutside: true, openType: OpenType.GroupRide },
  });
  days.change({ type: 'move-scheduling-activity', schedulingActivityId, to: 'thursday' });
  expect(days.dayData[Monday]).toEqual([]);
  expect(days.dayData[Tuesday]?.map(({ activityType }) => activityType)).toEqual([Swimming, Running]);
  // The moved ride comes after Thursday's own one. Its day still says Tuesday, the weekday that
  // activitiesOn recorded as originalWeekday.
  expect(days.dayData[Thursday]).toMatchObject([
    { day: Thursday, activityType: Cycling, useOutsideAlternatives: false, openType: OpenType.None },
    { day: Tuesday, activityType: Cycling, useOutsideAlternatives: true, openType: OpenType.GroupRide },
  ]);
});

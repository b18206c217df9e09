/*
 * Checks planned activities against a test device whose tables each case fills with the rows it
 * needs. The cases cover stress and intensity before and after completion, the length of swims,
 * cloning and comparing, pushes to outside services, and the undoing of a failed replacement.
 * Related rows load lazily, so a case that depends on them first waits with `when` until they have
 * arrived.
 */
import { durationOf, utcNow } from '@app/core/dates/DateTime';
import { toStoredDay } from '@app/core/dates/StoredDay';
import { ActivityType, ExternalWorkoutProviderType, StressEstimateType } from '@app/core/enumerations';
import { OUTSIDE_WORKOUT_TYPE_ID } from '@app/core/training/workoutIds';
import { workoutRecordTable } from '@app/data/tables/activityTables';
import { plannedActivityTable } from '@app/data/tables/calendarTables';
import { externalWorkoutSyncRecordTable } from '@app/data/tables/externalWorkoutTables';
import { workoutTable } from '@app/data/tables/workoutTables';
import { onScreen } from '@testing/onScreen';
import { openDeviceAlone } from '@testing/storedRows';
import { when } from 'mobx';
import moment from 'moment';
import { afterEach, expect, it, vi } from 'vitest';
import { ActivityReplacer } from '../scheduling/ActivityReplacer';
import { CalendarSchedulingService } from '../scheduling/CalendarSchedulingService';
import { IPlannedActivityServiceType } from './IPlannedActivityService';
import { PlannedActivity, type PlannedActivityFields } from './PlannedActivity';

const { Tss, Uir } = StressEstimateType;
const { Garmin, Wahoo } = ExternalWorkoutProviderType;
const hour = durationOf(3_600_000);

async function open(connectedProviders: string[] = []) {
  const device = await openDeviceAlone({ connectedProviders });
  return { ...device, planned: device.container.get(IPlannedActivityServiceType) };
}

// One case sets the system time. Without this reset the later ones would run on that date as well.
afterEach(() => void vi.useRealTimers());

// Each row gives the fields, then the expected stress and intensity factor. Level 7 stands for a
// factor of 0.85, and 0.85² × 100 is 72 for an hour; level 10 has factor 1 and gives 50 for half
// an hour. An entered stress of 0 falls back to the planned 80.
it.each<[Partial<PlannedActivityFields>, number, number | null]>([
  [{ stressEstimateType: Uir, stressEstimateValue: 7 }, 72, 0.85],
  [{ stressEstimateType: Tss, stressEstimateValue: 80 }, 80, null],
  [
    { stressEstimateValue: 80, isManualComplete: true, actualStressEstimateType: Tss, actualStressEstimateValue: 0 },
    80,
    null,
  ],
  [{ isManualComplete: true, actualStressEstimateType: Tss, actualStressEstimateValue: 250 }, 250, null],
  [
    {
      isManualComplete: true,
      actualStressEstimateType: Uir,
      actualStressEstimateValue: 10,
      actualDuration: durationOf(1_800_000),
    },
    50,
    1,
  ],
])('takes the stress of an hour with %j', async (fields, tss, intensityFactor) => {
  // Made through the service, because levels are only turned into factors for an activity that has
  // one. A bare `new PlannedActivity` would give null in the first row.
  const activity = (await open()).planned.createDomainEntity({ duration: hour, ...fields });
  expect([activity.tss, activity.intensityFactor]).toEqual([tss, intensityFactor]);
});

it('is complete with the figures of its ride, once that has loaded', async () => {
  const { store, planned } = await open();
  await store(workoutRecordTable, {
    id: 'r',
    memberId: 1,
    tss: 61,
    ftp: 250,
    normalizedPower: 200,
    activeDuration: hour,
  });
  await store(plannedActivityTable, { id: 'a', memberId: 1, workoutRecordId: 'r', stressEstimateValue: 80 });
  const activity = planned.entities.get('a')!;
  // The ride has not been read yet, so its id alone does not make the activity complete, and the
  // planned 80 is shown.
  expect(onScreen(() => [activity.isComplete, activity.tss])).toEqual([false, 80]);

  // Reading the lazy ride inside `when` is what gets it loaded; `isComplete` and `tss` only look
  // at what is cached.
  await when(() => activity.lazyPartialWorkoutRecord !== null);
  expect([activity.isComplete, activity.tss, activity.potentialTss, activity.intensityFactor]).toEqual([
    true,
    61,
    80,
    0.8,
  ]);
  // The plan has no level, so its intensity is the bare stress value of 80. The ride's own comes
  // from its factor, 200 / 250 = 0.8, over an hour.
  expect(activity.potentialIntensity).toBe(80);
  expect(activity.intensity).toBeCloseTo(81.27, 1);
  expect(await activity.workoutRecord?.loadMatchedActivity()).toBe(activity);
});

// The estimate takes 1.2 seconds per unit of distance, so 1000 gives 1200. A planned or entered
// duration goes before it, and an entered distance of 1500 goes before the planned 1000.
it.each<[Partial<PlannedActivityFields>, number]>([
  [{ distance: 1000 }, 1200],
  [{ distance: 1000, duration: hour }, 3600],
  [{ isManualComplete: true, distance: 1000, actualDistance: 1500 }, 1800],
  [{ isManualComplete: true, actualDistance: 1500, actualDuration: hour }, 3600],
])('shows a swim with %j as %d seconds', (fields, seconds) => {
  expect(new PlannedActivity({ type: ActivityType.Swimming, ...fields }).displayDuration.asSeconds()).toBe(seconds);
});

it("has its workout's course, and when completed the intensity that the workout asked for", async () => {
  const { store, planned } = await open();
  await store(workoutTable, { id: 5, intensityFactor: 0.8, duration: hour, coursePoints: '0,50;300,75' });
  const activity = planned.createDomainEntity({ workoutId: 5 });
  await when(() => activity.workoutPoints !== null);
  expect(activity.workoutPoints).toHaveLength(2);
  // There is nothing to look back on until the activity is complete.
  expect(activity.potentialIntensity).toBeNull();
  activity.isManualComplete = true;
  expect(activity.potentialIntensity).toBeCloseTo(81.27, 1);
});

it('equals its clone until that is edited', () => {
  const activity = new PlannedActivity({ duration: hour, isRecoveryWeek: true, recurrenceIndex: 0 });
  const clone = activity.clone();
  // Index 0 already counts as recurring. The recovery flag is lost in the clone, yet both are
  // equal because the comparison leaves that field out.
  expect([clone.equals(activity), clone.isRecoveryWeek, clone.isRecurring]).toEqual([true, false, true]);
  // This changes the clone's date in place. The two differ afterwards only because the clone has a
  // date of its own.
  clone.date.add(1, 'day');
  expect(clone.equals(activity)).toBe(false);
});

it.each([
  [-1, [[Garmin, true]]],
  [
    3,
    [
      [Garmin, true],
      [Wahoo, true],
    ],
  ],
  [
    4,
    [
      [Garmin, true],
      [Wahoo, false],
    ],
  ],
])('tells of the pushes of an outside workout %d days ahead', async (days, pushes) => {
  const { store, planned } = await open(['Garmin', 'Wahoo']);
  // Half an hour before midnight in UTC, when zones further east are already on the next day. The
  // days ahead have to be counted by UTC all the same.
  vi.setSystemTime(moment.utc('2024-03-10T23:30').toDate());
  const date = toStoredDay(utcNow()).add(days, 'days');
  await store(workoutTable, { id: 5, type: OUTSIDE_WORKOUT_TYPE_ID });
  const record = { memberId: 1, plannedActivityId: 'a', providerType: Garmin };
  // The second record is for a date one week later, which the lookup for this activity's date has
  // to leave out. Garmin's state comes from the first record, while Wahoo's follows from the days
  // alone: nothing at -1, pushed at 3, still to come at 4.
  await store(
    externalWorkoutSyncRecordTable,
    { ...record, id: 1, scheduledDate: date, syncSuccess: true },
    { ...record, id: 2, scheduledDate: date.clone().add(1, 'week') },
  );
  const activity = planned.createDomainEntity({ id: 'a', workoutId: 5, date });
  await when(() => activity.isOutside && activity.externalWorkoutSyncRecord.length > 0);
  expect(activity.providerPushNotifications).toEqual(
    pushes.map(([type, wasPushed]) => ({ type, wasPushed, willPush: !wasPushed })),
  );
});

it('gets its workout back when the web service refuses a replacement', async () => {
  const { container, store, planned } = await open();
  // Only the first call fails; later ones succeed, so the same replacement can be tried again
  // below.
  const addOrUpdatePlannedActivity = vi.fn().mockRejectedValueOnce(new Error('offline'));
  const scheduling: Partial<CalendarSchedulingService> = { addOrUpdatePlannedActivity };
  // Has to come before the replacer is requested, so that it is built with the mock.
  container.rebind(CalendarSchedulingService).toConstant(scheduling as CalendarSchedulingService);
  const replacer = container.get(ActivityReplacer);
  await store(workoutTable, { id: 6, name: 'Larch' });
  await store(plannedActivityTable, { id: 'a', memberId: 1, workoutId: 5 });

  await expect(replacer.replacePlannedActivity('a', 6)).rejects.toThrow('offline');
  // The stored activity is back at its old workout, not merely the promise rejected.
  expect(planned.entities.get('a')?.workoutId).toBe(5);
  expect(await replacer.replacePlannedActivity('a', 6)).toBe('Larch');
  expect(planned.entities.get('a')?.workoutId).toBe(6);
  await expect(replacer.replacePlannedActivity('b', 6)).rejects.toThrow('PlannedActivity with id b not found.');
});

/*
 * Checks how calendar entries are assigned to days, cached, replaced and converted to and from the
 * web service's models. Most cases open a device with its own store, write rows with store and
 * then read the services, so they cover the path from a stored row to the day lists. The first
 * group runs twice with the device and the rider in different zones, because a mix-up of the two
 * stays hidden when they agree.
 */
import { durationOf, utcNow } from '@app/core/dates/DateTime';
import { parseDay, toStoredDay } from '@app/core/dates/StoredDay';
import { AnnotationTypes } from '@app/core/enumerations';
import { workoutRecordTable } from '@app/data/tables/activityTables';
import { annotationTable, annotationTypeTable, plannedActivityTable } from '@app/data/tables/calendarTables';
import { openDeviceAlone } from '@testing/storedRows';
import moment from 'moment';
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { IWorkoutRecordServiceType } from '../rides/WorkoutRecordService';
import { Annotation, PlannedActivityGroupType } from './Annotation';
import { IAnnotationTypeServiceType } from './annotationCatalogues';
import * as annotationModel from './annotationModel';
import { IAnnotationServiceType } from './AnnotationService';
import { IPlannedActivityServiceType } from './IPlannedActivityService';
import { PlannedActivity } from './PlannedActivity';
import { toEntity, toModel } from './plannedActivityModel';
import { TEMP_SYNC_MOMENT } from './tempSyncMoment';

/**
 * One day in milliseconds: 24 × 60 × 60 × 1000.
 */
const DAY = 86_400_000;
const at = (text: string) => moment.utc(text);
const ids = (entities: readonly { id: string }[]) => entities.map(({ id }) => id);

// The tests replace the clock and the TZ variable for the whole process, so both are put back
// before the next test.
afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllEnvs();
});

// The expected values follow the rider's zone, not the device's. A ride at 23:30 UTC on 10 March
// is at 17:30 that day in Denver, but at 08:30 on 11 March in Tokyo. Likewise 10 March ends at
// 06:00 UTC on the 11th in Denver, where summer time has just begun, and at 15:00 UTC on the 10th
// in Tokyo.
describe.each([
  { deviceZone: 'Asia/Tokyo', memberZone: 'America/Denver', rideDay: '2024-03-10', lastSecond: '2024-03-11T05:59:59' },
  { deviceZone: 'America/Denver', memberZone: 'Asia/Tokyo', rideDay: '2024-03-11', lastSecond: '2024-03-10T14:59:59' },
])('a device in $deviceZone whose rider lives in $memberZone', ({ deviceZone, memberZone, rideDay, lastSecond }) => {
  const open = async () => {
    const device = await openDeviceAlone({ tzdbIdentifier: memberZone }, { timezone: deviceZone });
    const { container } = device;
    return {
      ...device,
      planned: container.get(IPlannedActivityServiceType),
      annotations: container.get(IAnnotationServiceType),
      rides: container.get(IWorkoutRecordServiceType),
    };
  };
  // Dates without an explicit zone follow TZ, so this has to be set before a test creates any.
  beforeEach(() => void vi.stubEnv('TZ', deviceZone));

  it("shows a planned activity on its day, and as skipped once the rider's day is over", async () => {
    const { store, planned, members } = await open();
    await store(plannedActivityTable, { id: 'a', memberId: 1, date: parseDay('2024-03-10') });
    const [activity] = planned.getPlannedActivitiesForDay('2024-03-10');
    expect([activity!.renderDate.format('YYYY-MM-DD HH:mm'), activity!.renderDate.tz()]).toEqual([
      '2024-03-10 00:00',
      memberZone,
    ]);

    // The clock is moved first because setUtcToday is then given the new Date.now(). Without that
    // call the service would keep its earlier idea of today.
    const isSkippedAt = (time: moment.Moment) => {
      vi.setSystemTime(time.toDate());
      members.setUtcToday(Date.now());
      return activity!.isSkipped;
    };
    expect(isSkippedAt(at(lastSecond))).toBe(false);
    // One second later it is midnight for the rider, and the activity turns from due to skipped.
    expect(isSkippedAt(at(lastSecond).add(1, 'second'))).toBe(true);
  });

  it("dates a new activity on the device's today", () => {
    vi.setSystemTime(at('2024-03-10T23:30').toDate());
    // At 23:30 UTC it is already 08:30 on the 11th in Tokyo, but still 17:30 on the 10th in
    // Denver.
    const today = deviceZone === 'Asia/Tokyo' ? '2024-03-11' : '2024-03-10';
    expect(toModel(new PlannedActivity({})).Date).toBe(`${today}T00:00:00.000Z`);
  });

  // One date arrives as text without an offset, the other as local midnight on the device. Both
  // must leave as midnight UTC of 10 March, with no shift by the device's offset.
  it('sends back the day that it was given', () => {
    const fromService = new PlannedActivity(toEntity({ Date: '2024-03-10T00:00:00' }));
    const fromForm = new PlannedActivity({ date: toStoredDay(moment('2024-03-10')) });
    expect([fromService, fromForm].map((activity) => toModel(activity).Date)).toEqual(
      Array(2).fill('2024-03-10T00:00:00.000Z'),
    );
  });

  it('lists an annotation under every day that it covers, and moves it', async () => {
    const { store, annotations } = await open();
    // Probes one day on either side of the expected spans, so an entry that lasts too long or
    // stays behind after the move shows up.
    const covered = () =>
      [9, 10, 11, 12, 13].filter(
        (day) => annotations.getAnnotationsForDay(`2024-03-${String(day).padStart(2, '0')}`).length,
      );
    // Three days from 10 March cover the 10th, 11th and 12th; the end is not a fourth day.
    const timeOff = { id: 'off', memberId: 1, duration: durationOf(3 * DAY) };
    await store(annotationTable, { ...timeOff, date: parseDay('2024-03-10') });
    expect(covered()).toEqual([10, 11, 12]);
    expect(annotations.entityList[0]!.renderDate.format('YYYY-MM-DD HH:mm')).toBe('2024-03-10 00:00');
    // The same id is stored again with a later start, so the 10th must be released and the 13th
    // added.
    await store(annotationTable, { ...timeOff, date: parseDay('2024-03-11') });
    expect(covered()).toEqual([11, 12, 13]);
    await annotations.deleteByIdBatch(['off']);
    expect(covered()).toEqual([]);
  });

  it("lists a ride under the rider's day, also after the rider has moved", async () => {
    const { store, rides, members } = await open();
    await store(workoutRecordTable, { id: 'r', memberId: 1, dateTime: at('2024-03-10T23:30') });
    expect(ids(rides.getWorkoutRecordsForDay(rideDay))).toEqual(['r']);
    // Gives the rider the device's zone, which puts the ride on the other of the two days. The old
    // day must become empty, while the map as a whole still holds the ride exactly once.
    await members.updateWithCompositePromises({ tzdbIdentifier: deviceZone }, { sync: false }).save;
    expect(ids(rides.getWorkoutRecordsForDay(rideDay))).toEqual([]);
    expect(ids([...rides.workoutRecordDaysMap.values()].flat())).toEqual(['r']);
  });
});

describe('the planned activities', () => {
  const open = async () => {
    const device = await openDeviceAlone();
    return { ...device, planned: device.container.get(IPlannedActivityServiceType) };
  };
  // Rows share the same updated moment unless a test passes another, so storing one again is a
  // tie, not a newer version.
  const row = (id: string, date: string, updated = at('2024-01-01')) => ({
    id,
    memberId: 1,
    date: parseDay(date),
    updated,
  });

  it('follow a newer row to its day, and keep their order otherwise', async () => {
    const { store, planned } = await open();
    await store(plannedActivityTable, row('a', '2024-03-10'), row('b', '2024-03-10'), row('c', '2024-03-12'));
    await store(plannedActivityTable, { ...row('a', '2024-03-10'), name: 'Renamed' });
    // This version of b is stamped 2023, older than the cached one, so its move to the 12th must
    // be ignored.
    await store(plannedActivityTable, row('b', '2024-03-12', at('2023-01-01')));
    expect(ids(planned.getPlannedActivitiesForDay('2024-03-10'))).toEqual(['a', 'b']);
    // The stamp equals the cached one and the move is still applied: only an older row loses. On
    // its new day, a is listed after c, which was there first.
    await store(plannedActivityTable, row('a', '2024-03-12'));
    expect(ids(planned.getPlannedActivitiesForDay('2024-03-10'))).toEqual(['b']);
    expect(ids(planned.getPlannedActivitiesForDay('2024-03-12'))).toEqual(['c', 'a']);
  });

  it('replace a provisional row by its real version, whichever zone stamped it', async () => {
    const { store, planned } = await open();
    // Shifting the provisional moment by nine hours imitates a stamp written in another zone,
    // which must still be recognised. The clone keeps the shared constant unchanged, since
    // subtract works in place.
    await store(plannedActivityTable, row('a', '2024-03-10', TEMP_SYNC_MOMENT.clone().subtract(9, 'hours')));
    await store(plannedActivityTable, { ...row('a', '2024-03-10'), name: 'Real' });
    expect(planned.entities.get('a')?.name).toBe('Real');
  });

  it('refuse dates before 1900 and after 2200', async () => {
    // The two refused rows log warnings, which would only clutter the test output.
    vi.spyOn(console, 'warn').mockImplementation(() => {});
    const { store, planned } = await open();
    await store(
      plannedActivityTable,
      ...['1899-12-31', '1900-01-01', '2200-12-31', '2201-01-01'].map((day) => row(day, day)),
    );
    expect(ids(planned.entityList)).toEqual(['1900-01-01', '2200-12-31']);
  });

  it("end with the rider's own latest one, or two years ahead", async () => {
    const { store, planned } = await open();
    await store(plannedActivityTable, { ...row('theirs', '2150-01-01'), memberId: 2 });
    // Two years are about 104.3 weeks, and going on to the end of that week adds up to one more. A
    // precision of -0.5 allows a difference of about 1.6 weeks around 105, enough for any weekday.
    // The row of member 2 in 2150 must not count.
    expect((await planned.maxDate()).diff(utcNow(), 'weeks', true)).toBeCloseTo(105, -0.5);
    await store(plannedActivityTable, row('a', '2024-03-10'), row('b', '2024-05-01'));
    expect((await planned.maxDate()).toISOString()).toBe('2024-05-01T00:00:00.000Z');
  });
});

it('the kinds of annotation follow the synchronised catalogue', async () => {
  const { store, container } = await openDeviceAlone();
  const kinds = container.get(IAnnotationTypeServiceType);
  await store(annotationTypeTable, { id: AnnotationTypes.Injury, name: 'Injury' });
  expect((await kinds.get(AnnotationTypes.Injury))?.name).toBe('Injury');
  // The later updated moment lets this row replace the cached one. The name is then read from
  // entities without another get, which shows that the cache itself has followed.
  await store(annotationTypeTable, { id: AnnotationTypes.Injury, name: 'Injured', updated: utcNow() });
  expect(kinds.entities.get(AnnotationTypes.Injury)?.name).toBe('Injured');
});

describe("the web service's models", () => {
  it('carry every stored field of a planned activity there and back', () => {
    // 2,700,000 ms are 45 minutes and become 00:00:45:00.000, with days in front; 27,000,000 ms
    // are seven and a half hours and become 07:30:00. The two fields use different formats.
    const activity = new PlannedActivity({
      duration: durationOf(2_700_000),
      timeOfDay: durationOf(27_000_000),
      actualDuration: durationOf(60_000),
      memberId: 1,
      creatorId: 2,
      discipline: 3,
      isRecoveryWeek: true,
    });
    const model = toModel(activity);
    expect(model).toMatchObject({ Duration: '00:00:45:00.000', TimeOfDay: '07:30:00' });
    // Comparing the JSON text checks dates and durations by their written values rather than by
    // the internals of their objects.
    expect(JSON.stringify(new PlannedActivity(toEntity(model)).toJS())).toBe(JSON.stringify(activity.toJS()));
  });

  it('leave absent what is absent, and refuse garbage', () => {
    // toStrictEqual also fails on a key that is present but undefined, which toEqual would let
    // pass. An empty duration is different from a missing one: it becomes null.
    expect(toEntity({})).toStrictEqual({});
    expect(toEntity({ ActualDuration: '' })).toStrictEqual({ actualDuration: null });
    expect(annotationModel.toPartialEntity({ title: 'Flu' })).toStrictEqual({ title: 'Flu' });
    expect(() => toEntity({ Date: 'tomorrow' })).toThrow('not a date-time');
  });

  // Both texts have the same discipline, so the flag alone decides the group type.
  it.each([
    ['{"IsTri":true,"TargetDiscipline":7}', PlannedActivityGroupType.TriathlonEvent],
    ['{"IsTri":false,"TargetDiscipline":7}', PlannedActivityGroupType.StageEvent],
  ])("take an annotation's data as the text %s", (data, groupType) => {
    const model = annotationModel.toModel(
      new Annotation({ typeId: AnnotationTypes.StageRace, duration: durationOf(DAY) }),
    );
    const annotation = new Annotation(annotationModel.toFullEntity({ ...model, data }));
    expect(annotation.plannedActivityGroupType).toBe(groupType);
    // An annotation of one day ends on the day it starts, because endDate is the last day covered.
    // The clone must keep that.
    expect(annotation.clone().endDate.isSame(annotation.date)).toBe(true);
  });
});

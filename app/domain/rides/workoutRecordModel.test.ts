/*
 * One sample ride goes through both conversions, from the web service's form to a stored record
 * and back with its ride data, and the file path helpers get good and bad ids. The sample is
 * deliberately awkward: its intervals are out of order, its ride stops before the course does, and
 * several fields are null or left out.
 */
import type { DbWorkoutRecord } from '@app/data/tables/activityTables';
import { toCyclingData, type WorkoutPointModel } from '@app/formats/ride-file/rideDataModels';
import { expect, test } from 'vitest';
import { AspectRatio, relativeMediaPath, relativeRideFilePath, relativeRideImagePath } from './rideFilePaths';
import { toEntity, toModel, type WorkoutRecordModel } from './workoutRecordModel';

const NO_READINGS = { C: null, H: null, S: null, D: null, Lat: null, Lng: null, Alt: null, Status: null };
const NO_FIGURES = { AverageCadence: null, AverageHeartRate: null, AverageTargetPower: null, NormalizedPower: null };
const point = (T: number): WorkoutPointModel => ({ ...NO_READINGS, T, W: 150, A: 150, Time: '2024-03-01T10:00:00' });
const interval = (Description: string, StartTick: number, EndTick: number) => ({
  ...NO_FIGURES,
  Description,
  StartTick,
  EndTick,
  AveragePower: 150,
  Kj: 12.5,
  Tss: 3,
});
/**
 * The course runs to tick 600 but the last reading is at 90, so the intervals are cut short on the
 * way back.
 */
const model: WorkoutRecordModel = {
  Id: 'ride',
  DateTime: '2024-03-01T10:00:00',
  Updated: '2024-03-01T11:00:00Z',
  Duration: '1.02:03:04',
  ActiveDuration: 90,
  OriginalFtp: 200,
  UseInTssScore: null,
  OutsideInfo: null,
  Data: {
    WorkoutFilePoints: [
      { T: 0, V: 150 },
      { T: 600, V: 101 },
    ],
    WorkoutDataPoints: [point(0), point(90)],
  },
  Intervals: [interval('Late', 300, 600), interval('Workout', 0, 600)],
};

test('an incoming record has only the fields that were sent, with its times in UTC', () => {
  const record = toEntity(model);
  expect(record).toMatchObject({ useInTssScore: true, isOutside: false, outsideSource: null, hasPowerData: true });
  // The sample never mentions this field, so the key itself must be missing: even an undefined
  // value could overwrite a stored one.
  expect(record).not.toHaveProperty('excludeFromKestrel');
  expect(record.dateTime?.toISOString()).toBe('2024-03-01T10:00:00.000Z');
  // "1.02:03:04" is one day, two hours, three minutes and four seconds: 86,400 + 7,200 + 180 + 4 =
  // 93,784.
  expect([record.duration?.asSeconds(), record.activeDuration?.asSeconds()]).toEqual([93_784, 90]);
});

test('a ride goes back in the order of its course, with each interval as long as it was ridden', () => {
  const sent = toModel(toEntity(model) as DbWorkoutRecord, toCyclingData(model, 200)!);
  expect(sent).toMatchObject({ Duration: '01:02:03:04.000', ActiveDuration: '00:00:01:30.000', Tss: 3, Data: null });
  // "Workout" covers 0 to 600 and was ridden for 90 seconds. "Late" begins at 300, which the ride
  // never reached, so its length is zero. The 12.5 kJ are rounded to 13, and a missing average
  // cadence becomes 0.
  expect(sent.Intervals).toMatchObject([
    { Description: 'Workout', TypeId: 0, Duration: '00:00:01:30.000', Kj: 13, AverageCadence: 0 },
    { Description: 'Late', TypeId: 1, Duration: '00:00:00:00.000' },
  ]);
  expect(sent.Package.WorkoutFilePoints.map(({ V }) => V)).toEqual([150, 102]);
  // A missing heart rate stays null here, unlike the interval averages, and the time gains its UTC
  // mark.
  expect(sent.Package.DataList[1]).toMatchObject({
    _ticks: 90,
    Watts: 150,
    HRate: null,
    Time: '2024-03-01T10:00:00.000Z',
  });
});

test('a record without an FTP brings no ride data', () => {
  // This is why the round trip above passes 200 and can assert that the data exists.
  expect(toCyclingData(model, 0)).toBeUndefined();
});

test('an id from the web service cannot lead out of its folder', () => {
  expect(relativeMediaPath('intro-2')).toBe('Media/intro-2.mp4');
  expect(relativeRideImagePath('a-1', AspectRatio.WideScreen, 'svg')).toBe('WorkoutRecords/a-1-WideScreen.svg');
  expect(() => relativeRideFilePath('../databases/x')).toThrow('cannot name a file');
});

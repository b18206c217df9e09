/*
 * Checks the functions that turn a ride into the texts around its chart: the stat entries, the
 * rows under the cursor, the name of the outcome and the notice about levels. They are called
 * directly with points and rides built in memory, without a device or a service. Small local
 * helpers flatten the results into plain strings, so each expectation covers label, value and unit
 * together.
 */
import { durationOf } from '@app/core/dates/DateTime';
import { SurveyOptionKind, WorkoutRecordMlClassificationType } from '@app/core/enumerations';
import { type DbWorkoutRecord, workoutRecordTable } from '@app/data/tables/activityTables';
import { WorkoutRecord } from '@app/domain/rides/WorkoutRecord';
import { emptyDataPoint, type WorkoutDataPoint } from '@app/formats/ride-file/CyclingData';
import { rowWith } from '@testing/storedRows';
import { describe, expect, it } from 'vitest';
import { chooseLevelNotice, type LevelFacts } from './levels/levelNotices';
import { outcomeDisplay } from './outcomeDisplay';
import { rideReadingsAt } from './rideReadings';
import { calculateStats, getRideStatEntries } from './rideStats';

/**
 * The position in the list becomes the tick, so the first reading belongs to second 0 and the next
 * to second 1. Fields that are not given keep the values of an empty point.
 */
const pointsOf = (...readings: Partial<WorkoutDataPoint>[]) =>
  readings.map((reading, ticks) => ({ ...emptyDataPoint(ticks), ...reading }));

describe('the figures of a ride', () => {
  // Drops entries without data but keeps a 0, as a test for falsy values would not. A missing unit
  // joins as empty text, and trimming removes the space it leaves. The duration of ten seconds
  // gives way to one in the fields.
  function figures(fields: Partial<DbWorkoutRecord>, points: WorkoutDataPoint[], isMetric = true): string[] {
    const ride = new WorkoutRecord(rowWith(workoutRecordTable, { duration: durationOf(10_000), ...fields }));
    return getRideStatEntries(ride, calculateStats(points), isMetric)
      .filter(({ data }) => data !== null && data !== undefined)
      .map(({ label, data, unit }) => [label, data, unit].join(' ').trim());
  }

  it('are its duration alone if nothing was measured', () => {
    expect(figures({ kj: 0 }, pointsOf({}, {}))).toEqual(['Duration 00:00:10']);
  });

  it('count the time that was ridden, as the calendar does, and not the parts that were skipped', () => {
    expect(figures({ activeDuration: durationOf(7000) }, pointsOf({}))).toContain('Duration 00:00:07');
  });

  it('round the intensity factor as the card on the calendar does', () => {
    // 173 / 200 is 0.865, which is written as 0.87. Without hasPowerData the entry would be empty,
    // as no workout is loaded here.
    expect(figures({ hasPowerData: true, normalizedPower: 173, ftp: 200 }, pointsOf({}))).toContain('IF 0.87');
  });

  it('leave coasting out of the cadence, and a lost strap out of the heart rate', () => {
    const points = pointsOf({ cadence: 0, heartRate: 0, power: 0 }, { cadence: 90, heartRate: 140 }, { cadence: 95 });
    // The cadence averages 90 and 95 to 92.5, rounded to 93, and the zero is ignored. The single
    // power reading of 0 does count, which gives Max Power 0.
    expect(figures({}, points).slice(1)).toEqual(['Max Power 0', 'HR 140', 'Max HR 140', 'Cadence 93', 'Max Cad 95']);
  });

  it.each([
    [true, ['Speed 30 kph', 'Distance 50 km', 'Avg Grade -1.2', 'Elev Gain 400 m']],
    [false, ['Speed 18.6 mph', 'Distance 31.07 miles', 'Avg Grade -1.2', 'Elev Gain 1312 ft']],
  ])('follow the units of the member outdoors (metric: %s)', (isMetric, expected) => {
    const ride = { isOutside: true, outsideSpeedAvg: 30, outsideSpeedMax: 0, distance: 50, outsideElevationGain: 400 };
    // The road falls 12 m over 1000 m, hence a grade of -1.2. The maximum speed of 0 in the ride
    // yields no entry at all.
    const points = pointsOf({ altitude: 112 }, { altitude: 100, distance: 1000 });
    expect(figures(ride, points, isMetric).slice(1)).toEqual(expected);
  });
});

describe('the readings under the cursor', () => {
  const read = (...given: Parameters<typeof rideReadingsAt>) =>
    rideReadingsAt(...given)
      .map(({ label, value }) => `${label} ${value}`)
      .join(', ');

  it.each([
    [1000, 'Time 00:00:01, Target 70%, Power 212/220, HR 150, Cadence 90'],
    [30_000, 'Time 00:00:30, Target 70%, Power 0, HR ---, Cadence 0'],
    [60_000, 'Time 00:01:00, Power 0, HR ---, Cadence 0'],
  ])('of a workout that was cut short, at %d ms', (time, expected) => {
    // The recording ends after second 1 while the course runs to second 60. At 30 seconds the
    // target is therefore still shown beside empty readings, and at 60 seconds the target is gone
    // too.
    const workoutData = pointsOf({}, { power: 212, targetPower: 220, heartRate: 150, cadence: 90 });
    const sparseCourseData = [0, 60].map((seconds) => ({ seconds, ftpPercent: 70 }));
    expect(read(time, { workoutData, sparseCourseData }, { isOutside: false, isMetric: true })).toBe(expected);
  });

  it.each([
    [true, 'Speed 36 kph, HR ---, Cadence 0, Elevation 1,000 m, Grade 0%, Distance 12.35 km'],
    [false, 'Speed 22 mph, HR ---, Cadence 0, Elevation 3,281 ft, Grade 0%, Distance 7.67 mi'],
  ])('of a barely falling road (metric: %s)', (isMetric, expected) => {
    // A fall of 0.01 m over 10 m is -0.1%, which must be written as 0% and not as -0%. The 12,346
    // m ridden become 12.35 km.
    const workoutData = pointsOf(
      { altitude: 1000.01, distance: 12_336 },
      { altitude: 1000, distance: 12_346, speed: 36 },
    );
    expect(read(1000, { workoutData, sparseCourseData: [] }, { isOutside: true, isMetric })).toContain(expected);
  });
});

const { Pass, Struggle, Fail, NotStarted } = WorkoutRecordMlClassificationType;

// An old ride's outcome is named one step milder: Struggle reads as Success, and Fail as Struggle.
// Being cut short takes precedence over a Pass, and the rider's own answer takes precedence over
// both.
it.each([
  [Pass, false, undefined, false, 'Missing Response'],
  [Struggle, false, undefined, true, 'Success'],
  [Fail, false, undefined, true, 'Struggle'],
  [Pass, true, undefined, true, 'Cut Short'],
  [Pass, true, SurveyOptionKind.Fatigue, true, 'Fatigued'],
  [NotStarted, false, undefined, false, 'Not Started'],
])('names the outcome %d (cut short: %s, answer: %s, old: %s) "%s"', (type, isCutShort, kind, isOld, text) => {
  expect(outcomeDisplay({ type, isCutShort }, kind, isOld)).toBe(text);
});

const levelDecreases = [{ zoneName: 'Tempo', levelBeforeActivity: 5, levelAfterActivity: 4.2 }];
const excluded = { hasPowerData: true, isRideExcludedFromProgressionHistory: true };

// Several facts can hold at once, so the rows also fix the order: a fitness assessment wins over
// lowered levels, and a race over the exclusion. Undefined means that no notice is shown.
it.each<[LevelFacts, string | undefined]>([
  [{ isFitnessAssessment: true, levelDecreases }, 'Fitness Assessment'],
  [{ levelDecreases }, 'Rungmark Adjustments'],
  [{ isOutside: true }, 'No Power Data'],
  [{ isOutside: true, hasMatchedActivity: true }, 'Outside Workout Without Power Data'],
  [{ hasMatchedActivity: true }, undefined],
  [{ ...excluded, isAssociatedWithRace: true }, 'Race'],
  [excluded, 'Excluded From Tidewise'],
  [{ hasPowerData: true }, undefined],
])('explains the levels of a ride with %j as "%s"', (facts, title) => {
  expect(chooseLevelNotice(facts)?.title).toBe(title);
});

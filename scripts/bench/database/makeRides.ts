/*
 * Generates the benchmark's rows from the row number alone, so two calls with the same count give
 * the same rides. Values that vary follow from simple arithmetic on the index, and the rest are
 * constants.
 */
import { durationOf, fromMilliseconds } from '@app/core/dates/DateTime';
import type { DbWorkoutRecord } from '@app/data/tables/activityTables';

/**
 * Months count from zero here, so this is 1 January 2016 at 07:00 UTC.
 */
const FIRST_RIDE = Date.UTC(2016, 0, 1, 7);
const DAY = 86_400_000;

/** A rider's rides with a value in nearly every column, as a synchronisation brings them. */
export function makeRides(count: number): DbWorkoutRecord[] {
  return Array.from({ length: count }, (_, index) => {
    // One ride a day: index 31 falls on 1 February 2016, at the same hour.
    const day = fromMilliseconds(FIRST_RIDE + index * DAY);
    // Runs from 140 to 259 and then starts again: index 119 gives 259, index 120 gives 140.
    const power = 140 + (index % 120);
    // The padded index keeps the ids distinct, as index 7 ends in 000000000007.
    return {
      id: `5f0c1d2e-77aa-4b1e-9c3d-${String(index).padStart(12, '0')}`,
      activityType: 1,
      appVersion: '1.0.0.0',
      averagePower: power,
      clientSupportLevel: 0,
      dateTime: day,
      distance: 31_415.9 + index,
      duration: durationOf(3_600_000 + index),
      excludeFromPRs: false,
      ftp: 250,
      groupWorkoutSessionId: null,
      hasPathCoordinates: false,
      hasPowerData: true,
      isDeleted: false,
      isOutside: index % 5 === 0,
      isManualMatch: false,
      isSynchronized: true,
      isStable: true,
      kj: power * 3.6,
      memberId: 1,
      motivation: 3,
      normalizedPower: power + 9,
      notes: index % 3 === 0 ? 'Legs were fine, the second half felt better than the first.' : null,
      originalFtp: 250,
      os: 'Android 14',
      activeDuration: durationOf(3_500_000),
      outsideElevationGain: null,
      outsideSpeedAvg: null,
      outsideSpeedMax: null,
      outsideWorkoutName: null,
      outsideSource: null,
      powerSource: 'Trainer',
      stressEstimateType: 0,
      stressEstimateValue: null,
      tss: 61.8,
      updated: day,
      useInTssScore: true,
      excludeFromKestrel: null,
      excludeFromProgressionHistory: false,
      workoutId: 20_600 + (index % 200),
      imagesLastGenerated: null,
      recommendedFtp: null,
      postRideFtp: null,
    } as DbWorkoutRecord;
  });
}

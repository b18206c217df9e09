/*
 * Supplies a mock of the activity progression table with one hand-written row. The row type comes
 * from the real table's definition, so a changed column shows up here as a type error. `updated`
 * is taken when the module loads, not when the row is read.
 */
import { utcNow } from '@app/core/dates/DateTime';
import { ProgressionId, WorkoutDifficultyRating } from '@app/core/enumerations';
import type { activityProgressionTable } from './activityTables';
import type { RowOf } from './DatabaseTable';
import { mockDataTable } from './mockDataTable';
import type { SecondaryProgression } from './storedRecords';

/**
 * Takes its numbers by position, with the level after the activity ahead of the level before it.
 * `[0.4, 2.8, 1, 1.8, 2.8]` is thus a rise from 1 to 2.8. `delta` is not computed, so keep it
 * equal to after minus before.
 */
const secondary = (
  progressionId: ProgressionId,
  [keyLevel, levelAfterActivity, levelBeforeActivity, delta, fallBackLevel]: [number, number, number, number, number],
): SecondaryProgression => ({
  progressionId,
  keyLevel,
  levelAfterActivity,
  levelBeforeActivity,
  delta,
  fallBackProgressionId: ProgressionId.SweetSpot,
  fallBackLevel,
});

/** One activity's progression, to try a screen with. */
export const activityProgressionMockedTable = mockDataTable<RowOf<typeof activityProgressionTable>>(
  'ActivityProgression',
  [
    {
      id: '49c9c45b-6a7a-4213-b7f4-53ebe10e904e',
      memberId: 1,
      progressionId: ProgressionId.SweetSpot,
      keyLevel: 3.5,
      levelAfterActivity: 3.5,
      levelBeforeActivity: 2.7,
      delta: 0.8,
      fallBackProgressionId: ProgressionId.Tempo,
      fallBackLevel: 1,
      difficultyRating: WorkoutDifficultyRating.Productive,
      secondaryProgressions: [
        secondary(ProgressionId.Endurance, [0.7, 1, 1, 0, 0]),
        secondary(ProgressionId.Tempo, [0.4, 2.8, 1, 1.8, 2.8]),
        secondary(ProgressionId.VO2Max, [7.9, 7.9, 2.3, 5.6, 0]),
        secondary(ProgressionId.Threshold, [0, 1, 1, 0, 0]),
        secondary(ProgressionId.Anaerobic, [0, 1, 1, 0, 0]),
      ],
      updated: utcNow(),
    },
  ],
);

/*
 * Moves the favourite mark out of MemberWorkout into a table of its own, keyed by workout and
 * member.
 */
import { schemaMigration } from './schemaMigration';
import { createTable } from './steps';

/**
 * The copy must come before the column is dropped. DISTINCT folds repeated library rows that would
 * otherwise break the primary key; marks of 0 or NULL are left behind.
 */
export const AddWorkoutFavoriteTable = schemaMigration('AddWorkoutFavoriteTable', 1653316633129, [
  createTable(
    'WorkoutFavorite',
    `workoutId INTEGER NOT NULL
     memberId INTEGER NOT NULL
     isFavorite INTEGER
     isSynchronized INTEGER NOT NULL DEFAULT 0
     updated BIGINT
     PRIMARY KEY (workoutId, memberId)`,
  ),
  `CREATE INDEX IF NOT EXISTS idx_WorkoutFavorite_MemberIdWorkoutIdName
   ON WorkoutFavorite (memberId ASC, workoutId ASC)`,
  `INSERT INTO WorkoutFavorite (isFavorite, memberId, workoutId)
   SELECT DISTINCT isFavorite, memberId, workoutId FROM MemberWorkout WHERE isFavorite = 1`,
  'ALTER TABLE MemberWorkout DROP COLUMN isFavorite',
]);

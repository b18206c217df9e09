/*
 * Creates the tables that hold translated texts, one row for each pair of item and locale. The two
 * migrations touch different tables, so neither depends on the other. Each creates its tables in
 * one transaction: if one of them exists already, the statement fails and none of that migration's
 * tables remain.
 */
import { schemaMigration } from './schemaMigration';
import { createTable } from './steps';

/**
 * Each line of a declaration becomes one entry of CREATE TABLE, and SQLite wants table constraints
 * after the columns, so the key stands last. The id leads the key, which makes finding all locales
 * of one item quick.
 */
export const AddTranslationTables = schemaMigration('AddTranslationTables', 1560442157346, [
  createTable(
    'DynamicContent_Translation',
    `dynamicContentId INTEGER
     locale TEXT
     content TEXT
     updated TEXT
     PRIMARY KEY (dynamicContentId, locale)`,
  ),
  createTable(
    'PlanCategory_Translation',
    `planCategoryId INTEGER
     locale TEXT
     name TEXT
     description TEXT
     forRidersWho TEXT
     shortName TEXT
     updated TEXT
     PRIMARY KEY (planCategoryId, locale)`,
  ),
  createTable(
    'Plan_Translation',
    `planId INTEGER
     locale TEXT
     planName TEXT
     planDescription TEXT
     shortName TEXT
     updated TEXT
     PRIMARY KEY (planId, locale)`,
  ),
  createTable(
    'Workout_Translation',
    `workoutId INTEGER
     locale TEXT
     workoutDescription TEXT
     goalDescription TEXT
     workoutAlternateDescription TEXT
     workoutTextData TEXT
     updated TEXT
     PRIMARY KEY (workoutId, locale)`,
  ),
  createTable(
    'PlanItem_Translation',
    `planWorkoutId INTEGER
     locale TEXT
     customWorkoutName TEXT
     customWorkoutDescription TEXT
     updated TEXT
     PRIMARY KEY (planWorkoutId, locale)`,
  ),
  createTable(
    'PlanWeek_Translation',
    `planWeekId INTEGER
     locale TEXT
     weekName TEXT
     weekDescription TEXT
     weekTips TEXT
     updated TEXT
     PRIMARY KEY (planWeekId, locale)`,
  ),
]);

/**
 * Here the locale leads the key, which suits reading all texts of one language. NOT NULL on both
 * key columns matters, since SQLite otherwise accepts nulls in a composite key.
 */
export const ProgressionWorkoutProfileTranslation = schemaMigration(
  'ProgressionWorkoutProfileTranslation',
  1606826221100,
  [
    createTable(
      'Progression_Translation',
      `locale TEXT NOT NULL
       progressionId INTEGER NOT NULL
       text TEXT
       updated BIGINT NOT NULL
       PRIMARY KEY (locale, progressionId)`,
    ),
    createTable(
      'WorkoutProfile_Translation',
      `locale TEXT NOT NULL
       workoutProfileId INTEGER NOT NULL
       name TEXT
       updated BIGINT NOT NULL
       PRIMARY KEY (locale, workoutProfileId)`,
    ),
  ],
);

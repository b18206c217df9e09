/*
 * Gathers the migration classes that the sibling files export and binds each of them under the one
 * key MigrationType, from which allMigrations in runMigrations.ts fetches them as a list. The list
 * `files` decides what takes part: a new file of migrations has no effect until it is imported and
 * stands there. No SQL runs here.
 */
import type { Container } from '@app/core/container/Container';
import * as activities from './activities';
import * as annotations from './annotations';
import * as devices from './devices';
import * as favorites from './favorites';
import * as fitnessLevels from './fitnessLevels';
import * as coursePoints from './FixCoursePoints';
import * as massUpdates from './massUpdates';
import * as members from './members';
import * as memberSettings from './memberSettings';
import { type Migration, MigrationType } from './Migration';
import * as mobileData from './mobileData';
import * as outsideServices from './outsideServices';
import * as plannedActivities from './plannedActivities';
import * as plans from './plans';
import * as ridegrades from './ridegrades';
import * as rides from './rides';
import * as surveys from './surveys';
import * as teams from './teams';
import * as translations from './translations';
import * as workoutIntervals from './workoutIntervals';
import * as workouts from './workouts';

/** Every class that one of these exports is a migration. Where timestamps are equal, the earlier file's runs first. */
const files: readonly object[] = [
  members,
  memberSettings,
  devices,
  outsideServices,
  workouts,
  workoutIntervals,
  coursePoints,
  rides,
  activities,
  fitnessLevels,
  ridegrades,
  translations,
  plans,
  plannedActivities,
  annotations,
  surveys,
  favorites,
  teams,
  massUpdates,
  mobileData,
];

/**
 * Tests no more than that the export is a function, as a class is. So the text ridegradeData and
 * the array workoutIndexes are passed over, while a helper function exported from one of the files
 * would be bound as if it were a migration.
 */
const isMigration = (exported: unknown): exported is new () => Migration => typeof exported === 'function';

export function registerMigrations(container: Container): void {
  for (const migration of files.flatMap((file) => Object.values(file)).filter(isMigration))
    container.bind(MigrationType).to(migration);
}

/** Import migrations run after all others. So far there are none. */
export function registerImportMigrations(_container: Container): void {}

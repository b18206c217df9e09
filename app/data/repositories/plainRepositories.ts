/*
 * Gives each listed table a repository class of its own, with all behaviour inherited through
 * `repositoryOf` or `translationRepositoryOf`. Both functions create a new base class at every
 * call, and the named class on top serves as the identifier under which a container can hold it.
 * `registerRepositories` hands over every exported value of this module to be bound, so an
 * exported constant or helper function would be bound as if it were a repository.
 */
import { classificationTable } from '../tables/activityTables';
import {
  annotationColorTable,
  annotationColorTranslationTable,
  annotationTable,
  annotationTypeTable,
  annotationTypeTranslationTable,
  calendarRecurrenceTable,
  plannedActivityTable,
} from '../tables/calendarTables';
import { cachedDeviceTable, deviceDetailTable, devicePairingTable, trainerTable } from '../tables/deviceTables';
import { externalWorkoutSyncRecordTable } from '../tables/externalWorkoutTables';
import {
  cyclingRungmarksHistoryTable,
  cyclingRungmarkTable,
  progressionTable,
  progressionTranslationTable,
  ridegradeTable,
} from '../tables/levelTables';
import { memberSettingTable, memberTable, teamMemberTable, teamTable } from '../tables/memberTables';
import {
  planCategoryTable,
  planCategoryTranslationTable,
  planTable,
  planItemTranslationTable,
  planTranslationTable,
  planWeekTranslationTable,
} from '../tables/planTables';
import {
  surveyOptionTable,
  surveyOptionTranslationTable,
  surveyResponseTable,
  symptomTrackingTable,
} from '../tables/surveyTables';
import {
  dynamicContentTable,
  dynamicContentTranslationTable,
  massUpdateTable,
  migrationTable,
} from '../tables/systemTables';
import {
  memberWorkoutTable,
  partialWorkoutTable,
  workoutFavoriteTable,
  workoutProfileTable,
  workoutProfileTranslationTable,
  workoutTranslationTable,
} from '../tables/workoutTables';
import { repositoryOf, translationRepositoryOf } from './repositoryOf';

// The repositories that add nothing to their table. Each class is its own identifier.

export class AnnotationRepository extends repositoryOf(annotationTable) {}
/**
 * An empty body is enough also for a table whose `databaseKey` contains `memberId`: the
 * constructor of `AsyncRepository` looks at the key and confines `find`, `get` and the deletes by
 * id to one rider. A class that needs methods of its own is better kept in its own file, as
 * `GlobalSettingRepository` is.
 */
export class AnnotationColorRepository extends repositoryOf(annotationColorTable) {}
export class AnnotationTypeRepository extends repositoryOf(annotationTypeTable) {}
export class CachedDeviceRepository extends repositoryOf(cachedDeviceTable) {}
export class CalendarRecurrenceRepository extends repositoryOf(calendarRecurrenceTable) {}
export class ClassificationRepository extends repositoryOf(classificationTable) {}
export class CyclingRungmarkRepository extends repositoryOf(cyclingRungmarkTable) {}
/**
 * Changes are announced under the `tableName` of the table, not under the name of the class.
 * Renaming a class therefore does not affect who hears of a write, but giving it another table
 * does.
 */
export class CyclingRungmarksHistoryRepository extends repositoryOf(cyclingRungmarksHistoryTable) {}
export class DeviceDetailRepository extends repositoryOf(deviceDetailTable) {}
export class DevicePairingRepository extends repositoryOf(devicePairingTable) {}
export class DynamicContentRepository extends repositoryOf(dynamicContentTable) {}
export class ExternalWorkoutSyncRecordRepository extends repositoryOf(externalWorkoutSyncRecordTable) {}
export class MassUpdateRepository extends repositoryOf(massUpdateTable) {}
export class MemberRepository extends repositoryOf(memberTable) {}
export class MemberSettingRepository extends repositoryOf(memberSettingTable) {}
export class MemberWorkoutRepository extends repositoryOf(memberWorkoutTable) {}
export class PartialWorkoutRepository extends repositoryOf(partialWorkoutTable) {}
export class PlanRepository extends repositoryOf(planTable) {}
export class PlanCategoryRepository extends repositoryOf(planCategoryTable) {}
export class PlannedActivityRepository extends repositoryOf(plannedActivityTable) {}
export class ProgressionRepository extends repositoryOf(progressionTable) {}
export class RidegradeRepository extends repositoryOf(ridegradeTable) {}
export class SurveyOptionRepository extends repositoryOf(surveyOptionTable) {}
export class SurveyResponseRepository extends repositoryOf(surveyResponseTable) {}
export class SymptomTrackingRepository extends repositoryOf(symptomTrackingTable) {}
export class TeamRepository extends repositoryOf(teamTable) {}
export class TeamMemberRepository extends repositoryOf(teamMemberTable) {}
export class TrainerRepository extends repositoryOf(trainerTable) {}
export class WorkoutFavoriteRepository extends repositoryOf(workoutFavoriteTable) {}
/**
 * `workoutTable`, `workoutRecordTable` and `globalSettingTable` have no class in this list,
 * because their repositories add methods and stand in files of their own.
 */
export class WorkoutProfileRepository extends repositoryOf(workoutProfileTable) {}

/**
 * From here on the rows are texts by language. The base class adds `findLocale`, which filters on
 * `id` and `locale` together and gives null if there is no text in that language. The compiler
 * accepts only tables whose rows have both properties. An `id` alone does not pick out a single
 * text here, since several languages may share it.
 */
export class AnnotationColorTranslationRepository extends translationRepositoryOf(annotationColorTranslationTable) {}
export class AnnotationTypeTranslationRepository extends translationRepositoryOf(annotationTypeTranslationTable) {}
export class DynamicContentTranslationRepository extends translationRepositoryOf(dynamicContentTranslationTable) {}
export class PlanTranslationRepository extends translationRepositoryOf(planTranslationTable) {}
export class PlanCategoryTranslationRepository extends translationRepositoryOf(planCategoryTranslationTable) {}
/**
 * Plan items and plan weeks appear in this list with their translations only.
 */
export class PlanItemTranslationRepository extends translationRepositoryOf(planItemTranslationTable) {}
export class PlanWeekTranslationRepository extends translationRepositoryOf(planWeekTranslationTable) {}
export class ProgressionTranslationRepository extends translationRepositoryOf(progressionTranslationTable) {}
export class SurveyOptionTranslationRepository extends translationRepositoryOf(surveyOptionTranslationTable) {}
export class WorkoutTranslationRepository extends translationRepositoryOf(workoutTranslationTable) {}
export class WorkoutProfileTranslationRepository extends translationRepositoryOf(workoutProfileTranslationTable) {}

/** The migrations that this database has been through. */
export class MigrationRepository extends repositoryOf(migrationTable) {}

import { classificationTable } from '../tables/activityTables';
import {
  annotationColorTable,
  annotationTable,
  calendarRecurrenceTable,
  plannedActivityTable,
} from '../tables/calendarTables';
import { devicePairingTable, trainerTable } from '../tables/deviceTables';
import {
  cyclingRungmarksHistoryTable,
  cyclingRungmarkTable,
  progressionTable,
  ridegradeTable,
} from '../tables/levelTables';
import { memberSettingTable, memberTable, teamMemberTable, teamTable } from '../tables/memberTables';
import {
  planCategoryTable,
  planCategoryTranslationTable,
  planTable,
  planTranslationTable,
  planWeekTranslationTable,
} from '../tables/planTables';
import {
  surveyOptionTable,
  surveyOptionTranslationTable,
  surveyResponseTable,
  symptomTrackingTable,
} from '../tables/surveyTables';
import { migrationTable } from '../tables/systemTables';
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
export class AnnotationColorRepository extends repositoryOf(annotationColorTable) {}
export class CalendarRecurrenceRepository extends repositoryOf(calendarRecurrenceTable) {}
export class ClassificationRepository extends repositoryOf(classificationTable) {}
export class CyclingRungmarkRepository extends repositoryOf(cyclingRungmarkTable) {}
export class CyclingRungmarksHistoryRepository extends repositoryOf(cyclingRungmarksHistoryTable) {}
export class DevicePairingRepository extends repositoryOf(devicePairingTable) {}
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
export class WorkoutProfileRepository extends repositoryOf(workoutProfileTable) {}

export class PlanTranslationRepository extends translationRepositoryOf(planTranslationTable) {}
export class PlanCategoryTranslationRepository extends translationRepositoryOf(planCategoryTranslationTable) {}
export class PlanWeekTranslationRepository extends translationRepositoryOf(planWeekTranslationTable) {}
export class SurveyOptionTranslationRepository extends translationRepositoryOf(surveyOptionTranslationTable) {}
export class WorkoutTranslationRepository extends translationRepositoryOf(workoutTranslationTable) {}
export class WorkoutProfileTranslationRepository extends translationRepositoryOf(workoutProfileTranslationTable) {}

/** The migrations that this database has been through. */
export class MigrationRepository extends repositoryOf(migrationTable) {}

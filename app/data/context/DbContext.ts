import { Activity } from '../entities/Activity';
import { ActivityMetric } from '../entities/ActivityMetric';
import { ActivityProgression } from '../entities/ActivityProgression';
import { Annotation } from '../entities/Annotation';
import { AnnotationColor } from '../entities/AnnotationColor';
import { AnnotationType } from '../entities/AnnotationType';
import { AntManufacturer } from '../entities/AntManufacturer';
import { CachedDevice } from '../entities/CachedDevice';
import { CalendarRecurrence } from '../entities/CalendarRecurrence';
import { Classification } from '../entities/Classification';
import { CustomPlanPhase } from '../entities/CustomPlanPhase';
import { CyclingActivity } from '../entities/CyclingActivity';
import { CyclingRungmark } from '../entities/CyclingRungmark';
import { CyclingRungmarkHistory } from '../entities/CyclingRungmarkHistory';
import { DeviceCalibration } from '../entities/DeviceCalibration';
import { ExternalWorkoutLedgerItem } from '../entities/ExternalWorkoutLedgerItem';
import { FitnessThreshold } from '../entities/FitnessThreshold';
import { MemberBiometric } from '../entities/MemberBiometric';
import { MemberWorkout } from '../entities/MemberWorkout';
import { PlanEntity } from '../entities/PlanEntity';
import { PlannedActivity } from '../entities/PlannedActivity';
import { RunningActivity } from '../entities/RunningActivity';
import { Workout } from '../entities/Workout';
import { activityMetricTable } from '../tables/activityMetricTable';
import { activityProgressionTable } from '../tables/activityProgressionTable';
import { activityTable } from '../tables/activityTable';
import { annotationColorTable } from '../tables/annotationColorTable';
import { annotationColorTranslationTable } from '../tables/annotationColorTranslationTable';
import { annotationTable } from '../tables/annotationTable';
import { annotationTypeTable } from '../tables/annotationTypeTable';
import { annotationTypeTranslationTable } from '../tables/annotationTypeTranslationTable';
import { antManufacturerTable } from '../tables/antManufacturerTable';
import { cachedDeviceTable } from '../tables/cachedDeviceTable';
import { calendarRecurrenceTable } from '../tables/calendarRecurrenceTable';
import { classificationTable } from '../tables/classificationTable';
import { customPlanPhaseTable } from '../tables/customPlanPhaseTable';
import { cyclingActivityTable } from '../tables/cyclingActivityTable';
import { cyclingRungmarksHistoryTable } from '../tables/cyclingRungmarksHistoryTable';
import { cyclingRungmarkTable } from '../tables/cyclingRungmarkTable';
import type { DatabaseTable, RowOf } from '../tables/DatabaseTable';
import { deviceCalibrationTable } from '../tables/deviceCalibrationTable';
import { deviceDetailTable } from '../tables/deviceDetailTable';
import { deviceNameTable } from '../tables/deviceNameTable';
import { devicePairingTable } from '../tables/devicePairingTable';
import { deviceTrainerModeTable } from '../tables/deviceTrainerModeTable';
import { deviceUseCadenceOnlyTable } from '../tables/deviceUseCadenceOnlyTable';
import { deviceUseHeartRateOnlyTable } from '../tables/deviceUseHeartRateOnlyTable';
import { deviceWattlinkTable } from '../tables/deviceWattlinkTable';
import { deviceZezidoSettingsTable } from '../tables/deviceZezidoSettingsTable';
import { dynamicContentTable } from '../tables/dynamicContentTable';
import { dynamicContentTranslationTable } from '../tables/dynamicContentTranslationTable';
import { externalWorkoutLedgerItemTable } from '../tables/externalWorkoutLedgerItemTable';
import { externalWorkoutSyncRecordTable } from '../tables/externalWorkoutSyncRecordTable';
import { fitnessThresholdTable } from '../tables/fitnessThresholdTable';
import { genderTable } from '../tables/genderTable';
import { genderTranslationTable } from '../tables/genderTranslationTable';
import { globalSettingTable } from '../tables/globalSettingTable';
import { massUpdateTable } from '../tables/massUpdateTable';
import { memberBiometricTable } from '../tables/memberBiometricTable';
import { memberSettingTable } from '../tables/memberSettingTable';
import { memberTable } from '../tables/memberTable';
import { memberWorkoutTable } from '../tables/memberWorkoutTable';
import { migrationTable } from '../tables/migrationTable';
import { planCategoryTable } from '../tables/planCategoryTable';
import { planCategoryTranslationTable } from '../tables/planCategoryTranslationTable';
import { planItemTranslationTable } from '../tables/planItemTranslationTable';
import { plannedActivityTable } from '../tables/plannedActivityTable';
import { planTable } from '../tables/planTable';
import { planTranslationTable } from '../tables/planTranslationTable';
import { planWeekTranslationTable } from '../tables/planWeekTranslationTable';
import { progressionTable } from '../tables/progressionTable';
import { progressionTranslationTable } from '../tables/progressionTranslationTable';
import { ridegradeTable } from '../tables/ridegradeTable';
import { runningActivityTable } from '../tables/runningActivityTable';
import { surveyOptionTable } from '../tables/surveyOptionTable';
import { surveyOptionTranslationTable } from '../tables/surveyOptionTranslationTable';
import { surveyResponseTable } from '../tables/surveyResponseTable';
import { symptomTrackingTable } from '../tables/symptomTrackingTable';
import { teamMemberTable } from '../tables/teamMemberTable';
import { teamTable } from '../tables/teamTable';
import { trainerTable } from '../tables/trainerTable';
import { workoutFavoriteTable } from '../tables/workoutFavoriteTable';
import { workoutProfileTable } from '../tables/workoutProfileTable';
import { workoutProfileTranslationTable } from '../tables/workoutProfileTranslationTable';
import { workoutRecordTable } from '../tables/workoutRecordTable';
import { workoutTable } from '../tables/workoutTable';
import { workoutTranslationTable } from '../tables/workoutTranslationTable';
import { BaseDataContext } from './BaseDataContext';
import type { DbSet, EntityClass } from './DbSet';
import type { DomainEntity } from './DomainEntity';
import type { NavigationConfig } from './Navigations';

interface SetDefinition {
  readonly table: DatabaseTable<any>;
  readonly entity?: EntityClass<DomainEntity>;
  readonly translations?: DatabaseTable<any>;
  readonly navigations?: NavigationConfig;
}

const sets = {
  activities: {
    table: activityTable,
    entity: Activity,
    navigations: {
      cyclingActivity: { table: cyclingActivityTable, type: 'LEFT' },
      runningActivity: { table: runningActivityTable, type: 'LEFT' },
      metrics: { table: activityMetricTable, pk: 'activityId' },
      matchedPlannedActivity: { table: plannedActivityTable, type: 'LEFT', pk: 'workoutRecordId' },
    },
  },
  activityProgressions: { table: activityProgressionTable, entity: ActivityProgression },
  activityMetrics: { table: activityMetricTable, entity: ActivityMetric },
  annotations: { table: annotationTable, entity: Annotation },
  annotationColors: {
    table: annotationColorTable,
    entity: AnnotationColor,
    translations: annotationColorTranslationTable,
  },
  annotationTypes: { table: annotationTypeTable, entity: AnnotationType, translations: annotationTypeTranslationTable },
  antManufacturers: { table: antManufacturerTable, entity: AntManufacturer },
  cachedDevices: { table: cachedDeviceTable, entity: CachedDevice },
  calendarRecurrences: { table: calendarRecurrenceTable, entity: CalendarRecurrence },
  classifications: { table: classificationTable, entity: Classification },
  customPlanPhase: {
    table: customPlanPhaseTable,
    entity: CustomPlanPhase,
    navigations: {
      plan: { table: planTable, type: 'INNER', fk: 'planId' },
    },
  },
  cyclingActivities: {
    table: cyclingActivityTable,
    entity: CyclingActivity,
    navigations: {
      activity: { table: activityTable, type: 'INNER' },
      workout: { table: workoutTable, type: 'LEFT', fk: 'workoutId' },
    },
  },
  cyclingRungmarks: { table: cyclingRungmarkTable, entity: CyclingRungmark },
  cyclingRungmarksHistories: { table: cyclingRungmarksHistoryTable, entity: CyclingRungmarkHistory },
  deviceCalibrations: { table: deviceCalibrationTable, entity: DeviceCalibration },
  deviceDetails: { table: deviceDetailTable },
  deviceZezidoSettings: { table: deviceZezidoSettingsTable },
  deviceNames: { table: deviceNameTable },
  devicePairings: { table: devicePairingTable },
  deviceWattlink: { table: deviceWattlinkTable },
  deviceTrainerModes: { table: deviceTrainerModeTable },
  deviceUseCadenceOnly: { table: deviceUseCadenceOnlyTable },
  deviceUseHeartRateOnly: { table: deviceUseHeartRateOnlyTable },
  dynamicContents: { table: dynamicContentTable, translations: dynamicContentTranslationTable },
  dynamicContentTranslations: { table: dynamicContentTranslationTable },
  externalWorkoutLedgerItems: { table: externalWorkoutLedgerItemTable, entity: ExternalWorkoutLedgerItem },
  externalWorkoutSyncRecords: { table: externalWorkoutSyncRecordTable },
  fitnessThresholds: { table: fitnessThresholdTable, entity: FitnessThreshold },
  genders: { table: genderTable, translations: genderTranslationTable },
  genderTranslations: { table: genderTranslationTable },
  globalSettings: { table: globalSettingTable },
  massUpdates: { table: massUpdateTable },
  members: { table: memberTable },
  memberBiometrics: { table: memberBiometricTable, entity: MemberBiometric },
  memberSettings: { table: memberSettingTable },
  memberWorkouts: { table: memberWorkoutTable, entity: MemberWorkout },
  workoutFavorites: { table: workoutFavoriteTable },
  ridegrades: { table: ridegradeTable },
  migrations: { table: migrationTable },
  planCategories: { table: planCategoryTable, translations: planCategoryTranslationTable },
  planCategoryTranslations: { table: planCategoryTranslationTable },
  planItemTranslations: { table: planItemTranslationTable },
  plannedActivities: {
    table: plannedActivityTable,
    entity: PlannedActivity,
    navigations: {
      originalWorkout: { table: workoutTable, type: 'LEFT', fk: 'originalWorkoutId' },
      workout: { table: workoutTable, type: 'LEFT', fk: 'workoutId' },
      workoutRecord: { table: workoutRecordTable, type: 'LEFT', fk: 'workoutRecordId' },
    },
  },
  plans: {
    table: planTable,
    entity: PlanEntity,
    translations: planTranslationTable,
    navigations: {
      planCategory: { table: planCategoryTable, type: 'INNER', fk: 'categoryId' },
    },
  },
  planTranslations: { table: planTranslationTable },
  planWeekTranslations: { table: planWeekTranslationTable },
  progressions: { table: progressionTable, translations: progressionTranslationTable },
  progressionTranslations: { table: progressionTranslationTable },
  runningActivities: {
    table: runningActivityTable,
    entity: RunningActivity,
    navigations: {
      activity: { table: activityTable, type: 'INNER' },
    },
  },
  surveyOptions: { table: surveyOptionTable, translations: surveyOptionTranslationTable },
  surveyOptionTranslations: { table: surveyOptionTranslationTable },
  surveyResponses: { table: surveyResponseTable },
  teamMembers: { table: teamMemberTable },
  teams: { table: teamTable },
  trainers: { table: trainerTable },
  workoutProfiles: { table: workoutProfileTable, translations: workoutProfileTranslationTable },
  workoutProfileTranslations: { table: workoutProfileTranslationTable },
  workoutRecords: { table: workoutRecordTable },
  workouts: {
    table: workoutTable,
    entity: Workout,
    translations: workoutTranslationTable,
    navigations: {
      memberWorkout: { table: memberWorkoutTable, type: 'INNER', pk: 'workoutId' },
      favorite: { table: workoutFavoriteTable, type: 'LEFT' },
    },
  },
  workoutTranslations: { table: workoutTranslationTable },
  symptomTrackings: { table: symptomTrackingTable },
  annotationTypeTranslations: { table: annotationTypeTranslationTable },
  annotationColorTranslations: { table: annotationColorTranslationTable },
} satisfies Record<string, SetDefinition>;

type EntityOf<Definition extends SetDefinition> = Definition extends { entity: new (...args: never[]) => infer Entity }
  ? Entity
  : DomainEntity & RowOf<Definition['table']>;
type DbSets = { readonly [Name in keyof typeof sets]: DbSet<EntityOf<(typeof sets)[Name]> & DomainEntity> };

const ContextWithSets = BaseDataContext as new (
  ...collaborators: ConstructorParameters<typeof BaseDataContext>
) => BaseDataContext & DbSets;

/** The whole database, one query set for each table. A set is made when it is first asked for. */
export class DbContext extends ContextWithSets {
  override set(table: DatabaseTable<any>): DbSet<any> | undefined {
    const existing = super.set(table);
    const definition = existing ? undefined : definitions.get(table);
    if (!definition) return existing;
    return this.DataSet(table, definition.entity, definition.navigations, definition.translations);
  }
}

const definitions = new Map<DatabaseTable<any>, SetDefinition>();

for (const [name, definition] of Object.entries<SetDefinition>(sets)) {
  definitions.set(definition.table, definition);
  Object.defineProperty(DbContext.prototype, name, {
    get(this: DbContext) {
      return this.set(definition.table);
    },
  });
}

/*
 * Turns a single list of table definitions into a context with one lazily made query set per
 * table. Reading a property such as `workouts` runs a getter on the prototype, which passes the
 * table to `set`; that returns the set this context already holds or has `DataSet` make and store
 * one. The definitions and getters are shared by all contexts, while the sets belong to one
 * context each. The property types are derived from the same list, so a new entry there is enough
 * to add a set. The getters are installed when the module loads, before an importer can create a
 * context.
 */
import { Activity } from '../entities/Activity';
import { Annotation } from '../entities/Annotation';
import { CustomPlanPhase } from '../entities/CustomPlanPhase';
import { CyclingActivity } from '../entities/CyclingActivity';
import { FitnessThreshold } from '../entities/FitnessThreshold';
import {
  ActivityMetric,
  ActivityProgression,
  AnnotationColor,
  AnnotationType,
  AntManufacturer,
  CachedDevice,
  CalendarRecurrence,
  Classification,
  CyclingRungmark,
  CyclingRungmarkHistory,
  DeviceCalibration,
  ExternalWorkoutLedgerItem,
  MemberBiometric,
  MemberWorkout,
  PlanEntity,
} from '../entities/plainEntities';
import { PlannedActivity } from '../entities/PlannedActivity';
import { RunningActivity } from '../entities/RunningActivity';
import { Workout } from '../entities/Workout';
import {
  activityMetricTable,
  activityProgressionTable,
  activityTable,
  classificationTable,
  cyclingActivityTable,
  runningActivityTable,
  workoutRecordTable,
} from '../tables/activityTables';
import {
  annotationColorTable,
  annotationColorTranslationTable,
  annotationTable,
  annotationTypeTable,
  annotationTypeTranslationTable,
  calendarRecurrenceTable,
  plannedActivityTable,
} from '../tables/calendarTables';
import type { DatabaseTable, RowOf } from '../tables/DatabaseTable';
import {
  antManufacturerTable,
  cachedDeviceTable,
  deviceCalibrationTable,
  deviceDetailTable,
  deviceNameTable,
  devicePairingTable,
  deviceTrainerModeTable,
  deviceUseCadenceOnlyTable,
  deviceUseHeartRateOnlyTable,
  deviceWattlinkTable,
  deviceZezidoSettingsTable,
  trainerTable,
} from '../tables/deviceTables';
import { externalWorkoutLedgerItemTable, externalWorkoutSyncRecordTable } from '../tables/externalWorkoutTables';
import {
  cyclingRungmarksHistoryTable,
  cyclingRungmarkTable,
  fitnessThresholdTable,
  progressionTable,
  progressionTranslationTable,
  ridegradeTable,
} from '../tables/levelTables';
import {
  genderTable,
  genderTranslationTable,
  memberBiometricTable,
  memberSettingTable,
  memberTable,
  teamMemberTable,
  teamTable,
} from '../tables/memberTables';
import {
  customPlanPhaseTable,
  planCategoryTable,
  planCategoryTranslationTable,
  planItemTranslationTable,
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
import {
  dynamicContentTable,
  dynamicContentTranslationTable,
  globalSettingTable,
  massUpdateTable,
  migrationTable,
} from '../tables/systemTables';
import {
  memberWorkoutTable,
  workoutFavoriteTable,
  workoutProfileTable,
  workoutProfileTranslationTable,
  workoutTable,
  workoutTranslationTable,
} from '../tables/workoutTables';
import { BaseDataContext } from './BaseDataContext';
import type { DbSet, EntityClass } from './DbSet';
import type { DomainEntity } from './DomainEntity';
import type { NavigationConfig } from './Navigations';

/**
 * Only the table is required. What is left out reaches `DataSet` as undefined, where the entity
 * falls back to DomainEntity and the navigations to an empty object.
 */
interface SetDefinition {
  readonly table: DatabaseTable<any>;
  readonly entity?: EntityClass<DomainEntity>;
  readonly translations?: DatabaseTable<any>;
  readonly navigations?: NavigationConfig;
}

/**
 * `satisfies` checks every entry but keeps the exact names and classes, which the types below
 * need; a plain annotation would reduce the names to `string`. List a table under one name only,
 * because definitions are looked up by table: with two entries the later definition would serve
 * both names. In a navigation, `fk` names a column of this table and `pk` a column of the other
 * one. For example, `plannedActivities` reaches the workout table twice, through
 * `originalWorkoutId` and `workoutId`, while `workouts` is reached from the library table's
 * `workoutId`.
 */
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

/**
 * Takes the instance type of the entity class if the definition has one, and otherwise combines
 * DomainEntity with the columns of the table. So `workouts` gives Workout, while `teams` gives
 * DomainEntity with the fields of a team row. The `never[]` parameters let a class match whatever
 * its constructor takes.
 */
type EntityOf<Definition extends SetDefinition> = Definition extends { entity: new (...args: never[]) => infer Entity }
  ? Entity
  : DomainEntity & RowOf<Definition['table']>;
/**
 * The compiler cannot work out that the conditional type always yields a DomainEntity, so the
 * intersection states it.
 */
type DbSets = { readonly [Name in keyof typeof sets]: DbSet<EntityOf<(typeof sets)[Name]> & DomainEntity> };

/**
 * At run time this is BaseDataContext itself; the cast only adds the set properties to its type.
 * The compiler therefore does not check that the getters exist, which holds because both they and
 * DbSets come from `sets`. Taking over the constructor parameters keeps their defaults, so a
 * context can still be created without arguments.
 */
const ContextWithSets = BaseDataContext as new (
  ...collaborators: ConstructorParameters<typeof BaseDataContext>
) => BaseDataContext & DbSets;

/** The whole database, one query set for each table. A set is made when it is first asked for. */
export class DbContext extends ContextWithSets {
  /**
   * The inherited method only looks up sets that were already made, whereas this one also makes
   * them. Callers that hold just a table thus get the same set as those who read the property,
   * whichever comes first.
   */
  override set(table: DatabaseTable<any>): DbSet<any> | undefined {
    const existing = super.set(table);
    // `definitions` is declared after the class, which works because this line runs only when a
    // set is requested, after the module has loaded.
    const definition = existing ? undefined : definitions.get(table);
    // Covers two cases: a set that exists is returned as it is, and a table without a definition
    // gives undefined.
    if (!definition) return existing;
    // `DataSet` stores the set before returning it, so the next request for the table finds it
    // above. Calling `DataSet` again for the same table would replace the stored set, and
    // `dispose` would no longer reach the old one.
    return this.DataSet(table, definition.entity, definition.navigations, definition.translations);
  }
}

/**
 * The keys are the table objects themselves, so a lookup needs the same object that the definition
 * names, not an equal copy.
 */
const definitions = new Map<DatabaseTable<any>, SetDefinition>();

// The type argument widens the entries to SetDefinition, so the optional parts can be passed on
// alike for every table.
for (const [name, definition] of Object.entries<SetDefinition>(sets)) {
  definitions.set(definition.table, definition);
  // A name in `sets` must differ from the members of the context classes. An entry called `set`,
  // for instance, would replace the method above, and one called `locale` would hide the inherited
  // getter. There is no setter, so assigning to a set property throws in a module.
  Object.defineProperty(DbContext.prototype, name, {
    // This has to be a method, not an arrow function, so that `this` is the context whose property
    // is read.
    get(this: DbContext) {
      // Going through `set` means that repeated reads give one and the same set, along with
      // whatever it has cached.
      return this.set(definition.table);
    },
  });
}

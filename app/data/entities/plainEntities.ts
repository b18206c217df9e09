/*
 * Gives a class of its own to each kind of stored row that needs no behaviour beyond what
 * `entityOf` supplies. The type argument describes the columns and is gone at run time, so the
 * tables are imported as types only and nothing of them reaches the classes. What tells the
 * classes apart in running code is their own identity, not their columns.
 */
import { type DomainEntity, entityOf } from '../context/DomainEntity';
import type { activityMetricTable, activityProgressionTable, classificationTable } from '../tables/activityTables';
import type { annotationColorTable, annotationTypeTable, DbCalendarRecurrence } from '../tables/calendarTables';
import type { RowOf } from '../tables/DatabaseTable';
import type { antManufacturerTable, cachedDeviceTable, deviceCalibrationTable } from '../tables/deviceTables';
import type { externalWorkoutLedgerItemTable } from '../tables/externalWorkoutTables';
import type { cyclingRungmarksHistoryTable, cyclingRungmarkTable } from '../tables/levelTables';
import type { memberBiometricTable } from '../tables/memberTables';
import type { planCategoryTable, planTable } from '../tables/planTables';
import type { memberWorkoutTable } from '../tables/workoutTables';

export class ActivityMetric extends entityOf<RowOf<typeof activityMetricTable>>() {}

export class ActivityProgression extends entityOf<RowOf<typeof activityProgressionTable>>() {}

export class AnnotationColor extends entityOf<RowOf<typeof annotationColorTable>>() {}

export class AnnotationType extends entityOf<RowOf<typeof annotationTypeTable>>() {}

export class AntManufacturer extends entityOf<RowOf<typeof antManufacturerTable>>() {}

export class CachedDevice extends entityOf<RowOf<typeof cachedDeviceTable>>() {}

/**
 * Typed by a row type written out beside the tables, where the other classes derive theirs from a
 * table.
 */
export class CalendarRecurrence extends entityOf<DbCalendarRecurrence>() {}

export class Classification extends entityOf<RowOf<typeof classificationTable>>() {}

export class CyclingRungmark extends entityOf<RowOf<typeof cyclingRungmarkTable>>() {}

export class CyclingRungmarkHistory extends entityOf<RowOf<typeof cyclingRungmarksHistoryTable>>() {}

export class DeviceCalibration extends entityOf<RowOf<typeof deviceCalibrationTable>>() {}

export class ExternalWorkoutLedgerItem extends entityOf<RowOf<typeof externalWorkoutLedgerItemTable>>() {}

export class MemberBiometric extends entityOf<RowOf<typeof memberBiometricTable>>() {}

export class MemberWorkout extends entityOf<RowOf<typeof memberWorkoutTable>>() {}

/**
 * The one class here with a relation besides its columns.
 */
export class PlanEntity extends entityOf<RowOf<typeof planTable>>() {
  /**
   * The category has no class of its own, so its type is put together from the general entity and
   * the row. `declare` keeps the field from being initialised over the base class.
   */
  declare planCategory?: (DomainEntity & RowOf<typeof planCategoryTable>) | null;
}

/*
 * The columns of the device calibration table as an entity, with no getters of its own.
 */
import { entityOf } from '../context/DomainEntity';
import type { RowOf } from '../tables/DatabaseTable';
import type { deviceCalibrationTable } from '../tables/deviceCalibrationTable';

export class DeviceCalibration extends entityOf<RowOf<typeof deviceCalibrationTable>>() {}

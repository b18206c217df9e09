import { ActivityType } from '@app/core/enumerations';
import { PoolLengthUnit } from '@app/core/units/conversions';
import type { ActivityFileModel } from '@app/formats/activity-file/ActivityFileModel';

/** A swimmer counts in the unit of the pool, whatever the account says. */
export function isShownMetric(type: ActivityType, { poolLengthUnit }: ActivityFileModel, isMetric: boolean): boolean {
  return type === ActivityType.Swimming && poolLengthUnit ? poolLengthUnit === PoolLengthUnit.Metric : isMetric;
}

/** A watch counts the steps of one foot, and runners those of both. */
export const cadenceFactor = (type: ActivityType): number => (type === ActivityType.Running ? 2 : 1);

export const paceUnit = (isMetric: boolean): string => (isMetric ? '/km' : '/mi');

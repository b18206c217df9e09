import { ActivityType } from '@app/core/enumerations';
import { activeLanguage } from '@app/core/translation/activeLanguage';
import { numberFormat } from '@app/core/translation/numberFormat';
import { Distance } from '@app/core/units/Distance';
import { Format } from '@app/core/units/Format';

/**
 * The distance of a planned activity. That of a swim is stored as its rider plans it, in metres or yards. Plans of the
 * catalogue are metric.
 */
export function writePlannedDistance(type: ActivityType, distance: number, isMetric = true): string {
  const isSwim = type === ActivityType.Swimming;
  const length = isSwim ? distance : Distance.fromMeters(distance, isMetric).distance('km-mi');
  const written = numberFormat(activeLanguage().locale, { maximumFractionDigits: isSwim ? 0 : 1 }).format(length);
  return `${written} ${Format.distanceUnit(isSwim ? 'm-yd' : 'km-mi', isMetric)}`;
}

/*
 * The columns of the activity metric table as an entity, with nothing derived.
 */
import { entityOf } from '../context/DomainEntity';
import type { activityMetricTable } from '../tables/activityMetricTable';
import type { RowOf } from '../tables/DatabaseTable';

export class ActivityMetric extends entityOf<RowOf<typeof activityMetricTable>>() {}

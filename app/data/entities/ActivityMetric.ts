import { entityOf } from '../context/DomainEntity';
import type { RowOf } from '../tables/DatabaseTable';
import type { activityMetricTable } from '../tables/activityMetricTable';

export class ActivityMetric extends entityOf<RowOf<typeof activityMetricTable>>() {}

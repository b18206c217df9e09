import { entityOf } from '../context/DomainEntity';
import type { RowOf } from '../tables/DatabaseTable';
import type { activityProgressionTable } from '../tables/activityProgressionTable';

export class ActivityProgression extends entityOf<RowOf<typeof activityProgressionTable>>() {}

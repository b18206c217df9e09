/*
 * The columns of the activity progression table as an entity, with no getters of its own.
 */
import { entityOf } from '../context/DomainEntity';
import type { activityProgressionTable } from '../tables/activityProgressionTable';
import type { RowOf } from '../tables/DatabaseTable';

export class ActivityProgression extends entityOf<RowOf<typeof activityProgressionTable>>() {}

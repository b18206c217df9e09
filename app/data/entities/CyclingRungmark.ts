/*
 * The columns of the cycling rungmark table as an entity, with nothing derived.
 */
import { entityOf } from '../context/DomainEntity';
import type { cyclingRungmarkTable } from '../tables/cyclingRungmarkTable';
import type { RowOf } from '../tables/DatabaseTable';

export class CyclingRungmark extends entityOf<RowOf<typeof cyclingRungmarkTable>>() {}

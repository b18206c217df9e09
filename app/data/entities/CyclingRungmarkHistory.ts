/*
 * The columns of the cycling rungmarks history table as an entity, with no getters of its own.
 */
import { entityOf } from '../context/DomainEntity';
import type { cyclingRungmarksHistoryTable } from '../tables/cyclingRungmarksHistoryTable';
import type { RowOf } from '../tables/DatabaseTable';

export class CyclingRungmarkHistory extends entityOf<RowOf<typeof cyclingRungmarksHistoryTable>>() {}

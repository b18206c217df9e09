import { entityOf } from '../context/DomainEntity';
import type { RowOf } from '../tables/DatabaseTable';
import type { cyclingRungmarksHistoryTable } from '../tables/cyclingRungmarksHistoryTable';

export class CyclingRungmarkHistory extends entityOf<RowOf<typeof cyclingRungmarksHistoryTable>>() {}

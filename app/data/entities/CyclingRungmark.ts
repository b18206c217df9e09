import { entityOf } from '../context/DomainEntity';
import type { RowOf } from '../tables/DatabaseTable';
import type { cyclingRungmarkTable } from '../tables/cyclingRungmarkTable';

export class CyclingRungmark extends entityOf<RowOf<typeof cyclingRungmarkTable>>() {}

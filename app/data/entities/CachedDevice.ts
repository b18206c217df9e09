import { entityOf } from '../context/DomainEntity';
import type { RowOf } from '../tables/DatabaseTable';
import type { cachedDeviceTable } from '../tables/cachedDeviceTable';

export class CachedDevice extends entityOf<RowOf<typeof cachedDeviceTable>>() {}

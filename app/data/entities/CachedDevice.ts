/*
 * The columns of the cached device table as an entity, with nothing derived.
 */
import { entityOf } from '../context/DomainEntity';
import type { cachedDeviceTable } from '../tables/cachedDeviceTable';
import type { RowOf } from '../tables/DatabaseTable';

export class CachedDevice extends entityOf<RowOf<typeof cachedDeviceTable>>() {}

/*
 * The columns of the ANT manufacturer table as an entity, with nothing derived.
 */
import { entityOf } from '../context/DomainEntity';
import type { antManufacturerTable } from '../tables/antManufacturerTable';
import type { RowOf } from '../tables/DatabaseTable';

export class AntManufacturer extends entityOf<RowOf<typeof antManufacturerTable>>() {}

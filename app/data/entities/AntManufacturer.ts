import { entityOf } from '../context/DomainEntity';
import type { RowOf } from '../tables/DatabaseTable';
import type { antManufacturerTable } from '../tables/antManufacturerTable';

export class AntManufacturer extends entityOf<RowOf<typeof antManufacturerTable>>() {}

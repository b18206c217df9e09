/*
 * The columns of the external workout ledger item table as an entity, with nothing derived.
 */
import { entityOf } from '../context/DomainEntity';
import type { RowOf } from '../tables/DatabaseTable';
import type { externalWorkoutLedgerItemTable } from '../tables/externalWorkoutLedgerItemTable';

export class ExternalWorkoutLedgerItem extends entityOf<RowOf<typeof externalWorkoutLedgerItemTable>>() {}

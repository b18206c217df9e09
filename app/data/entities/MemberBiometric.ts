/*
 * The columns of the member biometric table as an entity, with nothing derived.
 */
import { entityOf } from '../context/DomainEntity';
import type { RowOf } from '../tables/DatabaseTable';
import type { memberBiometricTable } from '../tables/memberBiometricTable';

export class MemberBiometric extends entityOf<RowOf<typeof memberBiometricTable>>() {}

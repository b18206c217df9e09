import { Token } from '../container/Token';
import type { Locale } from '../enumerations';

/** What the lower layers need to know of the member service. Observable. */
export interface ISignedInMember {
  readonly current: {
    readonly id: number;
    readonly locale: Locale | null;
    readonly tzdbIdentifier: string | null;
  } | null;
}

export const ISignedInMemberType = Token.for<ISignedInMember>('ISignedInMember');

import { Token } from '../container/Token';

/** Who is signed in, as the stored credentials tell. Observable. */
export interface ICredentialService {
  readonly memberId: number | null;
  readonly username: string | null;
  /** Both a token and a member id are held. */
  readonly isAuthorized: boolean;
  /** The value of the Authorization header, or null while nobody is signed in. Never logged, never stored in the clear. */
  readonly token: string | null;
  init(): Promise<void>;
}

export const ICredentialServiceType = Token.for<ICredentialService>('ICredentialService');

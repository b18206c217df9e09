import { Token } from '../container/Token';

/** Who is signed in, as the stored credentials tell. Observable. */
export interface ICredentialService {
  readonly memberId: number | null;
  readonly username: string | null;
  /** Both a token and a member id are held. */
  readonly isAuthorized: boolean;
  /** Base64 of name, colon and password, or null while nobody is signed in. Never logged, never stored in the clear. */
  readonly authToken: string | null;
  init(): Promise<void>;
}

export const ICredentialServiceType = Token.for<ICredentialService>('ICredentialService');

import { EndpointService } from '@app/api/environment/EndpointService';
import type { Container } from '@app/core/container/Container';
import { ICredentialServiceType } from '@app/core/session/ICredentialService';
import { NetworkInfoType, SecureStoreType } from '@app/core/system/platformTokens';
import { MemberApi } from '@app/domain/member/MemberApi';
import { CareerView } from '../navigator/rootRoutes';

/**
 * Begins, while the storage still opens, what the sign-in of a known rider waits for. The launch does each step again,
 * and tells the rider when one fails.
 */
export async function prepareSignIn(container: Container): Promise<void> {
  // The credentials are read only once, so not from a browser that does not answer.
  await container.get(SecureStoreType).get('memberId');
  // The HTTP client keeps the environment that it finds when it is built.
  await container.get(EndpointService).init();
  const credentials = container.get(ICredentialServiceType);
  await credentials.init();
  if (!credentials.isAuthorized) return;
  const { isConnected } = await container.get(NetworkInfoType).fetch();
  if (isConnected) container.get(MemberApi).askAhead();
  await CareerView.preload();
}

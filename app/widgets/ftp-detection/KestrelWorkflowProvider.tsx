import { useContainer } from '@app/core/container/useContainer';
import { ICredentialServiceType } from '@app/core/session/ICredentialService';
import { KestrelWorkflowOrchestrator } from '@app/domain/ftp-detection/KestrelWorkflowOrchestrator';
import { reaction } from 'mobx';
import { type ReactNode, useEffect } from 'react';

/** Ends a running FTP detection at sign-out, so that the next rider cannot accept it. Mounted once. */
export function KestrelWorkflowProvider({ children }: { readonly children: ReactNode }) {
  const orchestrator = useContainer(KestrelWorkflowOrchestrator);
  const credentials = useContainer(ICredentialServiceType);
  useEffect(
    () =>
      reaction(
        () => credentials.memberId,
        () => orchestrator.abandon(),
      ),
    [credentials, orchestrator],
  );
  return children;
}

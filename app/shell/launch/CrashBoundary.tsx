import { RenderGuard } from '@app/components/failures/ErrorBoundary';
import { FailureScreen } from '@app/components/failures/FailureScreen';
import { useSubscribeToLanguageChanges } from '@app/components/translation/useSubscribeToLanguageChanges';
import { tStr } from '@app/core/translation/tStr';
import { reloadPage } from '@platform/page/page';
import type { ReactNode } from 'react';

export interface CrashBoundaryProps {
  readonly onCrash: (error: unknown) => void;
  readonly children: ReactNode;
}

/** A failure outside every route and layer takes the whole page, so the rider is offered a fresh start. */
export function CrashBoundary({ onCrash, children }: CrashBoundaryProps) {
  useSubscribeToLanguageChanges();
  return (
    <RenderGuard
      onFailure={onCrash}
      fallback={(crash) => (
        <FailureScreen title={tStr('Velantor ran into a problem')} failure={crash} onRetry={reloadPage} />
      )}
    >
      {children}
    </RenderGuard>
  );
}

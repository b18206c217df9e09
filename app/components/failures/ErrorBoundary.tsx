import { useContainerContext } from '@app/core/container/ContainerProvider';
import { sendError } from '@app/core/logging/errorReports';
import { TaggedLogger } from '@app/core/logging/TaggedLogger';
import { tStr } from '@app/core/translation/tStr';
import { Component, type ReactNode } from 'react';
import { useSubscribeToLanguageChanges } from '../translation/useSubscribeToLanguageChanges';
import { FailureScreen } from './FailureScreen';

export interface ErrorBoundaryProps {
  /** Leaves the route or closes the layer. */
  readonly onClose: () => void;
  readonly children: ReactNode;
}

/** Shows a failure in place of children that cannot be loaded or rendered, so that the rest of the page goes on. */
export function ErrorBoundary({ onClose, children }: ErrorBoundaryProps) {
  useSubscribeToLanguageChanges();
  const report = useFailureReport();
  return (
    <RenderGuard
      onFailure={report}
      fallback={(failure, retry) => (
        <FailureScreen title={tStr('This could not be shown')} failure={failure} onRetry={retry} onClose={onClose} />
      )}
    >
      {children}
    </RenderGuard>
  );
}

/** For a part that is too small for a failure screen and that the rider can do without: it shows nothing. */
export function SilentBoundary({ children }: { readonly children: ReactNode }) {
  return (
    <RenderGuard onFailure={useFailureReport()} fallback={() => null}>
      {children}
    </RenderGuard>
  );
}

export function useFailureReport(): (failure: unknown) => void {
  const container = useContainerContext();
  return (failure) => {
    container?.get(TaggedLogger, 'ErrorBoundary').logWithIndexing('A component could not be rendered:', failure);
    sendError(failure);
  };
}

interface RenderGuardProps {
  readonly onFailure: (failure: unknown) => void;
  /** `retry` mounts the children afresh. */
  readonly fallback: (failure: unknown, retry: () => void) => ReactNode;
  readonly children: ReactNode;
}

interface RenderGuardState {
  readonly caught: { readonly failure: unknown } | null;
}

/** Catches what its children throw while rendering. React lets only a class do that. */
export class RenderGuard extends Component<RenderGuardProps, RenderGuardState> {
  static getDerivedStateFromError = (failure: unknown): RenderGuardState => ({ caught: { failure } });

  override state: RenderGuardState = { caught: null };

  override componentDidCatch(failure: unknown): void {
    this.props.onFailure(failure);
  }

  override render(): ReactNode {
    const { caught } = this.state;
    return caught ? this.props.fallback(caught.failure, () => this.setState({ caught: null })) : this.props.children;
  }
}

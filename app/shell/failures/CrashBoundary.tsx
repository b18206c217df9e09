import { tStr } from '@app/core/translation/tStr';
import { reloadPage } from '@platform/page/reloadPage';
import { Component, type ReactNode } from 'react';
import { FailureScreen } from './FailureScreen';

export interface CrashBoundaryProps {
  readonly onCrash: (error: unknown) => void;
  readonly children: ReactNode;
}

/** A screen that cannot be drawn takes the whole page with it: the rider gets a way to start again instead of nothing. */
export class CrashBoundary extends Component<CrashBoundaryProps, { readonly crash: unknown }> {
  static getDerivedStateFromError = (crash: unknown) => ({ crash });

  override state = { crash: null };

  override componentDidCatch(error: unknown): void {
    this.props.onCrash(error);
  }

  override render(): ReactNode {
    const { crash } = this.state;
    if (!crash) return this.props.children;
    return <FailureScreen title={tStr('Velantor ran into a problem')} failure={crash} onRetry={reloadPage} />;
  }
}

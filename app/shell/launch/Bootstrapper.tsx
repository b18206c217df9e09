/*
 * Builds one launch sequence per mounted component, starts it in an effect and draws what its
 * observable state calls for: the children once it is ready, a failure screen while a failure
 * stands, otherwise the loading screen. As an observer, the component redraws by itself when
 * progress, readiness or failure changes.
 */
import { FailureScreen } from '@app/components/failures/FailureScreen';
import { useNearestContainer } from '@app/core/container/useContainer';
import { tStr } from '@app/core/translation/tStr';
import { observer } from 'mobx-react-lite';
import { type ReactNode, useEffect, useState } from 'react';
import { LaunchSequence } from './LaunchSequence';
import { LoadingScreen } from './LoadingScreen';

/** Runs the launch sequence behind a loading screen, then gives way to the application. */
export const Bootstrapper = observer(function Bootstrapper({ children }: { readonly children: () => ReactNode }) {
  const container = useNearestContainer();
  const [launch] = useState(() => container.build(LaunchSequence));
  // React would take a returned promise for a cleanup function, so void discards it.
  useEffect(() => void launch.run(), [launch]);

  if (launch.ready) return <>{children()}</>;
  if (launch.failure) {
    const onContinue = launch.canContinue ? () => void launch.continueWithoutFailedStep() : undefined;
    return <FailureScreen failure={launch.failure} onRetry={() => launch.tryAgain()} onContinue={onContinue} />;
  }
  const { isUnzipping, unzipProgress, isMigrating, migrateProgress } = launch.progress;
  // Unzipping is asked about first because isMigrating is already true at the start. A progress of
  // 0.42 reads as 42% here.
  const label = isUnzipping
    ? `${tStr('Finishing Install')} ${unzipProgress}%`
    : isMigrating
      ? migrateProgress
      : undefined;
  return <LoadingScreen label={label} />;
});

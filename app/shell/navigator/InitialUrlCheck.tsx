/*
 * Starts the choice of the first screen on mounting and shows a loading state meanwhile. A failure
 * is logged and replaces it with a failure screen, whose retry runs the same function. Success
 * changes no state here: the navigation is what takes the rider away.
 */
import { FailureScreen } from '@app/components/failures/FailureScreen';
import { Loading } from '@app/components/feedback/Loading';
import { useContainer, useNearestContainer } from '@app/core/container/useContainer';
import { TaggedLogger } from '@app/core/logging/TaggedLogger';
import { InitialRouteService } from '@app/domain/session/InitialRouteService';
import { useCallback, useEffect, useState } from 'react';

/** Shown until the rider's first screen is known. */
export function InitialUrlCheck() {
  const initialRoute = useContainer(InitialRouteService);
  const container = useNearestContainer();
  const [failure, setFailure] = useState<unknown>(null);

  // Has to keep its identity between renders. Otherwise each change of the failure would run the
  // effect below and start another attempt.
  const leadOn = useCallback(async () => {
    setFailure(null);
    try {
      await initialRoute.navigateToInitialRoute();
    } catch (error) {
      container.get(TaggedLogger, 'InitialUrlCheck').log('The first screen could not be chosen:', error);
      setFailure(error);
    }
  }, [initialRoute, container]);
  useEffect(() => void leadOn(), [leadOn]);

  return failure ? <FailureScreen failure={failure} onRetry={() => void leadOn()} /> : <Loading />;
}

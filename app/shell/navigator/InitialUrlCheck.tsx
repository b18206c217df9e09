import { useContainer } from '@app/core/container/useContainer';
import { TaggedLogger } from '@app/core/logging/TaggedLogger';
import { Loading } from '@app/components/feedback/Loading';
import { InitialRouteService } from '@app/domain/session/InitialRouteService';
import { useCallback, useEffect, useState } from 'react';
import { FailureScreen } from '../launch/FailureScreen';

/** Shown until the rider's first screen is known. */
export function InitialUrlCheck() {
  const initialRoute = useContainer(InitialRouteService);
  const logger = useContainer(TaggedLogger);
  const [failure, setFailure] = useState<unknown>(null);

  const leadOn = useCallback(async () => {
    setFailure(null);
    try {
      await initialRoute.navigateToInitialRoute();
    } catch (error) {
      logger.log('The first screen could not be chosen:', error);
      setFailure(error);
    }
  }, [initialRoute, logger]);
  useEffect(() => void leadOn(), [leadOn]);

  return failure ? <FailureScreen failure={failure} onRetry={() => void leadOn()} /> : <Loading />;
}

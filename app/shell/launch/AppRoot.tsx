/*
 * Starts the services once the component is mounted and shows one of three things: a failure, a
 * loading screen or the application. The navigator and the other layers are not mounted until the
 * start has succeeded, so they can rely on it. The hook at the end holds the state of the start
 * and also undoes it when the component goes away.
 */
import { BannerGroup } from '@app/components/banners/BannerGroup';
import { FailureScreen } from '@app/components/failures/FailureScreen';
import { StatusBar } from '@app/components/headers/StatusBar';
import { LayerHosts } from '@app/components/LayerHosts';
import { ScreenInfoContainer } from '@app/components/screen-info/ScreenInfoContainer';
import { useSubscribeToLanguageChanges } from '@app/components/translation/useSubscribeToLanguageChanges';
import { useNearestContainer } from '@app/core/container/useContainer';
import { TaggedLogger } from '@app/core/logging/TaggedLogger';
import { tStr } from '@app/core/translation/tStr';
import { KestrelWorkflowModal } from '@app/views/ftp-detection/KestrelWorkflowModal';
import { KestrelWorkflowProvider } from '@app/widgets/ftp-detection/KestrelWorkflowProvider';
import { reloadPage } from '@platform/page/page';
import { useEffect, useState } from 'react';
import { DevMessageHost } from '../developer-messages/DevMessageHost';
import { RootNavigator } from '../navigator/RootNavigator';
import { offerToResumeCrashedRide } from './crashedRides';
import { initApp } from './initApp';
import { LoadingScreen } from './LoadingScreen';

/** The root screen: the navigator and all layers over it. Later siblings are drawn above earlier ones. */
export function AppRoot() {
  useSubscribeToLanguageChanges();
  const { isInitialising, failure } = useInitialisation();
  // Must come before the check for loading: after a failure isInitialising stays true, and the
  // loading screen would never go away.
  if (failure) return <FailureScreen failure={failure} onRetry={reloadPage} />;
  if (isInitialising) {
    return (
      <ScreenInfoContainer>
        <LoadingScreen label={tStr('Pumping up the tires…')} />
        <StatusBar />
      </ScreenInfoContainer>
    );
  }
  return (
    <KestrelWorkflowProvider>
      <ScreenInfoContainer>
        <StatusBar />
        <BannerGroup />
        <RootNavigator />
        <LayerHosts />
        <CrashedRideOffer />
        <DevMessageHost />
        <KestrelWorkflowModal />
      </ScreenInfoContainer>
    </KestrelWorkflowProvider>
  );
}

/**
 * A component of its own, though it draws nothing: its effect runs when it is mounted, which is
 * after the start has succeeded and not during loading.
 */
function CrashedRideOffer() {
  const container = useNearestContainer();
  // Whatever the offer returns is handed to React as the clean-up of the effect.
  useEffect(() => offerToResumeCrashedRide(container), [container]);
  return null;
}

/** Services cannot be started twice, so trying again after a failure reloads the page. */
function useInitialisation() {
  const container = useNearestContainer();
  const [isInitialising, setIsInitialising] = useState(true);
  const [failure, setFailure] = useState<unknown>(null);

  useEffect(() => {
    // The promise is kept, because the clean-up needs its result.
    const initialising = initApp(container);
    initialising.then(
      () => setIsInitialising(false),
      (error: unknown) => {
        container
          .get(TaggedLogger, 'initializeServices')
          .logWithIndexing('The application could not be initialised:', error);
        // Leaves isInitialising as it is; the failure takes precedence when drawing.
        setFailure(error);
      },
    );
    // A start that is under way is not cancelled: the clean-up waits for it to finish and then
    // undoes it. After a failed start there is nothing to undo, and the empty catch keeps the same
    // error, logged above, from showing up as an unhandled rejection.
    return () => void initialising.then((undo) => undo()).catch(() => {});
  }, [container]);
  return { isInitialising, failure };
}

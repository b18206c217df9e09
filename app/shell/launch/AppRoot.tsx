import { BannerGroup } from '@app/components/banners/BannerGroup';
import { BottomSheetHost } from '@app/components/bottom-sheet/BottomSheetHost';
import { ModalContainer } from '@app/components/modal/ModalContainer';
import { OverlayContainer } from '@app/components/overlay/OverlayContainer';
import { PickerContainer } from '@app/components/picker/PickerContainer';
import { ScreenInfoContainer } from '@app/components/screen-info/ScreenInfoContainer';
import { SidePanelHost } from '@app/components/side-panel/SidePanelHost';
import { useNearestContainer } from '@app/core/container/useContainer';
import { tStr } from '@app/core/translation/tStr';
import { useCallback, useEffect, useRef, useState } from 'react';
import { DevMessageHost } from '../developer-messages/DevMessageHost';
import { StatusBar } from '../headers/StatusBar';
import { RootNavigator } from '../navigator/RootNavigator';
import { FailureScreen } from './FailureScreen';
import { initApp } from './initApp';
import { LoadingScreen } from './LoadingScreen';

/** The root screen: the navigator, and everything that can draw over it, the later above the earlier. */
export function AppRoot() {
  const { isInitialising, failure, retry } = useInitialisation();
  if (failure) return <FailureScreen failure={failure} onRetry={retry} />;
  if (isInitialising) {
    return (
      <ScreenInfoContainer>
        <LoadingScreen label={tStr('Pumping up the tires…')} />
        <StatusBar />
      </ScreenInfoContainer>
    );
  }
  return (
    <ScreenInfoContainer>
      <StatusBar />
      <BannerGroup />
      <RootNavigator />
      <SidePanelHost />
      <PickerContainer />
      <BottomSheetHost />
      <ModalContainer />
      <OverlayContainer />
      <DevMessageHost />
    </ScreenInfoContainer>
  );
}

function useInitialisation() {
  const container = useNearestContainer();
  const [isInitialising, setIsInitialising] = useState(true);
  const [failure, setFailure] = useState<unknown>(null);
  const undo = useRef(() => {});

  const initialise = useCallback(async () => {
    setFailure(null);
    try {
      undo.current = await initApp(container);
      setIsInitialising(false);
    } catch (error) {
      console.error('The application could not be initialised', error);
      setFailure(error);
    }
  }, [container]);
  useEffect(() => {
    void initialise();
    return () => undo.current();
  }, [initialise]);
  return { isInitialising, failure, retry: () => void initialise() };
}

import { BannerGroup } from '@app/components/banners/BannerGroup';
import { BottomSheetHost } from '@app/components/bottom-sheet/BottomSheetHost';
import { useIsCovered } from '@app/components/layers/useIsCovered';
import { ModalContainer } from '@app/components/modal/ModalContainer';
import { OverlayContainer } from '@app/components/overlay/OverlayContainer';
import { OverlayProvider } from '@app/components/overlay/OverlayProvider';
import { PickerContainer } from '@app/components/picker/PickerContainer';
import { SidePanelHost } from '@app/components/side-panel/SidePanelHost';
import type { ReactNode } from 'react';
import { View } from 'react-native';

/** A page with everything that can draw over it, in the order of the application. */
export function LayeredPage({ children }: { readonly children: ReactNode }) {
  const isCovered = useIsCovered();
  return (
    <OverlayProvider>
      <BannerGroup />
      <View inert={isCovered} style={{ flex: 1 }}>
        {children}
      </View>
      <SidePanelHost />
      <PickerContainer />
      <BottomSheetHost />
      <ModalContainer />
      <OverlayContainer />
    </OverlayProvider>
  );
}

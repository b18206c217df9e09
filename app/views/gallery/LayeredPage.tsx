/*
 * Surrounds a page with banners, overlays and layer hosts. Only the content turns inert while
 * something covers it; the hosts stand outside that View, so an open layer can still be used.
 */
import { BannerGroup } from '@app/components/banners/BannerGroup';
import { LayerHosts } from '@app/components/LayerHosts';
import { useIsCovered } from '@app/components/layers/useIsCovered';
import { OverlayProvider } from '@app/components/overlay/OverlayProvider';
import type { ReactNode } from 'react';
import { View } from 'react-native';

/** A page with everything that can draw over it. */
export function LayeredPage({ children }: { readonly children: ReactNode }) {
  const isCovered = useIsCovered();
  return (
    <OverlayProvider>
      <BannerGroup />
      <View inert={isCovered} style={{ flex: 1 }}>
        {children}
      </View>
      <LayerHosts />
    </OverlayProvider>
  );
}
